#include "engine/ValueType.h"

#include <cstring>

namespace Engine {

int64_t ValueType::ReadInteger(const void* value) const {
  uint64_t bits = 0;
  std::memcpy(&bits, value, size);
  if (!isSigned || size == sizeof bits) return static_cast<int64_t>(bits);
  const int unused = 64 - static_cast<int>(size) * 8;
  return static_cast<int64_t>(bits << unused) >> unused;
}

void ValueType::WriteInteger(void* value, int64_t number) const { std::memcpy(value, &number, size); }

}  // namespace Engine
