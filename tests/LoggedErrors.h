#pragma once
// An error that is logged fails the test during which it happens: systems, events and tasks catch what goes wrong in
// them, and go on. A test that is about an error gathers it with Engine::LogCapture; one that can't help it allows it.

#include <string>

// Lets errors with this text pass, until the test ends.
void allowError(std::string text);
