#pragma once
// Builds the objects that a template or scene file describes. For .cpp files only.

#include <set>

#include "engine/scene/ContentJson.h"
#include "engine/scene/ContentValue.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class ObjectReader : private ContentValue::Source {
 public:
  ObjectReader(std::string_view file, const Json& json) : _file(file), _json(json) {}

  // The object exists, with all below it, before any field is filled: fields may refer to all of them.
  SceneObject& Create(std::string_view defaultName);
  // At last all components are asked whether they lack something.
  void Fill();

 private:
  std::string_view GetFile() const override { return _file; }
  SceneObject* FindObject(std::string_view path) const override;
  SceneObject& Create(const ContentValue& value, SceneObject* parent, std::string_view defaultName);
  // With each object and what the file says about it, in the order of the file.
  using Visit = void (ObjectReader::*)(const ContentValue& value, SceneObject& object);
  void ForEach(Visit visit);
  void ForEach(Visit visit, const ContentValue& value, size_t& index);
  void Fill(const ContentValue& value, SceneObject& object);
  void CheckNeeds(const ContentValue& value, SceneObject& object);

  const std::string _file;
  const Json& _json;
  SceneObject* _root = nullptr;
  SceneObject* _self = nullptr;             // whose fields are being filled
  std::vector<SceneObject*> _objects = {};  // in the order of the file
  std::set<const Component*> _added = {};   // others came with a template
};

}  // namespace Engine
