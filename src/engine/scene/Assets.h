#pragma once
// The asset catalogue. All who ask for an asset share one, also while it is still being loaded. The catalogue keeps it
// as long as the program runs, so a plain `const Sprite*` to it stays good.
//
//   const auto fonts = co_await Assets::loadGroup<Font>("Fonts");   // everything of the type below a folder
//   const auto font = Assets::load<Font>("Fonts/Plain");            // right now
//
// A type of asset says itself how it is read, and in which files it stands:
//
//   struct Font : Asset {
//     static constexpr std::array extensions{".ttf", ".bdf"};
//     static std::shared_ptr<Font> Read(const AssetFile& file);  // on any thread
//     void Finish();                             // if it has one: on the main loop, may load others
//     static bool Accepts(const std::filesystem::path& file);    // if not every file of these extensions is one
//   };
//
// A type that stands inside of others' files names them: `using Whole = SpriteSheet;`, and the whole has `parts(T*)`, a
// list of them in order.

#include <filesystem>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/loop/Task.h"
#include "engine/scene/Asset.h"
#include "engine/scene/ContentValue.h"

namespace Engine {

struct AssetFile {
  std::string address;
  std::filesystem::path path;

  std::string GetBytes() const;
  std::string GetName() const;  // as mistakes name it: the path below content/
  [[noreturn]] void Fail(std::string_view what) const;
};

namespace Detail {

struct AssetKind {
  std::span<const char* const> extensions;
  bool (*accepts)(const std::filesystem::path& path);  // may be none: all of these extensions
  std::shared_ptr<Asset> (*read)(const AssetFile& file);
  void (*finish)(Asset& asset);  // may be none
};

template <class T>
const AssetKind& assetKind() {
  static const AssetKind kind = [] {
    AssetKind made{.extensions = T::extensions};
    made.read = [](const AssetFile& file) -> std::shared_ptr<Asset> { return T::Read(file); };
    if constexpr (requires { T::Accepts(std::filesystem::path()); }) made.accepts = T::Accepts;
    if constexpr (requires(T & asset) { asset.Finish(); })
      made.finish = [](Asset& asset) { static_cast<T&>(asset).Finish(); };
    return made;
  }();
  return kind;
}

std::shared_ptr<Asset> loadAsset(const AssetKind& kind, std::string_view address);  // none without a file
// Reads what is not there yet; for any thread. `loadAsset` then finishes quickly.
void readAssets(const AssetKind& kind, const std::vector<std::string>& addresses);
std::vector<std::string> listAssets(const AssetKind& kind, std::string_view group);
void forgetAsset(const AssetKind& kind, std::string_view address);
bool hasFile(const AssetKind& kind, std::string_view address);
// A file that holds one thing only gives it its own address; else the thing's name follows.
template <class Whole>
std::string_view fileOf(std::string_view address) {
  return hasFile(assetKind<Whole>(), address) ? address
                                              : address.substr(0, std::min(address.rfind('/'), address.size()));
}
std::string describeMissing(std::string_view kind, std::string_view address);
[[noreturn]] void failOnMissing(std::string_view kind, std::string_view address);

}  // namespace Detail

namespace Assets {

// None when there is no such asset. Raises a ContentError that names the file when it is broken.
template <class T>
std::shared_ptr<const T> tryLoad(std::string_view address) {
  if constexpr (requires { typename T::Whole; }) {
    const auto whole = tryLoad<typename T::Whole>(Detail::fileOf<typename T::Whole>(address));
    if (!whole) return nullptr;
    for (const T& part : whole->parts(static_cast<const T*>(nullptr)))
      if (part.address == address) return {whole, &part};
    return nullptr;
  } else {
    return std::static_pointer_cast<const T>(Detail::loadAsset(Detail::assetKind<T>(), address));
  }
}

// Here a missing one raises a ContentError too.
template <class T>
std::shared_ptr<const T> load(std::string_view address) {
  if (auto asset = tryLoad<T>(address)) return asset;
  Detail::failOnMissing(typeName<T>, address);
}

// All addresses of a type below a folder, or inside of a file, in alphabetical order.
template <class T>
std::vector<std::string> list(std::string_view group) {
  return Detail::listAssets(Detail::assetKind<T>(), group);
}

// The same, loaded.
template <class T>
Task<std::vector<std::shared_ptr<const T>>> loadGroup(std::string group) {
  std::vector<std::shared_ptr<const T>> all;
  if constexpr (requires { typename T::Whole; }) {
    const auto wholes = co_await loadGroup<typename T::Whole>(group);
    for (const auto& whole : wholes)
      for (const T& part : whole->parts(static_cast<const T*>(nullptr))) all.emplace_back(whole, &part);
  } else {
    const std::vector<std::string> addresses = list<T>(group);
    if (!addresses.empty()) {
      co_await toBackground();
      Detail::readAssets(Detail::assetKind<T>(), addresses);
      co_await toMain();
    }
    for (const std::string& address : addresses) all.push_back(load<T>(address));
  }
  co_return all;
}

template <class T>
Task<std::shared_ptr<const T>> loadAsync(std::string address) {
  co_await toBackground();
  if constexpr (requires { typename T::Whole; }) {
    Detail::readAssets(Detail::assetKind<typename T::Whole>(),
                       {std::string(Detail::fileOf<typename T::Whole>(address))});
  } else {
    Detail::readAssets(Detail::assetKind<T>(), {address});
  }
  co_await toMain();
  co_return load<T>(address);
}

// Lets go of everything, and reads anew what is asked for from now on. Whoever still holds an asset keeps it.
void forget();
// The same with one file, for whoever finds a mistake in it after it was read, or keeps it himself.
template <class T>
void forget(std::string_view address) {
  Detail::forgetAsset(Detail::assetKind<T>(), address);
}

}  // namespace Assets

// A file as it is: language tables and the like.
struct TextFile final : Asset {
  static constexpr std::array extensions{".json", ".txt"};
  static std::shared_ptr<TextFile> Read(const AssetFile& file) {
    auto read = std::make_shared<TextFile>();
    read->text = file.GetBytes();
    return read;
  }
  std::string text;
};

template <class T>
const T& ContentValue::AsAsset() const {
  if (const auto asset = Assets::tryLoad<T>(AsText())) return *asset;
  Fail(Detail::describeMissing(typeName<T>, AsText()));
}

}  // namespace Engine
