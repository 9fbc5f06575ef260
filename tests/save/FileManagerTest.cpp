/*
 * Holds the cipher to known results and the file manager to one promise: a write that fails or is
 * interrupted leaves either the old contents or the new ones, never a mixture. The cipher tests
 * compare fixed keys and blocks, then change and cut an encrypted value. The file manager tests
 * share a folder and two contents of different sizes, and cause the interruptions themselves by
 * tracing a child process and by limiting the size of files.
 */
#include "save/FileManager.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/ptrace.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "TestFolder.h"
#include "save/Cipher.h"

namespace Save {
namespace {

using Platforms::Files::FileForm;
using Platforms::Files::PCFileManager;

using Bytes = std::vector<uint8_t>;

Bytes counting(uint8_t from) {
  Bytes bytes(Cipher::BLOCK);
  for (uint8_t& byte : bytes) byte = from++;
  return bytes;
}

std::string hex(const Bytes& bytes) {
  std::string text;
  for (const uint8_t byte : bytes) text += fmt::format("{:02x}", byte);
  return text;
}

TEST(Cipher, GivesWhatOldFilesHold) {
  std::string passPhrase;
  for (int i = 0; i < 67; ++i) passPhrase += static_cast<char>('0' + i % 10);
  const Bytes key = Cipher::keyFor(passPhrase, counting(0)), vector = counting(0x20), value{0x91, 0x07};
  EXPECT_EQ(hex(key), "0cb6900b3f3cb35c72115aa2f6ac7750f89ecdccd90fb68de58663e233dc8313");
  EXPECT_EQ(hex(Cipher::encryptBlocks(value, key, vector)),
            "0a467d26c005535f06e038aa1ce791bc48b6c0bd45af5c95743ddb745d1cbc9d");
  // Decrypts to the same two bytes as above. Both directions are tested apart, so an error made
  // alike in encrypting and decrypting can't cancel itself out.
  const Bytes zipped{0xab, 0x45, 0xb7, 0xd7, 0x0d, 0xd2, 0xc8, 0x72, 0x0b, 0x5f, 0xe9, 0xd2, 0xe3, 0xa3, 0x45, 0x3c,
                     0x7d, 0x38, 0xaf, 0x21, 0x36, 0x75, 0xc1, 0x27, 0xec, 0x9a, 0x0b, 0xc6, 0xfc, 0xe3, 0x99, 0x67};
  EXPECT_EQ(Cipher::decompress(Cipher::decryptBlocks(zipped, key, vector)), value);
}

TEST(Cipher, RefusesWhatWasChangedOrCut) {
  const Bytes value(1000, 7);
  const Bytes whole = Cipher::encrypt(value);
  EXPECT_NE(whole, Cipher::encrypt(value));
  EXPECT_EQ(whole.size() % Cipher::BLOCK, 0u);
  EXPECT_EQ(Cipher::decrypt(whole), value);
  // One flipped bit is enough, whether at the start, further in or in the last byte.
  for (const size_t place : {size_t{0}, size_t{70}, whole.size() - 1}) {
    Bytes changed = whole;
    changed[place] ^= 1;
    EXPECT_THROW(Cipher::decrypt(changed), Engine::Error) << place;
  }
  for (const size_t length : {size_t{0}, size_t{63}, size_t{64}, whole.size() - 32, whole.size() - 1})
    EXPECT_THROW(Cipher::decrypt(std::span(whole).first(length)), Engine::Error) << length;
}

class FileManagerTest : public testing::Test {
 protected:
  TestFolder folder;
  PCFileManager files{folder.path};
  // Nothing here creates these nested folders, so the first write has to.
  const std::filesystem::path file = folder.path / "deep/down/file.bin";
  const Bytes before = Bytes(3000, 1), after = Bytes(9000, 2);
};

TEST_F(FileManagerTest, ReadsBackEveryForm) {
  const Bytes value{0x82, 0xa1, 'a', 0x93, 0x05, 0xe0, 0xc3, 0xa1, 'b', 0xa2, 'x', '"'};
  for (const auto form : {FileForm::Bytes, FileForm::Text, FileForm::Encrypted}) {
    files.Write(file, form, value);
    EXPECT_EQ(files.Read(file, form), value);
  }
  EXPECT_THROW(files.Read(folder.path / "none", FileForm::Text), Engine::FileNotFoundError);
}

// At every call that the program makes to the system while it writes.
TEST_F(FileManagerTest, LeavesTheOldOrTheNewFileWhenKilled) {
  int calls = 0;
  bool hasEnded = false;
  // Each round puts the old file back and lets the child get one stop further: with calls at 0 it
  // is resumed once, with calls at 1 twice. The loop ends when the child finishes before its stops
  // are used up; 500 is just a bound.
  for (; !hasEnded && calls < 500; ++calls) {
    files.Write(file, FileForm::Bytes, before);
    const pid_t child = fork();
    if (child == 0) {
      ptrace(PTRACE_TRACEME, 0, nullptr, nullptr);
      raise(SIGSTOP);
      files.Write(file, FileForm::Bytes, after);
      // Leaves at once, so the child runs neither the remaining tests nor the exit handlers it
      // shares with the parent.
      _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    if (WIFEXITED(status)) GTEST_SKIP() << "processes can't be traced here";
    for (int i = 0; i <= calls && !hasEnded; ++i) {
      ptrace(PTRACE_SYSCALL, child, nullptr, nullptr);
      waitpid(child, &status, 0);
      hasEnded = WIFEXITED(status);
    }
    if (!hasEnded) {
      // This signal can't be caught, so the child gets no chance to clean up. Waiting for its end
      // keeps it from touching the file while it is read.
      kill(child, SIGKILL);
      waitpid(child, &status, 0);
    }
    const Bytes left = files.Read(file, FileForm::Bytes);
    ASSERT_TRUE(left == before || left == after) << "killed at call " << calls;
  }
  EXPECT_TRUE(hasEnded);
  // The last round ran to the end, so the new contents must be there. A low count would mean that
  // the writing was hardly interrupted at all.
  EXPECT_GT(calls, 10);
  EXPECT_EQ(files.Read(file, FileForm::Bytes), after);
}

TEST_F(FileManagerTest, LosesNothingWhenTheDiskIsFull) {
  files.Write(file, FileForm::Bytes, before);
  rlimit limit{};
  getrlimit(RLIMIT_FSIZE, &limit);
  // The limit lies between the old 3000 bytes and the new 9000, so the second write breaks off
  // halfway.
  const rlimit full{4096, limit.rlim_max};
  // Going over the limit raises this signal, which would end the process. Ignored, it leaves the
  // write to fail with an error that can be thrown.
  const auto handler = signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &full);
  EXPECT_THROW(files.Write(file, FileForm::Bytes, after), Engine::Error);
  // Limit and signal handling belong to the whole process and must be restored before other tests
  // write. The check above is an EXPECT for that reason: an ASSERT would return before this line.
  setrlimit(RLIMIT_FSIZE, &limit);
  signal(SIGXFSZ, handler);
  EXPECT_EQ(files.Read(file, FileForm::Bytes), before);
  // The old file is alone in its folder, so the broken write has left no partial file behind.
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(file.parent_path()), {}), 1);
}

}  // namespace
}  // namespace Save
