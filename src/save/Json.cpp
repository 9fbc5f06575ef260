#include <charconv>

#include <nlohmann/json.hpp>

#include "engine/Errors.h"
#include "save/MessagePack.h"

namespace Save {
namespace {

using Json = nlohmann::ordered_json;

std::string inQuotes(std::string_view text) { return Json(text).dump(-1, ' ', false, Json::error_handler_t::replace); }

std::string base64(std::span<const uint8_t> data) {
  constexpr char digits[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
  std::string text;
  for (size_t i = 0; i < data.size(); i += 3) {
    const size_t count = std::min<size_t>(3, data.size() - i);
    uint32_t bits = 0;
    for (size_t k = 0; k < 3; ++k) bits = bits << 8 | (k < count ? data[i + k] : 0u);
    for (size_t k = 0; k < 4; ++k) text += k <= count ? digits[bits >> (18 - 6 * k) & 63] : '=';
  }
  return text;
}

// The shortest text that reads back as the same number.
template <class T>
std::string shortest(T number) {
  if (!std::isfinite(number)) return std::isnan(number) ? "\"NaN\"" : number > 0 ? "\"Infinity\"" : "\"-Infinity\"";
  char buffer[64];
  return {buffer, std::to_chars(buffer, buffer + sizeof buffer, number).ptr};
}

void print(PackReader& reader, std::string& json) {
  const PackReader::Level level(reader);
  switch (reader.Peek()) {
    case PackKind::Nil:
      reader.TryNil();
      json += "null";
      break;
    case PackKind::Bool:
      json += reader.Bool() ? "true" : "false";
      break;
    case PackKind::Integer:
      json += std::to_string(reader.Integer());
      break;
    case PackKind::Float: {
      const double number = reader.Number();
      const auto single = static_cast<float>(number);
      json += single == number ? shortest(single) : shortest(number);
      break;
    }
    case PackKind::Text:
      json += inQuotes(reader.Text());
      break;
    case PackKind::Binary:
      json += '"' + base64(reader.Binary()) + '"';
      break;
    case PackKind::List: {
      json += '[';
      for (size_t i = 0, count = reader.List(); i < count; ++i) {
        if (i > 0) json += ',';
        print(reader, json);
      }
      json += ']';
      break;
    }
    case PackKind::Map: {
      json += '{';
      for (size_t i = 0, count = reader.Map(); i < count; ++i) {
        if (i > 0) json += ',';
        std::string key;
        const bool isText = reader.Peek() == PackKind::Text;
        print(reader, key);
        json += (isText ? key : inQuotes(key)) + ':';
        print(reader, json);
      }
      json += '}';
      break;
    }
  }
}

void pack(const Json& json, PackWriter& writer, int depth) {
  if (depth > 100) throw Engine::InvalidOperationError("The JSON text is nested too deeply");
  switch (json.type()) {
    case Json::value_t::boolean:
      return writer.Bool(json.get<bool>());
    case Json::value_t::number_integer:
      return writer.Integer(json.get<int64_t>());
    case Json::value_t::number_unsigned:
      return writer.Unsigned(json.get<uint64_t>());
    case Json::value_t::number_float:
      return writer.Double(json.get<double>());
    case Json::value_t::string:
      return writer.Text(json.get_ref<const std::string&>());
    case Json::value_t::array:
      writer.List(json.size());
      for (const Json& element : json) pack(element, writer, depth + 1);
      return;
    case Json::value_t::object:
      writer.Map(json.size());
      for (const auto& [key, value] : json.items()) {
        writer.Text(key);
        pack(value, writer, depth + 1);
      }
      return;
    default:
      return writer.Nil();
  }
}

}  // namespace

std::string toJson(std::span<const uint8_t> packed) {
  PackReader reader(packed);
  std::string json;
  print(reader, json);
  return json;
}

std::vector<uint8_t> fromJson(std::string_view json) {
  constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
  if (json.starts_with(byteOrderMark)) json.remove_prefix(byteOrderMark.size());
  PackWriter writer;
  try {
    pack(Json::parse(json), writer, 0);
  } catch (const Json::exception& error) {
    throw Engine::InvalidOperationError(error.what());
  }
  return std::move(writer.bytes);
}

}  // namespace Save
