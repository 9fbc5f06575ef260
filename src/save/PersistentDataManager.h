#pragma once
// Keeps one record for as long as the root world lives: reads it at the start, gives it to the world as a component,
// and writes it when asked. A copy of the last good file stands in for a damaged one, which is set aside, and the
// player is told. He also hears when nothing can be written any more. A file that is there but can't be read for now
// raises a FileAccessError, and everything stays as it is.
//
// A record is a plain structure with the fields `version`, `alwaysTrue` and `Manager`, and the operation `KeepFrom`,
// which takes over what a reset leaves alone.

#include "data/Messages.h"
#include "data/Persistence.h"
#include "engine/Log.h"
#include "engine/loop/Background.h"
#include "engine/loop/Clock.h"
#include "engine/loop/Loop.h"
#include "save/FileManager.h"

namespace Save {

using Core::Version;
using Norvec::World;
using Platforms::Files::FileForm;
using Platforms::Files::IFileManager;

const Version& applicationVersion();
Data::Messages::FailureMessage messageOfDamage(const std::filesystem::path& file, bool hasCopy);
// Tells the player that nothing has been saved for a while.
void tellOfFailure(const std::string& mistake);

struct RecordFile {
  std::string name;  // within the persistent folder
  FileForm form = FileForm::Bytes;
  Version minVersionToLoad = Version::FromText("0.0.0");  // older records are thrown away
  uint64_t minTimeBetweenPersists = 0;                    // milliseconds, for writes that can wait
};

template <class T>
class PersistentDataManager : public Data::IPersistenceManager {
 public:
  PersistentDataManager(const PersistentDataManager&) = delete;
  PersistentDataManager& operator=(const PersistentDataManager&) = delete;

  T& GetData() const { return _world.template Get<T>(); }

  // At once, or at the end of a frame together with all that changes until then. One that fails at once raises an error
  // and is tried again like the others.
  void Save(bool immediate) override {
    if (_world.template Has<T>()) _world.template NotifyChanged<T>();
    _isSaving = true;
    if (immediate) Persist(true);
  }

  // Saves the record as it is now, on a background thread, and before whatever is saved in this way after it.
  void SaveInTurn() {
    if (_world.template Has<T>()) _world.template NotifyChanged<T>();
    Persist(false);
  }

  // Back to a first start, but for what the record keeps.
  void Reset() override {
    T fresh = Blank();
    fresh.KeepFrom(GetData());
    fresh.Manager = this;
    GetData() = std::move(fresh);
    FirstRun(GetData());
    OnLoaded();
    Save(false);
    _world.Publish(Data::Messages::System::ResetDataMessage<T>{GetData()});
  }

 protected:
  PersistentDataManager(World& world, RecordFile file)
      : _world(world),
        _files(world.Get<IFileManager>()),
        _file(std::move(file)),
        _path(_files.Dirpath() / _file.name),
        _frameEnd(Engine::Loop::Get().FrameEnd.Subscribe([this] {
          if (_isSaving && Engine::Clock::elapsedMilliseconds() >= _nextPersist) Persist(false);
        })) {
    static_assert(Engine::fieldName<T, T::savedAs.fields - 1> == "alwaysTrue",
                  "SAVED(…) tells how many fields are kept: count up to `alwaysTrue`");
  }

  // To be called by the constructor of the manager itself, so that its own steps below take part.
  void Load() {
    T record = LoadRecord();
    record.Manager = this;
    _world.template SetMaxCapacity<T>(1);
    _world.template Set<T>(record);
    OnLoaded();
  }

  virtual void FirstRun(T&) {}  // on a new record
  virtual void Upgrade(T&) {}   // on one that another version has written
  virtual void OnLoaded() {}    // at the end of every load and reset
  virtual void OnSaved() {}     // once the file holds all that was to be saved

  // What one write must keep together with the record, but has no place in it: it stands behind it in the file, where
  // other versions don't look.
  virtual void WriteRest(ValueWriter&) {}
  virtual void ReadRest(ValueReader&) {}

