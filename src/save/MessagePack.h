#pragma once
// The bytes of everything that is saved, in the MessagePack format. A writer appends to its `bytes`. A reader goes
// forward through bytes that may be damaged: it raises an error at once when they aren't whole, and later where a value
// is of another kind than the one asked for.

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Save {

class PackWriter {
 public:
  std::vector<uint8_t> bytes;

  void Nil();
  void Bool(bool value);
  void Integer(int64_t value);  // in the shortest form
  void Unsigned(uint64_t value);
  void Float(float value);
  void Double(double value);
  void Text(std::string_view text);
  void Binary(std::span<const uint8_t> data);
  void List(size_t count);
  void Map(size_t count);  // then as many keys, each with its value

  // Numbers whose width is fixed, whatever they are.
  void Int8(int8_t value);
  void Int32(int32_t value);
  void Uint32(uint32_t value);
};

enum class PackKind : uint8_t { Nil, Bool, Integer, Float, Text, Binary, List, Map };

class PackReader {
 public:
  // Texts and binary data stay where they are, so the bytes have to outlive them.
  explicit PackReader(std::span<const uint8_t> bytes);

  PackKind Peek() const;
  bool IsAtEnd() const { return _at == _tokens.size(); }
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
    bool isNegative;
    uint64_t value;    // bits of a number, length of anything else
    const char* data;  // of texts and binary data
  };
  struct Visitor;

  const Token& Take(PackKind kind, const char* expected);

  std::vector<Token> _tokens;
  size_t _at = 0;
  int _depth = 0;
};

// One value as a line of JSON, and back. Integers stay integers; binary data is written in Base64 and comes back as
// text.
std::string toJson(std::span<const uint8_t> packed);
std::vector<uint8_t> fromJson(std::string_view json);

}  // namespace Save
