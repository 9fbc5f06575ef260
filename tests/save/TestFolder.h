#pragma once
// An empty folder for one test.

#include <unistd.h>

#include <filesystem>

struct TestFolder {
  const std::filesystem::path path =
      std::filesystem::temp_directory_path() / fmt::format("quib-{}-{}", getpid(), _next++);

  TestFolder() { std::filesystem::create_directories(path); }
  ~TestFolder() { std::filesystem::remove_all(path); }
  TestFolder(const TestFolder&) = delete;

 private:
  static inline int _next = 0;
};
