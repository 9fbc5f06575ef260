#include "engine/tables/RowId.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(RowId, HasATextFormThatReadsBack) {
  const RowId counted{0x0706050403020100, 0x0f0e0d0c0b0a0908};
  EXPECT_EQ(counted.ToText(), "AAECAwQFBgcICQoLDA0ODw");
  EXPECT_EQ(RowId::FromText("AAECAwQFBgcICQoLDA0ODw"), counted);
  const RowId id = RowId::Of("Skill/fireball@2");
  EXPECT_EQ(RowId::FromText(id.ToText()), id);
  EXPECT_NE(RowId::Of("Skill/fireball@1"), id);
}

TEST(RowId, IsEmptyForAnyOtherText) {
  for (const auto* text : {"", "AAECAwQFBgcICQoLDA0OD", "AAECAwQFBgcICQoLDA0ODw==", "AAECAwQFBgcICQoLDA0OD!"})
    EXPECT_FALSE(RowId::FromText(text)) << text;
}

}  // namespace
}  // namespace Engine
