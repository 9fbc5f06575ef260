// Values held by a contract: a number that stands for the class, then the value. Classes that aren't listed are written
// as none.

#include <typeindex>

#include "data/Damage.h"
#include "data/Spawning.h"
#include "save/Formatter.h"

namespace Save {
namespace {

using namespace Data::Components;

template <class Contract>
struct Member {
  int32_t key;
  const std::type_info* type;
  void (*write)(ValueWriter& writer, const Contract& value);
  std::shared_ptr<Contract> (*read)(ValueReader& reader);
};

// A class that is written by what `Parts` (its fields or getters) give, and made anew from the same values. By names it
// is a map, without them a list.
template <class Contract, class T, auto... Parts>
struct Record {
  static constexpr size_t count = sizeof...(Parts);
  static inline std::array<std::string_view, count> names;

  static void Write(ValueWriter& writer, const Contract& value) {
    const T& object = static_cast<const T&>(value);
    const bool byName = count > 0 && !names.front().empty();
    byName ? writer.Map(count) : writer.List(count);
    [[maybe_unused]] size_t i = 0;
    [[maybe_unused]] const auto writePart = [&](const auto& part) {
      if (byName) writer.Text(names[i++]);
      write(writer, part);
    };
    (writePart(std::invoke(Parts, object)), ...);
  }

  static std::shared_ptr<Contract> Read(ValueReader& reader) {
    if (reader.TryNil()) return nullptr;
    std::tuple<std::remove_cvref_t<decltype(std::invoke(Parts, std::declval<const T&>()))>...> values{};
    return std::apply(
        [&](auto&... value) -> std::shared_ptr<Contract> {
          if constexpr (count == 0) {
            reader.Skip();
          } else {
            size_t i = 0;
            const ValuePart parts[] = {
                {names[i++], &Formatter::Of<std::remove_reference_t<decltype(value)>>(), &value}...};
            readParts(reader, parts, !names.front().empty());
          }
          return std::make_shared<T>(value...);
        },
        values);
  }
};

template <class Contract, class T, auto... Parts>
Member<Contract> member(int32_t key, std::array<std::string_view, sizeof...(Parts)> names = {}) {
  using Form = Record<Contract, T, Parts...>;
  Form::names = names;
  return {key, &typeid(T), Form::Write, Form::Read};
}

template <class Contract>
class ContractFormatter final : public FormatterOf<std::shared_ptr<Contract>> {
 public:
  explicit ContractFormatter(std::vector<Member<Contract>> members) : _members(std::move(members)) {}

  void WriteValue(ValueWriter& writer, const std::shared_ptr<Contract>& value) const override {
    const auto member = std::find_if(_members.begin(), _members.end(),
                                     [&](const auto& candidate) { return value && *candidate.type == typeid(*value); });
    if (member == _members.end()) return writer.Nil();
    writer.List(2);
    writer.Int32(member->key);
    member->write(writer, *value);
  }

  void ReadValue(ValueReader& reader, std::shared_ptr<Contract>& value) const override {
    value = nullptr;
    if (reader.TryNil()) return;
    if (reader.List() != 2) {
      std::string name(Engine::typeName<Contract>);
      for (size_t i; (i = name.find("::")) != name.npos;) name.replace(i, 2, ".");
      throw Engine::InvalidOperationError("Invalid Union data was detected. Type:global::" + name);
    }
    const PackReader::Level level(reader);
    const int64_t key = reader.Integer();
    const auto member =
        std::find_if(_members.begin(), _members.end(), [&](const auto& candidate) { return candidate.key == key; });
    if (member == _members.end()) return reader.Skip();
    value = member->read(reader);
  }

 private:
  const std::vector<Member<Contract>> _members;
};

// Classes that only another version knows are left out of lists.
template <class Contract>
class ContractsFormatter final : public FormatterOf<std::vector<std::shared_ptr<Contract>>> {
 public:
  void WriteValue(ValueWriter& writer, const std::vector<std::shared_ptr<Contract>>& values) const override {
    writer.List(values.size());
    for (const auto& value : values) write(writer, value);
  }
  void ReadValue(ValueReader& reader, std::vector<std::shared_ptr<Contract>>& values) const override {
    values.clear();
    if (reader.TryNil()) return;
    for (size_t left = reader.List(); left > 0; --left)
      if (auto value = read<std::shared_ptr<Contract>>(reader)) values.push_back(std::move(value));
  }
};

template <class Contract>
void add(FormatterTable& table, std::vector<Member<Contract>> members) {
  table.emplace(&Engine::valueType<std::shared_ptr<Contract>>(),
                std::make_unique<ContractFormatter<Contract>>(std::move(members)));
  table.emplace(&Engine::valueType<std::vector<std::shared_ptr<Contract>>>(),
                std::make_unique<ContractsFormatter<Contract>>());
}

}  // namespace

void addContractFormatters(FormatterTable& table) {
  add<IDamageBridge>(
      table, {member<IDamageBridge, DamageBridge>(0), member<IDamageBridge, HealBridge, &HealBridge::GetOldBridge>(1)});
  add<ITimingRule>(table, {member<ITimingRule, ExactTimeRule, &ExactTimeRule::Time>(1),
                           member<ITimingRule, IntervalRule, &IntervalRule::StartTime, &IntervalRule::FinishTime>(2)});
  add<ILocatorRule>(
      table, {member<ILocatorRule, RandomRadiusRule, &RandomRadiusRule::MinRadius, &RandomRadiusRule::MaxRadius>(1),
              member<ILocatorRule, WallRule, &WallRule::Distance, &WallRule::IsVertical, &WallRule::MaxRows,
                     &WallRule::UseTangent>(2, {"Distance", "IsVertical", "MaxRows", "UseTangent"}),
              member<ILocatorRule, CircleRule, &CircleRule::Radius>(3),
              member<ILocatorRule, SpawnPointRule, &SpawnPointRule::Position, &SpawnPointRule::UseAsOffset>(4),
              member<ILocatorRule, MapSpawnPointRule, &MapSpawnPointRule::ChoosenAlgorithm>(5)});
}

}  // namespace Save
