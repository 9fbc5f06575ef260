#include "engine/scene/Content.h"

#include <fstream>
#include <iterator>

#include "engine/Errors.h"

namespace Engine {
namespace {

std::filesystem::path folder = "content";

}  // namespace

const std::filesystem::path& Content::root() { return folder; }
void Content::setRoot(std::filesystem::path other) { folder = std::move(other); }

std::string Content::readFile(std::string_view name) {
  std::ifstream file(folder / name, std::ios::binary);
  if (!file) throw FileNotFoundError(fmt::format("there is no file {}", (folder / name).string()));
  return {std::istreambuf_iterator<char>(file), {}};
}

}  // namespace Engine
