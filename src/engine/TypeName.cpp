#include "engine/TypeName.h"

#include <cxxabi.h>

#include <memory>

namespace Engine {

std::string readableName(const char* typeInfoName) {
  int status = 0;
  const std::unique_ptr<char, void (*)(void*)> text(abi::__cxa_demangle(typeInfoName, nullptr, nullptr, &status),
                                                    std::free);
  return text ? text.get() : typeInfoName;
}

}  // namespace Engine
