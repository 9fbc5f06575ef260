#pragma once
// Shows a sprite, or without one a plain area of its colour.

#include "engine/canvas/Graphic.h"
#include "engine/canvas/Layout.h"

namespace Engine {

// Stretched; stretched but for its borders; repeated between its borders; or only a part of it, counted from one side.
ENUM(ImageKind, Simple, Sliced, Tiled, Filled)
ENUM(FillFrom, Left, Right, Bottom, Top)

class Image final : public Graphic, public IExtended {
 public:
  ImageKind kind = ImageKind::Simple;
  FillFrom fillFrom = FillFrom::Bottom;
  float fillAmount = 1;  // from 0 to 1

  const Sprite* GetSprite() const { return sprite; }
  void SetSprite(const Sprite* value);
  // Shown in its place for now, as its control wishes; none: its own again.
  void SetStateSprite(const Sprite* value) { _stateSprite = value; }
  const Sprite* GetShownSprite() const { return _stateSprite ? _stateSprite : sprite; }

  // How many pixels of the sprite make a canvas unit.
  float GetPixelsPerUnit() const { return pixelsPerUnit; }
  // Makes the rectangle as large as the sprite.
  void SetNativeSize();

  Extent GetExtent(int axis) const override;
  void Draw(Painter& painter, const Painter::Look& look) const override;

 private:
  const Sprite* sprite = nullptr;
  float pixelsPerUnit = 1;
  const Sprite* _stateSprite = nullptr;

  EDITOR(Image, Graphic, sprite, kind, fillFrom, fillAmount, pixelsPerUnit)
  BINDABLE(Image, Graphic, SetNativeSize)
};

}  // namespace Engine
