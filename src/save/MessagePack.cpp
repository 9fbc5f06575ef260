#include "save/MessagePack.h"

#include <bit>

#include "engine/Errors.h"

namespace Save {

void PackWriter::Put(int code, uint64_t value, int size) {
  Byte(code);
  for (int shift = (size - 1) * 8; shift >= 0; shift -= 8) Byte(static_cast<int>(value >> shift & 0xff));
}

void PackWriter::Unsigned(uint64_t value) {
  if (value < 0x80) return Byte(static_cast<int>(value));
  const int power = value <= 0xff ? 0 : value <= 0xffff ? 1 : value <= 0xffffffff ? 2 : 3;
  Put(0xcc + power, value, 1 << power);
}

void PackWriter::Integer(int64_t value) {
  if (value >= 0) return Unsigned(static_cast<uint64_t>(value));
  if (value >= -32) return Byte(static_cast<int>(value & 0xff));
  const int power = value >= INT8_MIN ? 0 : value >= INT16_MIN ? 1 : value >= INT32_MIN ? 2 : 3;
  Put(0xd0 + power, static_cast<uint64_t>(value), 1 << power);
}

void PackWriter::Float(float value) { Put(0xca, std::bit_cast<uint32_t>(value), 4); }
void PackWriter::Double(double value) { Put(0xcb, std::bit_cast<uint64_t>(value), 8); }

void PackWriter::Text(std::string_view text) {
  if (text.size() < 32) {
    Byte(0xa0 | static_cast<int>(text.size()));
  } else {
    const int power = text.size() <= 0xff ? 0 : text.size() <= 0xffff ? 1 : 2;
    Put(0xd9 + power, text.size(), 1 << power);
  }
  bytes.insert(bytes.end(), text.begin(), text.end());
}

void PackWriter::Binary(std::span<const uint8_t> data) {
  const int power = data.size() <= 0xff ? 0 : data.size() <= 0xffff ? 1 : 2;
  Put(0xc4 + power, data.size(), 1 << power);
  bytes.insert(bytes.end(), data.begin(), data.end());
}

void PackWriter::Header(size_t count, int shortCode, int code) {
  if (count < 16) return Byte(shortCode | static_cast<int>(count));
  count <= 0xffff ? Put(code, count, 2) : Put(code + 1, count, 4);
}

// ---------------------------------------------------------------------------------------------------------------------

PackReader::Level::Level(PackReader& reader) : _reader(reader) {
  constexpr int limit = 200;
  if (reader._depth >= limit)
    throw Engine::InvalidOperationError(
        "This msgpack sequence has an object graph that exceeds the maximum depth "
        "allowed of " +
        std::to_string(limit) + ".");
  ++reader._depth;
}

void PackReader::Fail(const char* expected) {
  throw Engine::InvalidOperationError(std::string("The saved data is damaged: there should be ") + expected);
}

uint8_t PackReader::Byte() {
  if (IsAtEnd()) Fail("more of it");
  return _bytes[_at++];
}

uint64_t PackReader::Bytes(int count) {
  uint64_t value = 0;
  while (count-- > 0) value = value << 8 | Byte();
  return value;
}

std::span<const uint8_t> PackReader::Take(uint64_t count) {
  if (count > _bytes.size() - _at) Fail("more of it");
  _at += count;
  return _bytes.subspan(_at - count, count);
}

PackReader::Token PackReader::Next() {
  const int code = Byte();
  if (code < 0x80) return {PackKind::Integer, static_cast<uint64_t>(code)};
  if (code < 0x90) return {PackKind::Map, static_cast<uint64_t>(code & 15)};
  if (code < 0xa0) return {PackKind::List, static_cast<uint64_t>(code & 15)};
  if (code < 0xc0) return {PackKind::Text, static_cast<uint64_t>(code & 31)};
  if (code >= 0xe0) return {PackKind::Integer, static_cast<uint64_t>(static_cast<int8_t>(code)), true};
  switch (code) {
    case 0xc0:
      return {PackKind::Nil, 0};
    case 0xc2:
    case 0xc3:
      return {PackKind::Bool, static_cast<uint64_t>(code & 1)};
    case 0xc4:
    case 0xc5:
    case 0xc6:
      return {PackKind::Binary, Bytes(1 << (code - 0xc4))};
    case 0xca:
      return {PackKind::Float, Bytes(4)};
    case 0xcb:
      return {PackKind::Float, Bytes(8), false, true};
    case 0xcc:
    case 0xcd:
    case 0xce:
    case 0xcf:
      return {PackKind::Integer, Bytes(1 << (code - 0xcc))};
    case 0xd0:
    case 0xd1:
    case 0xd2:
    case 0xd3: {
      const int unused = 64 - (8 << (code - 0xd0));
      const auto value = static_cast<int64_t>(Bytes(1 << (code - 0xd0)) << unused) >> unused;
      return {PackKind::Integer, static_cast<uint64_t>(value), value < 0};
    }
    case 0xd9:
    case 0xda:
    case 0xdb:
      return {PackKind::Text, Bytes(1 << (code - 0xd9))};
    case 0xdc:
    case 0xdd:
      return {PackKind::List, Bytes(2 << (code - 0xdc))};
    case 0xde:
    case 0xdf:
      return {PackKind::Map, Bytes(2 << (code - 0xde))};
    default:
      Fail("a known kind of value");
  }
}

PackKind PackReader::Peek() const { return PackReader(_bytes.subspan(_at)).Next().kind; }

bool PackReader::TryNil() {
  if (_at == _bytes.size() || _bytes[_at] != 0xc0) return false;
  ++_at;
  return true;
}

bool PackReader::Bool() {
  const Token token = Next();
  if (token.kind != PackKind::Bool) Fail("true or false");
  return token.value != 0;
}

int64_t PackReader::Integer() {
  const Token token = Next();
  if (token.kind != PackKind::Integer || (!token.isNegative && token.value > INT64_MAX)) Fail("a whole number");
  return static_cast<int64_t>(token.value);
}

uint64_t PackReader::Unsigned() {
  const Token token = Next();
  if (token.kind != PackKind::Integer || token.isNegative) Fail("a whole number");
  return token.value;
}

double PackReader::Number() {
  const Token token = Next();
  if (token.kind == PackKind::Float)
    return token.isDouble ? std::bit_cast<double>(token.value)
                          : std::bit_cast<float>(static_cast<uint32_t>(token.value));
  if (token.kind != PackKind::Integer) Fail("a number");
  return token.isNegative ? static_cast<double>(static_cast<int64_t>(token.value)) : static_cast<double>(token.value);
}

std::string_view PackReader::Text() {
  const Token token = Next();
  if (token.kind != PackKind::Text) Fail("a text");
  const auto text = Take(token.value);
  return {reinterpret_cast<const char*>(text.data()), text.size()};
}

std::span<const uint8_t> PackReader::Binary() {
  const Token token = Next();
  if (token.kind != PackKind::Binary) Fail("binary data");
  return Take(token.value);
}

size_t PackReader::Count(PackKind kind, size_t leastBytesEach) {
  const Token token = Next();
  if (token.kind != kind) Fail(kind == PackKind::List ? "a list" : "a map");
  if (token.value > (_bytes.size() - _at) / leastBytesEach) Fail("more of it");
  return token.value;
}

size_t PackReader::List() { return Count(PackKind::List, 1); }
size_t PackReader::Map() { return Count(PackKind::Map, 2); }

void PackReader::Skip() {
  for (uint64_t left = 1; left > 0; --left) {
    const Token token = Next();
    if (token.kind == PackKind::Text || token.kind == PackKind::Binary) Take(token.value);
    if (token.kind == PackKind::List) left += token.value;
    if (token.kind == PackKind::Map) left += token.value * 2;
  }
}

}  // namespace Save
