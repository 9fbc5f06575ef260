#pragma once
// Guesses what somebody meant who has misspelled a name.

#include <span>
#include <string_view>

namespace Engine {

// Of these names the one that differs by the fewest letters, capitals aside, and by so many at most; empty when none is
// near.
std::string_view closest(std::string_view written, std::span<const std::string_view> names, size_t most = 3);

}  // namespace Engine