  World& _world;

 private:
  static T Blank() {
    T record;
    record.version = applicationVersion();
    record.alwaysTrue = true;
    return record;
  }

  T LoadRecord() {
    const auto backup = BackupPath();
    std::vector<std::filesystem::path> damaged;
    std::optional<T> record = TryLoad(_path, damaged);
    const bool isWhole = record.has_value();
    if (!isWhole) record = TryLoad(backup, damaged);
    for (const auto& file : damaged) Try([&] { _files.SetAside(file); });
    if (record) Try([&] { isWhole ? _files.Copy(_path, backup) : _files.Copy(backup, _path); });
    if (!damaged.empty()) _world.Publish(messageOfDamage(_path, record.has_value()));
    if (!record) {
      record = Blank();
      FirstRun(*record);
      _isSaving = true;
    } else if (record->version != applicationVersion()) {
      // A newer one may have written more than this one keeps.
      if (record->version > applicationVersion())
        Try([&] { _files.Copy(_path, fmt::format("{}.{}", _path.string(), record->version.ToText())); });
      record->version = applicationVersion();
      Upgrade(*record);
      _isSaving = true;
    }
    return std::move(*record);
  }

  std::optional<T> TryLoad(const std::filesystem::path& path, std::vector<std::filesystem::path>& damaged) {
    try {
      const std::vector<uint8_t> bytes = _files.Read(path, _file.form);
      ValueReader reader(bytes);
      T record = Save::read<T>(reader);
      if (!record.alwaysTrue || !record.version) throw Engine::InvalidOperationError("The record has no valid mark");
      if (record.version >= _file.minVersionToLoad) {
        if (!reader.IsAtEnd()) ReadRest(reader);
        return record;
      }
      Try([&] { _files.Delete(path); });
    } catch (const Engine::FileNotFoundError&) {
    } catch (const Platforms::Files::FileAccessError&) {
      throw;
    } catch (const std::exception& error) {
      Engine::Log::exception(error, path.string());
      damaged.push_back(path);
    }
    return std::nullopt;
  }

  template <class Action>
  static void Try(Action&& action) {
    try {
      action();
    } catch (const std::exception& error) {
      Engine::Log::exception(error);
    }
  }

  std::filesystem::path BackupPath() const { return _path.string() + ".backup"; }

  // The disk may take its time, so what can wait is written beside the loop, and again while that fails.
  void Persist(bool immediate) {
    _nextPersist = Engine::Clock::elapsedMilliseconds() + _file.minTimeBetweenPersists;
    _writing.Finish();
    ValueWriter writer;
    Save::write(writer, GetData());
    WriteRest(writer);
    if (immediate) _files.Write(_path, _file.form, writer.bytes);
    _isSaving = false;
    if (immediate) return OnSaved();
    _writing.Begin([this, packed = std::move(writer.bytes)] { _files.Write(_path, _file.form, packed); },
                   [this](const std::string& mistake) { OnWritten(mistake); });
  }
  void OnWritten(const std::string& mistake) {
    _failures = mistake.empty() ? 0 : _failures + 1;
    if (_failures == 0 && !_isSaving) OnSaved();
    if (_failures == 0) return;
    _isSaving = true;
    _nextPersist = Engine::Clock::elapsedMilliseconds() + RETRY_AFTER;
    if (_failures == FAILURES_TO_TELL) tellOfFailure(mistake);
  }

  static constexpr uint64_t RETRY_AFTER = 10'000;  // milliseconds
  static constexpr int FAILURES_TO_TELL = 3;

  IFileManager& _files;
  const RecordFile _file;
  const std::filesystem::path _path;
  bool _isSaving = false;
  uint64_t _nextPersist = 0;  // milliseconds of the clock
  int _failures = 0;          // one after another
  Engine::Background::Errand _writing;
  Engine::Subscription _frameEnd;
};

}  // namespace Save
