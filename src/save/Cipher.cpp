#include "save/Cipher.h"

#include <mcrypt.h>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <zlib.h>

#include "BuildSettings.h"
#include "engine/Errors.h"

namespace Save::Cipher {
namespace {

constexpr std::string_view PASS_PHRASE = QUIB_PASS_PHRASE;
static_assert(PASS_PHRASE.size() == 67);

constexpr int GZIP = 15 + 16;                 // the largest window, with gzip's header
constexpr size_t LARGEST_VALUE = 256u << 20;  // bytes; more can only come from a damaged or hostile file

// OpenSSL keeps data for each thread that calls it, and is gone before the background threads end. So they let go of it
// after each use.
struct ThreadData {
  ~ThreadData() { OPENSSL_thread_stop(); }
};

[[noreturn]] void fail() { throw Engine::InvalidOperationError("The data can't be decrypted"); }

std::vector<uint8_t> randomBytes() {
  const ThreadData data;
  std::vector<uint8_t> bytes(BLOCK);
  if (RAND_bytes(bytes.data(), BLOCK) != 1) throw Engine::InvalidOperationError("There are no random numbers");
  return bytes;
}

// Whole blocks, in place.
void runBlocks(std::vector<uint8_t>& data, std::span<const uint8_t> key, std::span<const uint8_t> vector,
               int (*run)(MCRYPT, void*, int)) {
  char algorithm[] = "rijndael-256", mode[] = "cbc";
  const MCRYPT module = mcrypt_module_open(algorithm, nullptr, mode, nullptr);
  if (module == MCRYPT_FAILED) throw Engine::InvalidOperationError("The cipher is missing");
  std::vector<uint8_t> keyCopy(key.begin(), key.end()), vectorCopy(vector.begin(), vector.end());
  int error = mcrypt_generic_init(module, keyCopy.data(), static_cast<int>(keyCopy.size()), vectorCopy.data());
  if (error == 0) {
    error = run(module, data.data(), static_cast<int>(data.size()));
    mcrypt_generic_deinit(module);
  }
  mcrypt_module_close(module);
  if (error != 0) fail();
}

}  // namespace

std::vector<uint8_t> keyFor(std::string_view passPhrase, std::span<const uint8_t> salt) {
  const ThreadData data;
  std::vector<uint8_t> key(BLOCK);
  PKCS5_PBKDF2_HMAC_SHA1(passPhrase.data(), static_cast<int>(passPhrase.size()), salt.data(),
                         static_cast<int>(salt.size()), 1000, BLOCK, key.data());
  return key;
}

std::vector<uint8_t> encryptBlocks(std::span<const uint8_t> plain, std::span<const uint8_t> key,
                                   std::span<const uint8_t> vector) {
  std::vector<uint8_t> data(plain.begin(), plain.end());
  const size_t padding = BLOCK - plain.size() % BLOCK;
  data.insert(data.end(), padding, static_cast<uint8_t>(padding));
  runBlocks(data, key, vector, mcrypt_generic);
  return data;
}

std::vector<uint8_t> decryptBlocks(std::span<const uint8_t> data, std::span<const uint8_t> key,
                                   std::span<const uint8_t> vector) {
  if (data.empty() || data.size() % BLOCK != 0) fail();
  std::vector<uint8_t> plain(data.begin(), data.end());
  runBlocks(plain, key, vector, mdecrypt_generic);
  const size_t padding = plain.back();
  if (padding == 0 || padding > BLOCK) fail();
  if (std::any_of(plain.end() - static_cast<ptrdiff_t>(padding), plain.end(),
                  [&](uint8_t byte) { return byte != padding; }))
    fail();
  plain.erase(plain.end() - static_cast<ptrdiff_t>(padding), plain.end());
  return plain;
}

std::vector<uint8_t> compress(std::span<const uint8_t> plain) {
  z_stream stream{};
  if (deflateInit2(&stream, Z_BEST_SPEED, Z_DEFLATED, GZIP, 8, Z_DEFAULT_STRATEGY) != Z_OK) throw std::bad_alloc();
  std::vector<uint8_t> data(deflateBound(&stream, plain.size()));
  stream.next_in = const_cast<uint8_t*>(plain.data());
  stream.avail_in = static_cast<uInt>(plain.size());
  stream.next_out = data.data();
  stream.avail_out = static_cast<uInt>(data.size());
  deflate(&stream, Z_FINISH);
  data.resize(stream.total_out);
  deflateEnd(&stream);
  return data;
}

std::vector<uint8_t> decompress(std::span<const uint8_t> data) {
  z_stream stream{};
  if (inflateInit2(&stream, GZIP) != Z_OK) throw std::bad_alloc();
  stream.next_in = const_cast<uint8_t*>(data.data());
  stream.avail_in = static_cast<uInt>(data.size());
  std::vector<uint8_t> plain;
  int result = Z_OK;
  while (result == Z_OK && plain.size() < LARGEST_VALUE) {
    const size_t done = plain.size();
    plain.resize(std::max<size_t>(data.size() * 4, done * 2));
    stream.next_out = plain.data() + done;
    stream.avail_out = static_cast<uInt>(plain.size() - done);
    result = inflate(&stream, Z_NO_FLUSH);
    plain.erase(plain.end() - stream.avail_out, plain.end());
  }
  inflateEnd(&stream);
  if (result != Z_STREAM_END) fail();
  return plain;
}

std::vector<uint8_t> encrypt(std::span<const uint8_t> plain) {
  std::vector<uint8_t> stream = randomBytes();
  const std::vector<uint8_t> vector = randomBytes();
  const std::vector<uint8_t> data = encryptBlocks(compress(plain), keyFor(PASS_PHRASE, stream), vector);
  stream.insert(stream.end(), vector.begin(), vector.end());
  stream.insert(stream.end(), data.begin(), data.end());
  return stream;
}

std::vector<uint8_t> decrypt(std::span<const uint8_t> stream) {
  if (stream.size() <= 2 * BLOCK) fail();
  return decompress(
      decryptBlocks(stream.subspan(2 * BLOCK), keyFor(PASS_PHRASE, stream.first(BLOCK)), stream.subspan(BLOCK, BLOCK)));
}

}  // namespace Save::Cipher
