#pragma once
// Builds the objects that a template or scene file describes. For .cpp files only.

#include "engine/scene/ContentJson.h"
#include "engine/scene/ContentValue.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class ObjectReader : private ContentValue::Source {
 public:
  ObjectReader(std::string_view file, const Json& json) : _file(file), _json(json) {}

  // The object exists, with all below it, before any field is filled: fields may refer to all of them.
  SceneObject& Create(std::string_view defaultName);
  void Fill();

 private:
  std::string_view GetFile() const override { return _file; }
  SceneObject* FindObject(std::string_view path) const override;
  SceneObject& Create(const ContentValue& value, SceneObject* parent, std::string_view defaultName);
  void Fill(const ContentValue& value, SceneObject& object);

  const std::string _file;
  const Json& _json;
  SceneObject* _root = nullptr;
  SceneObject* _self = nullptr;             // whose fields are being filled
  std::vector<SceneObject*> _objects = {};  // in the order of the file
  size_t _filled = 0;
};

}  // namespace Engine
