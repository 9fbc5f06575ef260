/*
 * Reads integers, floats and flags from text without consulting any locale. Each public reader
 * trims the text first, takes off what from_chars doesn't accept, and gives nullopt unless all
 * that is left is one value. The float readers share readUnsigned, which accepts no sign, so a
 * number can carry just one sign mark. readAnyFloat strips the extra notations and otherwise falls
 * back on readFloat.
 */
#include "database/NumberTexts.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <string>

namespace Database {
namespace {

constexpr std::string_view BLANKS = " \t\n\v\f\r";
constexpr std::string_view CURRENCY = "¤";

// Text that is empty or all blanks gives an empty view, which the readers then reject. The view
// points into the caller's text.
std::string_view trimmed(std::string_view text) {
  const size_t begin = text.find_first_not_of(BLANKS);
  if (begin == text.npos) return {};
  return text.substr(begin, text.find_last_not_of(BLANKS) + 1 - begin);
}

// Takes a leading sign off the text.
bool takeMinus(std::string_view& text) {
  const bool minus = text.starts_with('-');
  if (minus || text.starts_with('+')) text.remove_prefix(1);
  return minus;
}

// Commas are dropped only after the first character and before the first '.', 'e' or 'E':
// "1,234.5" reads as 1234.5, while ",5" and "1.5,0" fail. The size of the groups isn't checked, so
// "1,2" is 12.
std::optional<float> readUnsigned(std::string_view text) {
  if (text == "NaN") return std::numeric_limits<float>::quiet_NaN();
  if (text == "Infinity") return std::numeric_limits<float>::infinity();
  const size_t wholeEnd = std::min(text.find_first_of(".eE"), text.size());
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == ',' && i > 0 && i < wholeEnd) continue;
    plain += text[i];
  }
  // from_chars itself would take a '-' or words such as "inf", so the first character must be a
  // digit or '.'. This is what rejects "--5" and "(-5)".
  if (plain.empty() || !(std::isdigit(static_cast<unsigned char>(plain[0])) || plain[0] == '.')) return std::nullopt;
  float value = 0;
  const auto [end, error] = std::from_chars(plain.data(), plain.data() + plain.size(), value);
  if (error != std::errc() || end != plain.data() + plain.size()) return std::nullopt;
  return value;
}

}  // namespace

std::optional<int32_t> readInt(std::string_view text) {
  text = trimmed(text);
  // from_chars knows no leading '+'. "+-5" keeps its plus and so fails instead of reading as -5.
  if (text.starts_with("+") && !text.starts_with("+-")) text.remove_prefix(1);
  int32_t value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // Fails on overflow and on leftovers: "12.5" and "1,000" are no integers here.
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

std::optional<float> readFloat(std::string_view text) {
  text = trimmed(text);
  const bool minus = takeMinus(text);
  const auto value = readUnsigned(text);
  return minus && value ? -*value : value;
}

std::optional<float> readAnyFloat(std::string_view text) {
  text = trimmed(text);
  // The sign may take more than one byte, so it is cut by its size. It goes before the other
  // notations are tried: "¤(5)" gives -5, but "(¤5)" fails.
  if (text.starts_with(CURRENCY)) {
    text = trimmed(text.substr(CURRENCY.size()));
  } else if (text.ends_with(CURRENCY)) {
    text = trimmed(text.substr(0, text.size() - CURRENCY.size()));
  }
  if (text.starts_with('(') && text.ends_with(')')) {
    const auto value = readUnsigned(trimmed(text.substr(1, text.size() - 2)));
    return value ? std::optional(-*value) : std::nullopt;
  }
  // "5-" gives -5 and "5+" gives 5. A sign at both ends, as in "-5-", fails in readUnsigned.
  if (text.ends_with('-') || text.ends_with('+')) {
    const auto value = readUnsigned(trimmed(text.substr(0, text.size() - 1)));
    return value && text.ends_with('-') ? -*value : value;
  }
  return readFloat(text);
}

std::optional<bool> readBool(std::string_view text) {
  std::string word(trimmed(text));
  // Taking unsigned char keeps bytes above 127 from reaching tolower as negative values, which is
  // undefined.
  std::ranges::transform(word, word.begin(), [](unsigned char c) { return std::tolower(c); });
  if (word == "true") return true;
  if (word == "false") return false;
  return std::nullopt;
}

}  // namespace Database
