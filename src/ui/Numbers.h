#pragma once

#include <string>

namespace UI {

// A number that may grow large, with its thousands apart as the language has it: 24,480 or 24.480. Texts with places
// for variables do the same by {points:N0}.
std::string grouped(int number);

// A time in minutes and seconds: 0:05 or 12:30.
std::string clock(int seconds);

}  // namespace UI
