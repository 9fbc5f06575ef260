#pragma once
// The player's settings: loads them, puts them into effect, and serves them by name to the settings screen. Whoever
// knows the setting reads the field: `root.Get<Settings>().CameraShake`.

#include "save/PersistentDataManager.h"

namespace Save {

using Data::Components::Settings;

class SettingsManager final : public PersistentDataManager<Settings> {
 public:
  using Value = std::variant<bool, float, std::string, std::array<int32_t, 2>>;

  // `arguments` are those of the command line: -azerty, -maxfps NUMBER.
  explicit SettingsManager(World& world, std::span<const std::string> arguments = {});

  // Raises an error for an unknown name.
  Value Get(std::string_view name) const;
  static std::optional<Value> FindDefault(std::string_view name);  // none for an unknown name
  Value GetDefault(std::string_view name) const { return FindDefault(name).value_or(false); }
  // Changes the record and saves it. An unknown name is passed over.
  void Set(std::string_view name, const Value& value);
  // Puts a value into effect without keeping it.
  void Apply(std::string_view name, const Value& value);
  // Whether `Apply` shows at once. Others count when somebody next asks for them, and only once they are kept.
  static bool HasEffect(std::string_view name);

 private:
  void OnLoaded() override;
  void TakePlatformLanguage();
  void ReadArguments(std::span<const std::string> arguments);

  Settings _inEffect;  // kept or not
};

}  // namespace Save
