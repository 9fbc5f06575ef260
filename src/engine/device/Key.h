#pragma once
// Everything on a device that can be held or moved, under one name each: keys as the keyboard's layout labels them,
// buttons, and axes. Content and scripts use the same names.

#include "engine/Enum.h"

namespace Engine {

// clang-format off
ENUM(Key, None,
  A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
  F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
  Up, Down, Left, Right, Home, End, PageUp, PageDown,
  Space, Enter, Escape, Tab, Backspace, Delete, Backquote, Minus, Equals, Comma, Period, Slash,
  LeftShift, RightShift, LeftCtrl, RightCtrl, LeftAlt, RightAlt,
  MouseLeft, MouseRight, MouseMiddle, MouseWheel,
  PadA, PadB, PadX, PadY, PadBack, PadGuide, PadStart, PadLeftStick, PadRightStick, PadLeftShoulder, PadRightShoulder,
  PadUp, PadDown, PadLeft, PadRight,
  PadLeftX, PadLeftY, PadRightX, PadRightY, PadLeftTrigger, PadRightTrigger,
  ScreenMoveX, ScreenMoveY, ScreenLookX, ScreenLookY)  // sticks drawn on a touch screen
// clang-format on

ENUM(ControllerKind, Keyboard, Mouse, Touch, Pad)
ENUM(PadFamily, Other, Xbox, Switch, PlayStation, PlayStation5)

constexpr ControllerKind controllerOf(Key key) {
  if (key >= Key::ScreenMoveX) return ControllerKind::Touch;
  if (key >= Key::PadA) return ControllerKind::Pad;
  return key >= Key::MouseLeft ? ControllerKind::Mouse : ControllerKind::Keyboard;
}

constexpr bool isAxis(Key key) { return key >= Key::PadLeftX; }

}  // namespace Engine
