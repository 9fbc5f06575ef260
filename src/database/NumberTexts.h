#pragma once
// Numbers written as text in the content. They read the same on every device, whatever its language.

#include <cstdint>
#include <optional>
#include <string_view>

namespace Database {

// White space at either end, a leading sign, digits.
std::optional<int32_t> readInt(std::string_view text);

// White space at either end, a leading sign, digits with ',' between groups and '.' before decimals, an exponent;
// NaN, Infinity and -Infinity.
std::optional<float> readFloat(std::string_view text);

// As readFloat, and also a trailing sign, parentheses that make the number negative, and the currency sign.
std::optional<float> readAnyFloat(std::string_view text);

// The word true or false in any case, white space at either end.
std::optional<bool> readBool(std::string_view text);

}  // namespace Database
