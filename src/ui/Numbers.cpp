#include "ui/Numbers.h"

#include "core/TextUtils.h"

namespace UI {

std::string grouped(int number) {
  static const Core::TextFormat format("{number:N0}");
  return format.Format({{"number", number}}, nullptr);
}

std::string clock(int seconds) { return fmt::format("{}:{:02}", seconds / 60, seconds % 60); }

}  // namespace UI
