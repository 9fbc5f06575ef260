#include "save/WorldFormatter.h"

#include <map>

#include "data/CoreComponents.h"
#include "engine/Log.h"
#include "save/ComponentNames.h"

namespace Save {
namespace {

using Data::Components::DontSerialize;
using Norvec::ComponentPool;
using Norvec::ComponentType;
using Norvec::World;

constexpr int WORLD = 0;  // stands for the world itself where an entity's id is expected

// A saved world is a list of five:
//   the most entities it can hold
//   [id …]                                the handles of the entities
//   [[alias, capacity, type name] …]      the component types
//   [[alias, value] …]                    the world's own components
//   [[id, enabled, [component …]] …]      the entities
// A component is [enabled, alias, [false, value]], or [enabled, alias, [true, id]] when the value is that of another
// entity. Flags, and types whose values can't be saved, have none for a value.
class WorldWriter {
 public:
  WorldWriter(ValueWriter& writer, World& world) : _writer(writer), _world(world) {}

  void Write() {
    _writer.world = &_world;
    _writer.List(5);
    _writer.Integer(_world.MaxCapacity);

    std::vector<Entity> entities;
    _world.ForEachEntity([&](Entity entity) {
      if (!entity.IsEnabled<DontSerialize>()) entities.push_back(entity);
    });
    _world.SortByAge(entities);  // so that they come into the restored world in the order of their age
    _writer.List(entities.size());
    for (const Entity entity : entities) WriteId(entity);

    WriteTypes();
    WriteWorldComponents();

    _writer.List(entities.size());
    for (const Entity entity : entities) WriteEntity(entity);
    _writer.world = nullptr;
  }

 private:
  void WriteId(Entity entity) {
    _writer.List(3);
    _writer.Integer(entity.EntityId);
    _writer.Integer(entity.WorldId);
    _writer.Integer(entity.Version);
  }

  void WriteTypes() {
    for (const ComponentType* type : _world.PooledTypes())
      if (type->isSaved) _types.push_back(type);
    _aliases.resize(ComponentType::All().size());
    std::map<std::string, int, std::less<>> taken;
    _writer.List(_types.size());
    for (const ComponentType* type : _types) {
      const std::string name = simpleName(*type);
      std::string alias = name;
      for (int i = 1; !taken.emplace(alias, type->index).second; ++i) alias = fmt::format("{}{}", name, i);
      _writer.List(3);
      _writer.Text(alias);
      _writer.Integer(_world.Pool(*type).MaxCapacity());
      _writer.Text(savedName(*type));
      _aliases[static_cast<size_t>(type->index)] = std::move(alias);
    }
  }

  void WriteWorldComponents() {
    std::vector<const ComponentType*> own;
    for (const ComponentType* type : _types)
      if (_world.Pool(*type).Has(WORLD)) own.push_back(type);
    _writer.List(own.size());
    for (const ComponentType* type : own) {
      _writer.List(2);
      _writer.Text(_aliases[static_cast<size_t>(type->index)]);
      WriteValue(*type, WORLD);
    }
  }

  void WriteValue(const ComponentType& type, int entityId) {
    ComponentPool& pool = _world.Pool(type);
    const Formatter* formatter = Formatter::TryGet(type.value());
    formatter ? formatter->Write(_writer, pool.At(pool.SlotOf(entityId))) : _writer.Nil();
  }

  void WriteEntity(Entity entity) {
    _writer.List(3);
    WriteId(entity);
    _writer.Bool(entity.IsEnabled());
    _present.clear();
    _world.Present(entity.EntityId).ForEach([&](int index) {
      if (const ComponentType& type = ComponentType::At(index); type.isSaved) _present.push_back(&type);
    });
    _writer.List(_present.size());
    for (const ComponentType* type : _present) {
      _writer.List(3);
      _writer.Bool(entity.IsEnabled(*type));
      _writer.Text(_aliases[static_cast<size_t>(type->index)]);
      _writer.List(2);
      const int owner = type->isFlag ? entity.EntityId : OwnerOf(*type, entity.EntityId);
      _writer.Bool(owner != entity.EntityId);
      if (owner != entity.EntityId) {
        WriteId(owner == WORLD ? Entity{0, _world.WorldId, WORLD} : _world.GetEntity(owner));
      } else if (type->isFlag) {
        _writer.Nil();
      } else {
        WriteValue(*type, entity.EntityId);
      }
    }
  }

  // Whose value the entity has. An owner that isn't saved is stood in for by the first entity that shares the value.
  int OwnerOf(const ComponentType& type, int entityId) {
    const ComponentPool& pool = _world.Pool(type);
    if (!pool.IsShared(entityId)) return entityId;
    const int owner = pool.OwnerOf(entityId);
    if (owner == WORLD || !_world.GetEntity(owner).IsEnabled<DontSerialize>()) return owner;
    return _standIns.try_emplace({type.index, owner}, entityId).first->second;
  }

  ValueWriter& _writer;
  World& _world;
  std::vector<const ComponentType*> _types;    // that are saved
  std::vector<std::string> _aliases;           // by type
  std::vector<const ComponentType*> _present;  // of the entity being written
  std::map<std::pair<int, int>, int> _standIns;
};

class WorldReader {
 public:
  explicit WorldReader(std::span<const uint8_t> bytes) : _reader(bytes) {}

