#pragma once
// Guards files against casual edits. An encrypted stream is 32 random bytes of salt, 32 of initialisation vector, and
// the compressed value under Rijndael with blocks and keys of 256 bits (CBC, PKCS7 padding). The key follows from the
// build's pass phrase and the salt. Nothing tells an encrypted stream but that it can be decrypted.

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace Save::Cipher {

std::vector<uint8_t> encrypt(std::span<const uint8_t> plain);
// Raises an error for anything that wasn't encrypted with the same pass phrase, or was changed since.
std::vector<uint8_t> decrypt(std::span<const uint8_t> stream);

inline constexpr size_t BLOCK = 32;  // bytes of a block, a key, the salt

// The parts of it, without chance.
std::vector<uint8_t> keyFor(std::string_view passPhrase, std::span<const uint8_t> salt);
std::vector<uint8_t> encryptBlocks(std::span<const uint8_t> plain, std::span<const uint8_t> key,
                                   std::span<const uint8_t> vector);
std::vector<uint8_t> decryptBlocks(std::span<const uint8_t> data, std::span<const uint8_t> key,
                                   std::span<const uint8_t> vector);
std::vector<uint8_t> compress(std::span<const uint8_t> plain);  // gzip
std::vector<uint8_t> decompress(std::span<const uint8_t> data);

}  // namespace Save::Cipher
