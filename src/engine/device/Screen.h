#pragma once
// The screen as the program sees it: the size of its picture in pixels, and how the window that shows it stands on the
// display. These hold also where there is no window (in tests, on a server); with one, requests act on it at once.

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include "engine/Enum.h"
#include "engine/Event.h"

namespace Engine {

// How a phone is held. Other displays don't tell.
ENUM(ScreenOrientation, Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight)

}  // namespace Engine

namespace Engine::Screen {

glm::ivec2 size();
glm::ivec2 windowSize();
// Stretches the picture over the window; it is as large as that again when the window gets another size.
void setPictureSize(glm::ivec2 size);
glm::ivec2 displaySize();  // of the whole display, as it is set now
// What notches and rounded corners leave free: left, bottom, width, height in pixels.
glm::ivec4 safeArea();
ScreenOrientation orientation();

void setWindowed(glm::ivec2 size);  // without a frame where it covers the display
void setFullScreen();               // at the display's current resolution
void setVerticalSync(bool on);
void showCursor(bool shown);  // the system's own

// The size has changed.
extern Event<> Resized;

}  // namespace Engine::Screen
