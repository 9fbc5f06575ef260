#pragma once
// The bytes of everything that is saved, in the MessagePack format. A writer appends to its `bytes`. A reader goes
// forward through bytes that may be damaged: it raises an error rather than believe a length that can't be true.

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Save {

class PackWriter {
 public:
  std::vector<uint8_t> bytes;

  void Nil() { Byte(0xc0); }
  void Bool(bool value) { Byte(value ? 0xc3 : 0xc2); }
  void Integer(int64_t value);  // in the shortest form
  void Unsigned(uint64_t value);
  void Float(float value);
  void Double(double value);
  void Text(std::string_view text);
  void Binary(std::span<const uint8_t> data);
  void List(size_t count) { Header(count, 0x90, 0xdc); }
  void Map(size_t count) { Header(count, 0x80, 0xde); }  // then as many keys, each with its value

  // Numbers whose width is fixed, whatever they are.
  void Int8(int8_t value) { Put(0xd0, static_cast<uint8_t>(value), 1); }
  void Int32(int32_t value) { Put(0xd2, static_cast<uint32_t>(value), 4); }
  void Uint8(uint8_t value) { Put(0xcc, value, 1); }
  void Uint32(uint32_t value) { Put(0xce, value, 4); }

 private:
  void Byte(int value) { bytes.push_back(static_cast<uint8_t>(value)); }
  void Put(int code, uint64_t value, int size);  // the highest byte first
  void Header(size_t count, int shortCode, int code);
};

enum class PackKind : uint8_t { Nil, Bool, Integer, Float, Text, Binary, List, Map };

class PackReader {
 public:
  explicit PackReader(std::span<const uint8_t> bytes) : _bytes(bytes) {}

  PackKind Peek() const;
  bool IsAtEnd() const { return _at == _bytes.size(); }
  bool TryNil();  // steps over a nil

  bool Bool();
  int64_t Integer();
  uint64_t Unsigned();
  double Number();  // also of an integer
  std::string_view Text();
  std::span<const uint8_t> Binary();
  size_t List();
  size_t Map();
  void Skip();  // the next value with all that is in it

  // Raises an error when values are nested beyond all reason.
  class Level {
   public:
    explicit Level(PackReader& reader);
    ~Level() { --_reader._depth; }
    Level(const Level&) = delete;

   private:
    PackReader& _reader;
  };

 private:
  struct Token {
    PackKind kind;
    uint64_t value;  // bits of a number, length of anything else
    bool isNegative = false;
    bool isDouble = false;
  };

  [[noreturn]] static void Fail(const char* expected);
  uint8_t Byte();
  uint64_t Bytes(int count);
  Token Next();
  size_t Count(PackKind kind, size_t leastBytesEach);
  std::span<const uint8_t> Take(uint64_t count);

  std::span<const uint8_t> _bytes;
  size_t _at = 0;
  int _depth = 0;
};

// One value as a line of JSON, and back. Integers stay integers; binary data is written in Base64 and comes back as
// text.
std::string toJson(std::span<const uint8_t> packed);
std::vector<uint8_t> fromJson(std::string_view json);

}  // namespace Save
