/*
 * Finds, reads and keeps content files, with one Entry for each pair of kind and address.
 * loadAsset gets the entry under the common lock, reads the file under the entry's own lock and
 * then lets the kind finish the asset. readAssets does just the reading ahead of time in jobs, so
 * that a later loadAsset finds it done. With two locks, a slow file holds up only those who want
 * that same file.
 */
#include "engine/scene/Assets.h"

#include <mutex>

#include "engine/loop/Jobs.h"
#include "engine/scene/Content.h"

namespace Engine {
namespace {

using Detail::AssetKind;

// One file. Whoever comes first reads it; the others wait and share. A broken one is tried again the next time.
struct Entry {
  std::mutex reading;
  // Null until read, and also after a missing or broken file.
  std::shared_ptr<Asset> asset;
  bool isFinished = false;  // main loop only
};
using Entries = std::map<std::pair<const AssetKind*, std::string>, std::shared_ptr<Entry>>;

std::mutex lock;  // of the entries, not of what they hold
Entries& entries() {
  static Entries& all = *new Entries;  // originals may be asked for after the end of main
  return all;
}

// The entry is shared, so it outlives being forgotten while somebody still reads it. The kind
// counts by its address in memory, so a kind must stay where it is.
std::shared_ptr<Entry> entryOf(const AssetKind& kind, std::string_view address) {
  const std::scoped_lock guard(lock);
  auto& entry = entries()[{&kind, std::string(address)}];
  if (!entry) entry = std::make_shared<Entry>();
  return entry;
}

// The order of the extensions decides when several files fit.
std::optional<AssetFile> findFile(const AssetKind& kind, std::string_view address) {
  for (const char* extension : kind.extensions) {
    AssetFile file{std::string(address), Content::root() / fmt::format("{}{}", address, extension)};
    if (std::filesystem::is_regular_file(file.path) && (!kind.accepts || kind.accepts(file.path))) return file;
  }
  return std::nullopt;
}

// Null means there is no file; a broken one throws. `read` must not return null, as its result is
// used at once.
std::shared_ptr<Asset> readFile(const AssetKind& kind, std::string_view address) {
  const auto file = findFile(kind, address);
  if (!file) return nullptr;
  const std::shared_ptr<Asset> asset = kind.read(*file);
  asset->address = address;
  // "Units/Shadows/M" gives "M". Without a slash, npos + 1 wraps to 0 and the whole address is the
  // name.
  asset->name = address.substr(address.rfind('/') + 1);
  return asset;
}

// The asset, read at most once however many ask for it at a time.
std::shared_ptr<Asset> read(const AssetKind& kind, std::string_view address, Entry& entry) {
  const std::scoped_lock guard(entry.reading);
  if (!entry.asset) entry.asset = readFile(kind, address);
  return entry.asset;
}

}  // namespace

void Assets::forget() {
  // Declared before the guard, so it is destroyed after the lock is released. Destructors of
  // assets may then use the catalogue without a deadlock.
  Entries dropped;
  const std::scoped_lock guard(lock);
  dropped.swap(entries());
}

std::string AssetFile::GetBytes() const { return Content::readFile(GetName()); }
std::string AssetFile::GetName() const {
  const auto name = path.lexically_relative(Content::root());
  // The relative path is empty when there is none to the root; the full path then serves.
  return (name.empty() ? path : name).generic_string();
}
void AssetFile::Fail(std::string_view what) const { throw ContentError(fmt::format("{}: {}", GetName(), what)); }

std::string Detail::describeMissing(std::string_view kind, std::string_view address) {
  const std::string_view name = shortName(kind);  // of a Record<Settings> "Settings>"
  return fmt::format("there is no {} at \"{}\"", name.substr(0, name.find('>')), address);
}

void Detail::failOnMissing(std::string_view kind, std::string_view address) {
  throw ContentError(describeMissing(kind, address));
}

bool Detail::hasFile(const AssetKind& kind, std::string_view address) { return findFile(kind, address).has_value(); }

// Finishing runs without a lock, since it may load other assets. If it leads back to this one,
// that call gets the asset before it is finished.
std::shared_ptr<Asset> Detail::loadAsset(const AssetKind& kind, std::string_view address) {
  const auto entry = entryOf(kind, address);
  const std::shared_ptr<Asset> asset = read(kind, address, *entry);
  // Set before: what it loads itself may lead back here.
  if (!asset || !kind.finish || std::exchange(entry->isFinished, true)) return asset;
  try {
    kind.finish(*asset);
  } catch (...) {
    // The reset makes the next call read the file afresh. It needs the lock because jobs may be
    // looking at the same entry.
    const std::scoped_lock guard(entry->reading);
    entry->asset = nullptr;
    entry->isFinished = false;
    throw;
  }
  return asset;
}

void Detail::forgetAsset(const AssetKind& kind, std::string_view address) {
  const std::scoped_lock guard(lock);
  entries().erase({&kind, std::string(address)});
}

// A mistake is told by `loadAsset`, which tries again.
void Detail::readAssets(const AssetKind& kind, const std::vector<std::string>& addresses) {
  // Refers to the arguments and locals here, so no job may outlast this function.
  const auto readOne = [&](int i) {
    try {
      read(kind, addresses[i], *entryOf(kind, addresses[i]));
    } catch (const std::exception&) {
    }
  };
  Jobs::runFor(static_cast<int>(addresses.size()), 1, readOne).Complete();
}

// The group may name a file, a folder or both, and one that is neither gives an empty list.
std::vector<std::string> Detail::listAssets(const AssetKind& kind, std::string_view group) {
  namespace fs = std::filesystem;
  std::vector<std::string> all;
  const auto add = [&](const fs::path& path) {
    for (const char* extension : kind.extensions)
      if (path.extension() == extension && (!kind.accepts || kind.accepts(path)))
        all.push_back((path.parent_path() / path.stem()).lexically_relative(Content::root()).generic_string());
  };
  for (const char* extension : kind.extensions)
    if (const auto path = Content::root() / fmt::format("{}{}", group, extension); fs::is_regular_file(path)) add(path);
  if (const fs::path folder = Content::root() / group; fs::is_directory(folder))
    for (const auto& file : fs::recursive_directory_iterator(folder))
      if (file.is_regular_file()) add(file.path());
  // Two files that differ only in their extension give the same address. `unique` drops neighbours
  // only, so the sorting must come first.
  std::ranges::sort(all);
  all.erase(std::unique(all.begin(), all.end()), all.end());
  return all;
}

}  // namespace Engine
