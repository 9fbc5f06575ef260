#include "engine/scene/ObjectReader.h"

#include <charconv>

#include "engine/scene/Layers.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Needs.h"
#include "engine/scene/Template.h"

namespace Engine {
namespace {

bool isComponent(std::string_view key) { return !key.empty() && key[0] >= 'A' && key[0] <= 'Z'; }

// "Hotkey#2": the class and which one of it.
std::pair<const ComponentClass*, size_t> readComponentKey(std::string_view key, const ContentValue& value) {
  size_t ordinal = 1;
  if (const size_t mark = key.find('#'); mark != key.npos) {
    const char* end = key.data() + key.size();
    const auto [parsed, error] = std::from_chars(key.data() + mark + 1, end, ordinal);
    if (error != std::errc() || parsed != end || ordinal < 2) value.Fail("after # stands 2 or more");
    key = key.substr(0, mark);
  }
  try {
    return {&findClass(key), ordinal};
  } catch (const KeyNotFoundError& error) {
    value.Fail(error.what());
  }
}

Component* findComponent(const SceneObject& object, const ComponentClass& type, size_t ordinal) {
  for (Component* component : object.GetComponents())
    if (&component->GetClass() == &type && --ordinal == 0) return component;
  return nullptr;
}

void readObjectKey(std::string_view key, const ContentValue& value, SceneObject& object) {
  if (key == "name") return readField(value, object.name);
  if (key == "tag") return readField(value, object.tag);
  if (key == "active") return object.SetActive(value.AsFlag());
  if (key == "template" || key == "children") return;
  if (key == "layer") {
    try {
      object.layer = Layers::number(value.AsText());
    } catch (const KeyNotFoundError& error) {
      value.Fail(error.what());
    }
    return;
  }
  glm::vec3 place;
  if (key == "position" || key == "rotation" || key == "scale") readField(value, place);
  if (key == "position") return object.transform.SetLocalPosition(place);
  if (key == "rotation") return object.transform.SetLocalEulerAngles(place);
  if (key == "scale") return object.transform.SetLocalScale(place);
  value.Fail("objects have no such key");
}

}  // namespace

SceneObject& ObjectReader::Create(std::string_view defaultName) {
  try {
    return Create(ContentValue(&_json, *this), nullptr, defaultName);
  } catch (...) {
    if (_root) Lifecycle::Discard(*_root);
    throw;
  }
}

void ObjectReader::Fill() {
  ForEach(&ObjectReader::Fill);
  ForEach(&ObjectReader::CheckNeeds);
}

void ObjectReader::ForEach(Visit visit) {
  size_t index = 0;
  ForEach(visit, ContentValue(&_json, *this), index);
}

void ObjectReader::ForEach(Visit visit, const ContentValue& value, size_t& index) {
  (this->*visit)(value, *_objects[index++]);
  if (const auto children = value.Find("children"))
    for (size_t i = 0; i < children->Count(); ++i) ForEach(visit, (*children)[i], index);
}

SceneObject& ObjectReader::Create(const ContentValue& value, SceneObject* parent, std::string_view defaultName) {
  if (!value.IsDictionary()) value.Fail("an object is expected");
  const auto name = value.Find("name");
  const auto original = value.Find("template");
  // Where the parent was placed from a template, a child of the same name is that template's.
  SceneObject* object = parent && name && !original ? parent->TryFind(name->AsText()) : nullptr;
  if (object && std::ranges::find(_objects, object) != _objects.end()) object = nullptr;
  if (!object && original) {
    const Template& of = original->AsAsset<Template>();
    if (!of.HasOriginal()) original->Fail("a template cannot contain itself");
    if (!of.IsComplete()) original->Fail("a template cannot contain one that refers to it");
    object = &Lifecycle::Copy(of.GetOriginal(), parent, nullptr);
    if (!parent) object->name = defaultName;  // a "Shop" that begins as "UI/Screen" is no "Screen"
  }
  if (!object) object = &Lifecycle::Create(defaultName, parent, nullptr);
  if (!parent) _root = object;
  _objects.push_back(object);

  for (size_t i = 0; i < value.Count(); ++i) {
    const std::string_view key = value.KeyAt(i);
    const ContentValue field = value[i];
    if (!isComponent(key)) {
      readObjectKey(key, field, *object);
      continue;
    }
    const auto [type, ordinal] = readComponentKey(key, field);
    if (findComponent(*object, *type, ordinal)) continue;
    if (ordinal > 1 && !findComponent(*object, *type, ordinal - 1)) field.Fail("the one before it is missing");
    if (!type->create) field.Fail("this class is abstract");
    _added.insert(&Lifecycle::Attach(*object, *type));
  }
  if (const auto children = value.Find("children")) {
    if (!children->IsList()) children->Fail("a list of objects is expected");
    for (size_t i = 0; i < children->Count(); ++i) Create((*children)[i], object, "");
  }
  return *object;
}

void ObjectReader::Fill(const ContentValue& value, SceneObject& object) {
  for (size_t i = 0; i < value.Count(); ++i) {
    if (!isComponent(value.KeyAt(i))) continue;
    const ContentValue fields = value[i];
    if (!fields.IsDictionary()) fields.Fail("the component's fields are expected");
    const auto [type, ordinal] = readComponentKey(value.KeyAt(i), fields);
    Component& component = *findComponent(object, *type, ordinal);
    _self = &object;
    for (size_t j = 0; j < fields.Count(); ++j) {
      const std::string_view key = fields.KeyAt(j);
      if (const EditorField* field = type->FindField(key)) {
        field->read(component, fields[j]);
      } else if (key == "enabled") {
        component.SetEnabled(fields[j].AsFlag());
      } else {
        fields[j].Fail("there is no such field");
      }
    }
  }
}

void ObjectReader::CheckNeeds(const ContentValue& value, SceneObject& object) {
  for (size_t i = 0; i < value.Count(); ++i) {
    if (!isComponent(value.KeyAt(i))) continue;
    const ContentValue written = value[i];
    const auto [type, ordinal] = readComponentKey(value.KeyAt(i), written);
    const Component& component = *findComponent(object, *type, ordinal);
    for (const EditorField& field : type->fields)
      if (field.isMissing(component)) written.Fail(fmt::format("\"{}\" is missing", field.name));
    Needs::Check(component, written, !_added.contains(&component));
  }
}

SceneObject* ObjectReader::FindObject(std::string_view path) const {
  if (path == "self") return _self;
  if (SceneObject* object = _root->TryFind(path)) return object;
  return path == "root" ? _root : nullptr;
}

}  // namespace Engine
