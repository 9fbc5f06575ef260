#include "ui/Numbers.h"

#include "core/TextUtils.h"

namespace UI {

std::string grouped(int number) {
  static const Core::TextFormat format("{number:N0}");
  return format.Format({{"number", number}}, nullptr);
}

}  // namespace UI
