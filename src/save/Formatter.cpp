#include "save/Formatter.h"

#include <cstring>
#include <mutex>

namespace Save {
namespace {

using Engine::SavedAs;
using Engine::ValueField;
using Engine::ValueKind;

[[noreturn]] void failOnNil() { throw Engine::InvalidOperationError("typecode is null, struct not supported"); }

// Numbers, flags and enumerations.
class ScalarFormatter final : public Formatter {
 public:
  explicit ScalarFormatter(const ValueType& type) : _type(type) {}

  void Write(ValueWriter& writer, const void* value) const override {
    if (_type.kind == ValueKind::Bool) {
      writer.Bool(*static_cast<const bool*>(value));
    } else if (_type.kind == ValueKind::Float) {
      writer.Float(*static_cast<const float*>(value));
    } else if (_type.isSigned) {
      writer.Integer(_type.ReadInteger(value));
    } else {
      writer.Unsigned(static_cast<uint64_t>(_type.ReadInteger(value)));
    }
  }
  void Read(ValueReader& reader, void* value) const override {
    if (_type.kind == ValueKind::Bool) {
      *static_cast<bool*>(value) = reader.Bool();
    } else if (_type.kind == ValueKind::Float) {
      *static_cast<float*>(value) = static_cast<float>(reader.Number());
    } else {
      const int64_t number = _type.isSigned ? reader.Integer() : static_cast<int64_t>(reader.Unsigned());
      _type.WriteInteger(value, number);
      if (_type.ReadInteger(value) != number)
        throw Engine::InvalidOperationError("The saved data is damaged: a number is too large");
    }
  }
  void Clear(void* value) const override { std::memset(value, 0, _type.size); }

 private:
  const ValueType& _type;
};

// Saves don't tell an empty text from none.
class TextFormatter final : public FormatterOf<std::string> {
  void WriteValue(ValueWriter& writer, const std::string& text) const override {
    text.empty() ? writer.Nil() : writer.Text(text);
  }
  void ReadValue(ValueReader& reader, std::string& text) const override {
    text = reader.TryNil() ? std::string_view() : reader.Text();
  }
};

class BinaryFormatter final : public FormatterOf<std::vector<uint8_t>> {
  void WriteValue(ValueWriter& writer, const std::vector<uint8_t>& data) const override {
    data.empty() ? writer.Nil() : writer.Binary(data);
  }
  void ReadValue(ValueReader& reader, std::vector<uint8_t>& data) const override {
    if (reader.TryNil()) return data.clear();
    const auto read = reader.Binary();
    data.assign(read.begin(), read.end());
  }
};

class StructFormatter final : public Formatter {
 public:
  StructFormatter(const ValueType& type, std::vector<const Formatter*> parts)
      : _type(type), _parts(std::move(parts)), _form(type.saved.form) {
    if (&type == &Engine::valueType<glm::vec2>() || &type == &Engine::valueType<glm::vec3>()) _form = SavedAs::Tuple;
    if (_form == SavedAs::ByCount) _form = _parts.size() > 1 ? SavedAs::Map : SavedAs::List;
    if (_parts.size() > MOST_PARTS) throw Engine::NotSupportedError(fmt::format("{} has too many fields", type.name));
  }

  void Write(ValueWriter& writer, const void* value) const override {
    if (_form == SavedAs::Map) writer.Map(_parts.size());
    if (_form == SavedAs::List || _form == SavedAs::Tuple) writer.List(_parts.size());
    for (size_t i = 0; i < _parts.size(); ++i) {
      if (_form == SavedAs::Map) writer.Text(_type.fields[i].name);
      _parts[i]->Write(writer, _type.fields[i].In(value));
    }
  }

  void Read(ValueReader& reader, void* value) const override {
    const PackReader::Level level(reader);
    if (_form == SavedAs::Alone || _form == SavedAs::Entry || _form == SavedAs::Tuple) {
      if (_form == SavedAs::Tuple) readLength(reader, _parts.size());
      for (size_t i = 0; i < _parts.size(); ++i) _parts[i]->Read(reader, _type.fields[i].In(value));
    } else {
      if (reader.TryNil()) failOnNil();
      if (_parts.empty()) return reader.Skip();
      std::array<ValuePart, MOST_PARTS> parts;
      for (size_t i = 0; i < _parts.size(); ++i) {
        parts[i] = {_type.fields[i].name, _parts[i], _type.fields[i].In(value)};
        if (!_type.saved.keepsDefaults) _parts[i]->Clear(parts[i].value);
      }
      readParts(reader, std::span(parts).first(_parts.size()), _form == SavedAs::Map);
    }
    if (_type.afterReading) _type.afterReading(value);
  }

  void Clear(void* value) const override {
    for (size_t i = 0; i < _parts.size(); ++i) _parts[i]->Clear(_type.fields[i].In(value));
  }

 private:
  static constexpr size_t MOST_PARTS = 32;

  const ValueType& _type;
  std::vector<const Formatter*> _parts;  // of the fields that are saved
  SavedAs::Form _form;
};

// A modifiable number of which only the current value is kept.
class CurrentValueFormatter final : public Formatter {
 public:
  CurrentValueFormatter(const ValueField& field, const Formatter& number) : _field(field), _number(number) {}

