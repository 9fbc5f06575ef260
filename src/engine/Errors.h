#pragma once
// The errors that code of this program raises. Catch `Error` for any of them, or the one kind that you can answer to.

#include <stdexcept>
#include <string>

namespace Engine {

struct Error : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct ArgumentError : Error {
  using Error::Error;
};
struct NullArgumentError : ArgumentError {
  using ArgumentError::ArgumentError;
};
struct OutOfRangeError : ArgumentError {
  using ArgumentError::ArgumentError;
};
struct InvalidOperationError : Error {
  using Error::Error;
};
struct KeyNotFoundError : Error {
  using Error::Error;
};
struct NotImplementedError : Error {
  using Error::Error;
};
struct NotSupportedError : Error {
  using Error::Error;
};
struct MissingComponentError : Error {
  using Error::Error;
};
struct FileNotFoundError : Error {
  using Error::Error;
};

}  // namespace Engine
