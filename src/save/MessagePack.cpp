#include "save/MessagePack.h"

#include <bit>

// The C half of msgpack-c writes, for the C++ half would turn 2.0 into an integer. The C++ half reads, for the C half
// gives up at 32 levels.
#define MSGPACK_NO_BOOST
#include <msgpack/pack.h>
#include <msgpack.hpp>

#include "engine/Errors.h"

namespace Save {
namespace {

class Packer {
 public:
  explicit Packer(std::vector<uint8_t>& bytes) : _packer{&bytes, Append} {}
  operator msgpack_packer*() { return &_packer; }

 private:
  static int Append(void* bytes, const char* more, size_t count) {
    auto& all = *static_cast<std::vector<uint8_t>*>(bytes);
    const auto* first = reinterpret_cast<const uint8_t*>(more);  // chars would be taken over one by one
    all.insert(all.end(), first, first + count);
    return 0;
  }
  msgpack_packer _packer;
};

[[noreturn]] void fail(const char* expected) {
  throw Engine::InvalidOperationError(std::string("The saved data is damaged: there should be ") + expected);
}

}  // namespace

void PackWriter::Nil() { msgpack_pack_nil(Packer(bytes)); }
void PackWriter::Bool(bool value) { value ? msgpack_pack_true(Packer(bytes)) : msgpack_pack_false(Packer(bytes)); }
void PackWriter::Integer(int64_t value) { msgpack_pack_int64(Packer(bytes), value); }
void PackWriter::Unsigned(uint64_t value) { msgpack_pack_uint64(Packer(bytes), value); }
void PackWriter::Float(float value) { msgpack_pack_float(Packer(bytes), value); }
void PackWriter::Double(double value) { msgpack_pack_double(Packer(bytes), value); }
void PackWriter::Text(std::string_view text) { msgpack_pack_str_with_body(Packer(bytes), text.data(), text.size()); }
void PackWriter::Binary(std::span<const uint8_t> data) {
  msgpack_pack_bin_with_body(Packer(bytes), data.data(), data.size());
}
void PackWriter::List(size_t count) { msgpack_pack_array(Packer(bytes), count); }
void PackWriter::Map(size_t count) { msgpack_pack_map(Packer(bytes), count); }
void PackWriter::Int8(int8_t value) { msgpack_pack_fix_int8(Packer(bytes), value); }
void PackWriter::Int32(int32_t value) { msgpack_pack_fix_int32(Packer(bytes), value); }
void PackWriter::Uint32(uint32_t value) { msgpack_pack_fix_uint32(Packer(bytes), value); }

// ---------------------------------------------------------------------------------------------------------------------

struct PackReader::Visitor : msgpack::null_visitor {
  explicit Visitor(std::vector<Token>& tokens) : tokens(tokens) {}

  bool Add(PackKind kind, uint64_t value = 0, const char* data = nullptr) {
    tokens.push_back({kind, false, value, data});
    return true;
  }
  bool visit_nil() { return Add(PackKind::Nil); }
  bool visit_boolean(bool value) { return Add(PackKind::Bool, value); }
  bool visit_positive_integer(uint64_t value) { return Add(PackKind::Integer, value); }
  bool visit_negative_integer(int64_t value) {
    Add(PackKind::Integer, static_cast<uint64_t>(value));
    tokens.back().isNegative = value < 0;
    return true;
  }
  bool visit_float32(float value) { return visit_float64(value); }
  bool visit_float64(double value) { return Add(PackKind::Float, std::bit_cast<uint64_t>(value)); }
  bool visit_str(const char* text, uint32_t size) { return Add(PackKind::Text, size, text); }
  bool visit_bin(const char* data, uint32_t size) { return Add(PackKind::Binary, size, data); }
  bool visit_ext(const char*, uint32_t) { fail("a known kind of value"); }
  bool start_array(uint32_t count) { return Add(PackKind::List, count); }
  bool start_map(uint32_t count) { return Add(PackKind::Map, count); }
  void parse_error(size_t, size_t) { fail("a known kind of value"); }
  void insufficient_bytes(size_t, size_t) { fail("more of it"); }

  std::vector<Token>& tokens;
};

PackReader::PackReader(std::span<const uint8_t> bytes) {
  Visitor visitor(_tokens);
  for (size_t at = 0; at < bytes.size();)
    msgpack::parse(reinterpret_cast<const char*>(bytes.data()), bytes.size(), at, visitor);
}

PackReader::Level::Level(PackReader& reader) : _reader(reader) {
  constexpr int limit = 200;
  if (reader._depth >= limit)
    throw Engine::InvalidOperationError(
        "This msgpack sequence has an object graph that exceeds the maximum depth "
        "allowed of " +
        std::to_string(limit) + ".");
  ++reader._depth;
}

PackKind PackReader::Peek() const {
  if (IsAtEnd()) fail("more of it");
  return _tokens[_at].kind;
}

const PackReader::Token& PackReader::Take(PackKind kind, const char* expected) {
  if (Peek() != kind) fail(expected);
  return _tokens[_at++];
}

bool PackReader::TryNil() {
  if (IsAtEnd() || _tokens[_at].kind != PackKind::Nil) return false;
  ++_at;
  return true;
}

bool PackReader::Bool() { return Take(PackKind::Bool, "true or false").value != 0; }

int64_t PackReader::Integer() {
  const Token& token = Take(PackKind::Integer, "a whole number");
  if (!token.isNegative && token.value > INT64_MAX) fail("a smaller number");
  return static_cast<int64_t>(token.value);
}

uint64_t PackReader::Unsigned() {
  const Token& token = Take(PackKind::Integer, "a whole number");
  if (token.isNegative) fail("no negative number");
  return token.value;
}

double PackReader::Number() {
  if (Peek() == PackKind::Float) return std::bit_cast<double>(_tokens[_at++].value);
  const Token& token = Take(PackKind::Integer, "a number");
  return token.isNegative ? static_cast<double>(static_cast<int64_t>(token.value)) : static_cast<double>(token.value);
}

std::string_view PackReader::Text() {
  const Token& token = Take(PackKind::Text, "a text");
  return {token.data, token.value};
}

std::span<const uint8_t> PackReader::Binary() {
  const Token& token = Take(PackKind::Binary, "binary data");
  return {reinterpret_cast<const uint8_t*>(token.data), token.value};
}

size_t PackReader::List() { return Take(PackKind::List, "a list").value; }
size_t PackReader::Map() { return Take(PackKind::Map, "a map").value; }

void PackReader::Skip() {
  for (uint64_t left = 1; left > 0; --left) {
    const PackKind kind = Peek();
    const uint64_t size = _tokens[_at++].value;
    if (kind == PackKind::List) left += size;
    if (kind == PackKind::Map) left += size * 2;
  }
}

}  // namespace Save