  std::shared_ptr<World> Read() {
    if (_reader.TryNil()) return nullptr;
    readLength(_reader, 5);
    _world = std::make_shared<World>(read<int32_t>(_reader));
    _reader.world = _world.get();
    _reader.entities = &_entities;
    for (size_t left = _reader.List(); left > 0; --left)
      _entities.insert_or_assign(readSavedId(_reader), _world->CreateEntity());
    for (size_t left = _reader.List(); left > 0; --left) ReadType();
    for (size_t left = _reader.List(); left > 0; --left) ReadWorldComponent();
    for (size_t left = _reader.List(); left > 0; --left) ReadEntity();
    for (const Share& share : _shares) Apply(share);
    _world->Set<Data::Restoring>();
    return _world;
  }

 private:
  // Null for a type that another version had. That matters only where somebody has such a component.
  struct SavedType {
    std::string name;
    const ComponentType* type;
  };
  // Is carried out once everybody has the values of their own.
  struct Share {
    const ComponentType& type;
    int entityId, ownerId;
    bool isEnabled;
  };

  void CheckLength(size_t length, const char* error) {
    if (_reader.List() != length) throw Engine::InvalidOperationError(error);
  }

  void ReadType() {
    CheckLength(3, "Wrong type aliases struct.");
    std::string alias(_reader.Text());
    const auto capacity = read<int32_t>(_reader);
    const std::string name(_reader.Text());
    const ComponentType* type = tryComponentOfName(name);
    _types.insert_or_assign(std::move(alias), SavedType{name, type});
    if (type) _world->SetMaxCapacity(*type, capacity);
  }

  const ComponentType& ReadAlias() {
    const std::string_view alias = _reader.Text();
    const auto saved = _types.find(alias);
    if (saved == _types.end()) throw Engine::KeyNotFoundError(fmt::format("The save has no component type {}", alias));
    return saved->second.type ? *saved->second.type : componentOfName(saved->second.name);
  }

  // The value as it stands in the save, or the default one.
  void Set(const ComponentType& type, int entityId, bool isEnabled, bool isDefault) {
    ComponentPool& pool = _world->Pool(type);
    const bool isNew = pool.Claim(entityId);
    if (!isDefault) Formatter::Get(type.value()).Read(_reader, pool.At(pool.SlotOf(entityId)));
    entityId == WORLD ? _world->AfterWorldWrite(_world->Store(type), isNew)
                      : _world->AfterWrite(_world->Store(type), entityId, isNew, isEnabled);
  }

  void ReadWorldComponent() {
    CheckLength(2, "Wrong world component struct.");
    const ComponentType& type = ReadAlias();
    // What can't be saved is left to those who build the world.
    if (!_reader.TryNil()) Set(type, WORLD, true, false);
  }

  void ReadEntity() {
    readLength(_reader, 3);
    const Entity saved = readSavedId(_reader);
    const Entity entity = Resolve(saved);
    if (!_reader.Bool()) entity.Disable();
    for (size_t left = _reader.List(); left > 0; --left) ReadComponent(entity);
  }

  Entity Resolve(Entity saved) {
    if (const auto found = _entities.find(saved); found != _entities.end()) return found->second;
    Engine::Log::error("Entity[({}, {}, {})] can't be resolved. Creating entity and new mapping for it", saved.EntityId,
                       saved.WorldId, saved.Version);
    const Entity entity = _world->CreateEntity();
    if (saved == Entity{}) {
      Engine::Log::error("Zero entity creation is denied.");
    } else {
      _entities.emplace(saved, entity);
    }
    return entity;
  }

  void ReadComponent(Entity entity) {
    CheckLength(3, "Entity components dictionary size mismatch.");
    const bool isEnabled = _reader.Bool();
    const ComponentType& type = ReadAlias();
    CheckLength(2, "Entity component size mismatch.");
    const bool isShared = _reader.Bool();
    if (type.isFlag) {
      _reader.Skip();
      Set(type, entity.EntityId, isEnabled, true);
    } else if (isShared) {
      const Entity owner = readSavedId(_reader);
      const auto found = _entities.find(owner);
      const int ownerId = found != _entities.end() ? found->second.EntityId : WORLD;
      _shares.push_back({type, entity.EntityId, ownerId, isEnabled});
    } else if (!Formatter::TryGet(type.value()) && _reader.TryNil()) {
      if (!entity.Has<Data::RestoreContainer>()) entity.Set(Data::RestoreContainer{});
      entity.Get<Data::RestoreContainer>().unserialized.push_back(&type);
    } else {
      Set(type, entity.EntityId, isEnabled, false);
    }
  }

  void Apply(const Share& share) {
    ComponentPool& pool = _world->Pool(share.type);
    if (!pool.Has(share.ownerId)) {
      Engine::Log::error("Can't resolve entity by link, set default component");
      return Set(share.type, share.entityId, share.isEnabled, true);
    }
    const bool isNew = pool.Share(share.entityId, share.ownerId);
    _world->AfterWrite(_world->Store(share.type), share.entityId, isNew, share.isEnabled);
  }

  ValueReader _reader;
  std::shared_ptr<World> _world;
  SavedEntities _entities;
  std::map<std::string, SavedType, std::less<>> _types;  // by alias
  std::vector<Share> _shares;
};

}  // namespace

void writeWorld(ValueWriter& writer, World& world) { WorldWriter(writer, world).Write(); }

std::shared_ptr<World> readWorld(std::span<const uint8_t> bytes) { return WorldReader(bytes).Read(); }

}  // namespace Save
