#include "engine/scene/Layers.h"

#include <nlohmann/json.hpp>

#include "engine/Errors.h"
#include "engine/scene/Content.h"

namespace Engine {
namespace {

const std::array<std::string, 32>& names() {
  static const auto all = [] {
    std::array<std::string, 32> read;
    const auto file = nlohmann::json::parse(Content::readFile("Layers.json"));
    for (const auto& [name, number] : file.items()) read.at(number.get<size_t>()) = name;
    return read;
  }();
  return all;
}

}  // namespace

int Layers::number(std::string_view name) {
  const auto found = std::find(names().begin(), names().end(), name);
  if (name.empty() || found == names().end()) throw KeyNotFoundError(fmt::format("there is no layer \"{}\"", name));
  return static_cast<int>(found - names().begin());
}

uint32_t Layers::mask(std::string_view name) { return 1u << number(name); }

uint32_t Layers::mask(std::initializer_list<std::string_view> names) {
  uint32_t all = 0;
  for (const std::string_view name : names) all |= mask(name);
  return all;
}

std::string_view Layers::name(int number) { return names().at(static_cast<size_t>(number)); }

}  // namespace Engine
