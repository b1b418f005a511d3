/*
 * Decrypts a file with OpenSSL's AES-256-CBC in chunks, so that the ciphertext is never held in
 * memory whole. DecryptFileToMemory checks the key and sets up the context; Decipher then feeds it
 * chunk by chunk and finishes with the padding check. Both kinds of step write through
 * AppendPlain, which grows the output first and trims it to what was produced.
 */
#include "engine/base/decipher.h"

#include <openssl/evp.h>

#include <fstream>
#include <memory>
#include <vector>

#include "engine/base/fail.h"

namespace kavel {
namespace {

constexpr std::size_t kKeySize = 32;
constexpr std::size_t kIvSize = 16;
constexpr std::size_t kBlockSize = 16;
constexpr std::size_t kChunkSize = 64 * 1024;

struct FreeContext {
  void operator()(EVP_CIPHER_CTX* context) const { EVP_CIPHER_CTX_free(context); }
};
using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, FreeContext>;

const unsigned char* Bytes(const std::string& text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}

// Appends the output of `step` for at most `input` bytes.
template <class Step>
bool AppendPlain(std::string& output, std::size_t input, Step step) {
  const std::size_t before = output.size();
  // OpenSSL holds bytes back between calls, so a step can yield up to a block more than its input:
  // a full chunk of 65536 bytes gets room for 65552.
  output.resize(before + input + kBlockSize);
  int produced = 0;
  const bool done = step(reinterpret_cast<unsigned char*>(&output[before]), &produced) == 1;
  output.resize(before + static_cast<std::size_t>(done ? produced : 0));
  return done;
}

bool Decipher(std::ifstream& file, EVP_CIPHER_CTX* context, std::string& output,
              const std::stop_token& stop) {
  std::vector<unsigned char> chunk(kChunkSize);
  do {
    if (stop.stop_requested()) return false;
    file.read(reinterpret_cast<char*>(chunk.data()), kChunkSize);
    // A short last read puts the stream into a failed state, but its bytes still count and are
    // decrypted before the loop ends.
    const int count = static_cast<int>(file.gcount());
    const auto update = [&](unsigned char* out, int* produced) {
      return EVP_DecryptUpdate(context, out, produced, chunk.data(), count);
    };
    if (!AppendPlain(output, static_cast<std::size_t>(count), update)) return false;
  } while (file);
  // The loop ends on a read error as well as at the end of the file; bad() tells them apart. The
  // final step releases the last block, and fails if the padding is wrong or the input was not
  // whole blocks.
  return !file.bad() && AppendPlain(output, 0, [&](unsigned char* out, int* produced) {
    return EVP_DecryptFinal_ex(context, out, produced);
  });
}

}  // namespace

bool DecryptFileToMemory(const std::filesystem::path& path, const CipherKey& key,
                         std::string* output, std::string* error, const std::stop_token& stop) {
  if (output == nullptr) return Fail(error, "output must not be null");
  output->clear();
  // OpenSSL gets bare pointers and reads 32 and 16 bytes from them, whatever the strings' lengths.
  if (key.key.size() != kKeySize || key.iv.size() != kIvSize) {
    return Fail(error, "invalid AES-256-CBC key or IV length");
  }
  std::ifstream file(path, std::ios::binary);
  if (!file) return Fail(error, "unable to open input file");
  const CipherContext context(EVP_CIPHER_CTX_new());
  if (!context || EVP_DecryptInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, Bytes(key.key),
                                     Bytes(key.iv)) != 1) {
    return Fail(error, "unable to create OpenSSL cipher context");
  }
  std::error_code unknown;
  const std::uintmax_t size = std::filesystem::file_size(path, unknown);
  // Only a hint, so an unknown size is no error. The extra chunk covers the spare block that
  // AppendPlain adds for a moment.
  if (!unknown) output->reserve(size + kChunkSize);
  if (Decipher(file, context.get(), *output, stop)) return true;
  // Drop the plaintext of the chunks before the failure. A requested stop also ends here, with the
  // same message.
  output->clear();
  output->shrink_to_fit();
  return Fail(error, "AES decryption failed");
}

}  // namespace kavel
