#pragma once
// The one clock. Scaled time is the game's: it stands still at time scale 0. Everything is in seconds and stays the
// same for a whole frame, also within fixed steps.

#include <cstdint>

namespace Engine::Clock {

inline constexpr float fixedStep = 0.02f;
inline constexpr float longestFrame = 0.1f;     // what a frame counts at most, in play
inline constexpr double drivenFrame = 1. / 60;  // what a frame lasts in driven runs

float deltaTime();          // of this frame, scaled
float unscaledDeltaTime();  // of this frame
double time();              // scaled, up to this frame
double unscaledTime();
uint64_t fixedSteps();  // so far
double fixedTime();     // of the last one, on the scaled clock
uint64_t frame();       // counts frames from 1

// 1 normally, 0 to let the game stand still.
float timeScale();
void setTimeScale(float scale);

// Runs on within a frame and never stops; in driven runs it follows unscaled time.
double realTime();
uint64_t elapsedMilliseconds();

}  // namespace Engine::Clock
