#pragma once
// The full C++ name of a type that is only known while the program runs, for messages. `typeName` in Reflection.h names
// the others.

#include <string>
#include <typeinfo>

namespace Engine {

std::string readableName(const char* typeInfoName);
inline std::string readableName(const std::type_info& type) { return readableName(type.name()); }

}  // namespace Engine