  void Write(ValueWriter& writer, const void* value) const override {
    _number.Write(writer, _field.type->at(_field.In(value), 0));
  }
  void Read(ValueReader& reader, void* value) const override {
    void* base = _field.In(value);  // it stands first
    void* current = const_cast<void*>(_field.type->at(base, 0));
    _number.Read(reader, current);
    std::memcpy(base, current, _field.type->element->size);
  }
  void Clear(void* value) const override { std::memset(_field.In(value), 0, _field.type->size); }

 private:
  const ValueField& _field;
  const Formatter& _number;
};

class ListFormatter final : public Formatter {
 public:
  ListFormatter(const ValueType& type, const Formatter& element)
      : _type(type), _element(element), _isMap(type.element->saved.form == SavedAs::Entry) {}

  void Write(ValueWriter& writer, const void* list) const override {
    if (_type.isNone && _type.isNone(list)) return writer.Nil();
    const size_t count = _type.count(list);
    _isMap ? writer.Map(count) : writer.List(count);
    for (size_t i = 0; i < count; ++i) _element.Write(writer, _type.at(list, i));
  }
  void Read(ValueReader& reader, void* list) const override {
    const PackReader::Level level(reader);
    if (reader.TryNil()) return Clear(list);
    const size_t count = _isMap ? reader.Map() : reader.List();
    char* element = static_cast<char*>(_type.resize(list, count));
    for (size_t i = 0; i < count; ++i) _element.Read(reader, element + i * _type.element->size);
    if (_type.afterReading) _type.afterReading(list);
  }
  void Clear(void* list) const override {
    if (_type.count(list) == 0) return;
    char* element = static_cast<char*>(_type.resize(list, _isFixedLength ? _type.count(list) : 0));
    for (size_t i = 0; i < _type.count(list); ++i) _element.Clear(element + i * _type.element->size);
  }

 private:
  const ValueType& _type;
  const Formatter& _element;
  const bool _isMap;
  const bool _isFixedLength = _type.name.starts_with("std::array<");
};

class Registry {
 public:
  Registry() {
    _formatters.emplace(&Engine::valueType<std::string>(), std::make_unique<TextFormatter>());
    _formatters.emplace(&Engine::valueType<std::vector<uint8_t>>(), std::make_unique<BinaryFormatter>());
    addNumberFormatters(_formatters);
    addContractFormatters(_formatters);
    addComponentFormatters(_formatters);
  }

  const Formatter* TryGet(const ValueType& type) {
    const std::scoped_lock guard(_lock);
    if (const auto known = _formatters.find(&type); known != _formatters.end()) return known->second.get();
    auto formatter = Make(type);
    return _formatters.emplace(&type, std::move(formatter)).first->second.get();
  }

 private:
  std::unique_ptr<Formatter> Make(const ValueType& type) {
    switch (type.kind) {
      case ValueKind::Bool:
      case ValueKind::Integer:
      case ValueKind::Float:
      case ValueKind::Enumeration:
        return std::make_unique<ScalarFormatter>(type);
      case ValueKind::List: {
        const Formatter* element = TryGet(*type.element);
        return element ? std::make_unique<ListFormatter>(type, *element) : nullptr;
      }
      case ValueKind::Struct: {
        if (type.saved.form == SavedAs::Never) return nullptr;
        if (type.saved.form == SavedAs::Number)
          return std::make_unique<CurrentValueFormatter>(type.fields[0], *TryGet(*type.fields[0].type->element));
        std::vector<const Formatter*> parts;
        for (const ValueField& field : type.fields.first(std::min<size_t>(type.saved.fields, type.fields.size()))) {
          parts.push_back(TryGet(*field.type));
          if (!parts.back()) return nullptr;
        }
        return std::make_unique<StructFormatter>(type, std::move(parts));
      }
      default:
        return nullptr;
    }
  }

  std::recursive_mutex _lock;
  FormatterTable _formatters;
};

}  // namespace

const Formatter* Formatter::TryGet(const ValueType& type) {
  static Registry registry;
  return registry.TryGet(type);
}

const Formatter& Formatter::Get(const ValueType& type) {
  if (const Formatter* formatter = TryGet(type)) return *formatter;
  throw Engine::InvalidOperationError(fmt::format("{} is not registered in resolver: Save::Formatter", type.name));
}

void readParts(ValueReader& reader, std::span<const ValuePart> parts, bool byName) {
  const size_t count = byName ? reader.Map() : reader.List();
  for (size_t i = 0; i < count; ++i) {
    auto part = parts.begin() + static_cast<ptrdiff_t>(std::min(i, parts.size()));
    if (byName) {
      // Saves keep the order of declaration, so the next part is the first guess.
      const std::string_view name = reader.Text();
      if (part == parts.end() || part->name != name)
        part = std::find_if(parts.begin(), parts.end(),
                            [&](const ValuePart& candidate) { return candidate.name == name; });
    }
    part == parts.end() ? reader.Skip() : part->formatter->Read(reader, part->value);
  }
}

void readLength(PackReader& reader, size_t length) {
  if (reader.List() != length) throw Engine::InvalidOperationError("Struct length mismatch.");
}

}  // namespace Save
