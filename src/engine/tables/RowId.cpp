#include "engine/tables/RowId.h"

#include <array>

namespace Engine {
namespace {

constexpr std::string_view ALPHABET = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr size_t TEXT_LENGTH = 22;

constexpr uint64_t hash(std::string_view text, uint64_t seed) {
  for (const char c : text) seed = (seed ^ static_cast<unsigned char>(c)) * 0x100000001b3;
  // The last bits of a plain product hardly depend on the first characters.
  seed = (seed ^ (seed >> 33)) * 0xff51afd7ed558ccd;
  seed = (seed ^ (seed >> 33)) * 0xc4ceb9fe1a85ec53;
  return seed ^ (seed >> 33);
}

}  // namespace

RowId RowId::Of(std::string_view text) { return {hash(text, 0xcbf29ce484222325), hash(text, 0x9e3779b97f4a7c15)}; }

RowId RowId::FromText(std::string_view text) {
  if (text.size() != TEXT_LENGTH) return {};
  std::array<uint8_t, 17> bytes{};  // the last one takes the four bits that no text sets
  for (size_t i = 0; i < TEXT_LENGTH; ++i) {
    const size_t digit = ALPHABET.find(text[i]);
    if (digit == ALPHABET.npos) return {};
    const size_t bit = i * 6;
    const auto pair = static_cast<uint16_t>(digit << (10 - bit % 8));
    bytes[bit / 8] |= static_cast<uint8_t>(pair >> 8);
    bytes[bit / 8 + 1] |= static_cast<uint8_t>(pair);
  }
  if (bytes[16] != 0) return {};
  RowId id;
  for (size_t i = 0; i < 8; ++i) {
    id.first |= uint64_t{bytes[i]} << (8 * i);
    id.second |= uint64_t{bytes[i + 8]} << (8 * i);
  }
  return id;
}

std::string RowId::ToText() const {
  const auto byte = [this](size_t i) -> unsigned {
    return i < 8 ? first >> (8 * i) & 0xff : i < 16 ? second >> (8 * (i - 8)) & 0xff : 0;
  };
  std::string text(TEXT_LENGTH, ' ');
  for (size_t i = 0; i < TEXT_LENGTH; ++i) {
    const size_t bit = i * 6;
    const unsigned pair = byte(bit / 8) << 8 | byte(bit / 8 + 1);
    text[i] = ALPHABET[pair >> (10 - bit % 8) & 63];
  }
  return text;
}

}  // namespace Engine
