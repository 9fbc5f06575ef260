#include "core/VectorUtils.h"

#include <charconv>
#include <string>

namespace Core {
namespace {

// Each takes what it knows from the front of the text.
void skipBlanks(std::string_view& text) {
  while (!text.empty() && std::string_view(" \t\r\n").find(text[0]) != text.npos) text.remove_prefix(1);
}

bool take(std::string_view& text, char mark) {
  skipBlanks(text);
  if (!text.starts_with(mark)) return false;
  text.remove_prefix(1);
  return true;
}

size_t countDigits(std::string_view text) { return std::min(text.find_first_not_of("0123456789"), text.size()); }

bool takeNumber(std::string_view& text, float& number) {
  skipBlanks(text);
  const size_t sign = text.starts_with('-') ? 1 : 0;
  size_t length = sign + countDigits(text.substr(sign));
  if (length == sign) return false;
  std::string plain(text.substr(0, length));
  if (length < text.size() && (text[length] == '.' || text[length] == ',')) {
    const size_t decimals = countDigits(text.substr(length + 1));
    if (decimals == 0) return false;
    plain.append(".").append(text.substr(length + 1, decimals));
    length += 1 + decimals;
  }
  text.remove_prefix(length);
  return std::from_chars(plain.data(), plain.data() + plain.size(), number).ec == std::errc();
}

}  // namespace

std::optional<glm::vec2> TryToFloat2(std::string_view text) {
  for (size_t start = text.find('('); start != text.npos; start = text.find('(', start + 1)) {
    std::string_view rest = text.substr(start);
    glm::vec2 value;
    if (take(rest, '(') && takeNumber(rest, value.x) && take(rest, ';') && takeNumber(rest, value.y) && take(rest, ')'))
      return value;
  }
  return std::nullopt;
}

}  // namespace Core
