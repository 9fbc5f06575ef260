#pragma once
// Keeps the saving and the loading of a run from overlapping.

#include <atomic>
#include <string>
#include <utility>

namespace Data::Components::Input {

class SaveLoadInputState {
 public:
  explicit SaveLoadInputState(std::string fileName = "savegame") : FileName(std::move(fileName)) {}
  SaveLoadInputState(const SaveLoadInputState&) = delete;
  SaveLoadInputState& operator=(const SaveLoadInputState&) = delete;
  ~SaveLoadInputState() { Unlock(); }

  const std::string FileName;

  // True when nobody was at it. Then nobody else will be until Unlock, or until this one goes.
  bool Lock() {
    if (_isBusy.exchange(true)) return false;
    return _isMine = true;
  }
  void Unlock() {
    if (std::exchange(_isMine, false)) _isBusy = false;
  }

 private:
  static inline std::atomic<bool> _isBusy = false;
  bool _isMine = false;
};

}  // namespace Data::Components::Input
