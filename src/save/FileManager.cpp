#include "save/FileManager.h"

#include <fcntl.h>
#include <unistd.h>

#include <cstring>
#include <fstream>

#include "save/Cipher.h"

namespace Platforms::Files {
namespace {

constexpr std::string_view BYTE_ORDER_MARK = "\xEF\xBB\xBF";
constexpr uintmax_t LARGEST_FILE = 256u << 20;  // bytes; more can only come from a damaged disk

[[noreturn]] void failReading(const path& file, const std::string& reason) {
  throw FileAccessError(fmt::format("{} can't be read: {}", file.string(), reason));
}

std::vector<uint8_t> readAll(const path& file) {
  std::error_code error;
  const auto type = status(file, error).type();
  if (type == std::filesystem::file_type::none) failReading(file, error.message());
  if (type != std::filesystem::file_type::regular)
    throw Engine::FileNotFoundError(fmt::format("There is no file {}", file.string()));
  if (file_size(file) > LARGEST_FILE)
    throw Engine::InvalidOperationError(fmt::format("{} is too large", file.string()));
  std::ifstream stream(file, std::ios::binary);
  if (!stream) failReading(file, std::strerror(errno));
  std::vector<uint8_t> bytes(file_size(file));
  stream.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  if (!stream) throw Engine::InvalidOperationError(fmt::format("{} can't be read", file.string()));
  return bytes;
}

[[noreturn]] void failWriting(const path& file) {
  throw Engine::InvalidOperationError(fmt::format("{} can't be written: {}", file.string(), std::strerror(errno)));
}

class Descriptor {
 public:
  Descriptor(const path& file, int flags) : _number(open(file.c_str(), flags | O_CLOEXEC, 0644)) {}
  ~Descriptor() { Close(); }
  Descriptor(const Descriptor&) = delete;
  Descriptor& operator=(const Descriptor&) = delete;

  bool Write(std::span<const uint8_t> bytes) const {
    while (!bytes.empty()) {
      const ssize_t written = write(_number, bytes.data(), bytes.size());
      if (written < 0 && errno == EINTR) continue;
      if (written <= 0) return false;
      bytes = bytes.subspan(static_cast<size_t>(written));
    }
    return true;
  }
  bool Flush() const { return fsync(_number) == 0; }
  bool Close() { return _number < 0 || close(std::exchange(_number, -1)) == 0; }
  explicit operator bool() const { return _number >= 0; }

 private:
  int _number;
};

// Through a new file beside the old one, which takes its place once it is safe on the disk.
void replaceFile(const path& file, std::span<const uint8_t> bytes) {
  create_directories(file.parent_path());
  const path fresh = file.string() + ".new";
  Descriptor descriptor(fresh, O_WRONLY | O_CREAT | O_TRUNC);
  if (!descriptor) failWriting(fresh);
  if (!descriptor.Write(bytes) || !descriptor.Flush() || !descriptor.Close() ||
      std::rename(fresh.c_str(), file.c_str()) != 0) {
    const int error = errno;
    unlink(fresh.c_str());
    errno = error;
    failWriting(file);
  }
  if (const Descriptor folder(file.parent_path(), O_RDONLY | O_DIRECTORY); folder) folder.Flush();
}

}  // namespace

bool PCFileManager::FileExists(const path& file) const {
  std::error_code ignored;
  return is_regular_file(file, ignored);
}

std::vector<uint8_t> PCFileManager::Read(const path& file, FileForm form) const {
  std::vector<uint8_t> bytes = readAll(file);
  if (form == FileForm::Encrypted) return Save::Cipher::decrypt(bytes);
  if (form == FileForm::Text) return Save::fromJson({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  return bytes;
}

void PCFileManager::Write(const path& file, FileForm form, std::span<const uint8_t> packed) {
  if (form == FileForm::Bytes) return replaceFile(file, packed);
  if (form == FileForm::Encrypted) return replaceFile(file, Save::Cipher::encrypt(packed));
  const std::string text = std::string(BYTE_ORDER_MARK) + Save::toJson(packed);
  replaceFile(file, {reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

void PCFileManager::Copy(const path& source, const path& destination) { replaceFile(destination, readAll(source)); }

void PCFileManager::SetAside(const path& file) {
  path aside = file.string() + ".unreadable";
  for (int i = 2; exists(aside); ++i) aside = fmt::format("{}.unreadable{}", file.string(), i);
  rename(file, aside);
}

}  // namespace Platforms::Files
