#include "assets/Looks.h"

#include "assets/ContainerManager.h"
#include "data/EntityExtensions.h"

namespace DataAccess {

using AssetContainers::AnimationContainer;
using AssetContainers::ContainerManager;

std::string lookOf(const Database::Unit& row) {
  constexpr std::string_view LAST = "Great";
  const std::string& name = row.name();
  const bool isAnother = name.starts_with(LAST) && ContainerManager::UnitTransitions().GetContainer(name).IsEmpty();
  return isAnother ? name.substr(LAST.size()) : name;
}

AnimationContainer& clipsOf(const Database::Unit& row) {
  if (has(row.type(), Global::UnitType::Player)) return ContainerManager::Creatures().GetContainer(row.name());
  AnimationContainer& own = ContainerManager::UnitTransitions().GetContainer(lookOf(row));
  return own.IsEmpty() ? ContainerManager::UnitTransitions().GetContainer(row.unitClass()) : own;
}

AnimationContainer& clipsOf(Data::Entity unit) {
  const auto unitClass = unit.Get<Global::UnitClass>();
  const auto* row = Database::Unit::GetEntity(Data::GetOrDefault<Data::RowId>(unit));
  const int deaths = Data::GetOrDefault<Deaths>(unit).value;
  if (row && deaths > 0) row = Database::Unit::GetEntity(fmt::format("{}{}", row->name(), deaths + 1));
  return row && row->unitClass() == unitClass ? clipsOf(*row)
                                              : ContainerManager::UnitTransitions().GetContainer(unitClass);
}

}  // namespace DataAccess
