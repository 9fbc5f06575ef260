#include "data/Tooltips.h"

#include <gtest/gtest.h>

namespace Data::Components::Visuals {
namespace {

TEST(Tooltip, IsTranslatedAnewOnlyAfterAChange) {
  SecretPanelCardTooltip tooltip;
  tooltip.key = "Title";
  tooltip.Build();
  EXPECT_EQ(tooltip.text, missingText("Title"));
  EXPECT_EQ(tooltip.noteText, "");
  tooltip.text = "kept";
  tooltip.Build();
  EXPECT_EQ(tooltip.text, "kept");
  Culture::SetCurrent("de-DE");
  tooltip.Build();
  EXPECT_EQ(tooltip.text, missingText("Title"));
  Culture::SetCurrent("en-US");
}

}  // namespace
}  // namespace Data::Components::Visuals
