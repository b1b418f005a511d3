// Encrypted files and the deployment file that holds their key, for tests.
#pragma once

#include <openssl/evp.h>

#include <cstdlib>
#include <string>
#include <string_view>

#include "engine/base/decipher.h"
#include "tests/support/scratch_folder.h"

namespace kavel {

// AES-256 in CBC mode reads 32 bytes of key and 16 of initial vector through bare pointers, so a
// replacement must keep these lengths.
inline const CipherKey kTestKey = {"0123456789abcdefghijklmnopqrstuv", "fedcba9876543210"};

inline std::string Enciphered(std::string_view plain, const CipherKey& key = kTestKey) {
  const auto bytes = [](const std::string& text) {
    return reinterpret_cast<const unsigned char*>(text.data());
  };
  // Padding adds 1 to 16 bytes: 16 plain bytes become 32, which fills the buffer, while 5 become
  // 16 and the resize below cuts the other 5 off.
  std::string cipher(plain.size() + 16, '\0');
  auto* out = reinterpret_cast<unsigned char*>(cipher.data());
  int written = 0;
  int rest = 0;
  EVP_CIPHER_CTX* context = EVP_CIPHER_CTX_new();
  EVP_EncryptInit_ex(context, EVP_aes_256_cbc(), nullptr, bytes(key.key), bytes(key.iv));
  EVP_EncryptUpdate(context, out, &written, reinterpret_cast<const unsigned char*>(plain.data()),
                    static_cast<int>(plain.size()));
  EVP_EncryptFinal_ex(context, out + written, &rest);
  EVP_CIPHER_CTX_free(context);
  cipher.resize(static_cast<std::size_t>(written + rest));
  return cipher;
}

// Substitutes a private deployment file, initially without a key, for its lifetime.
class TestDeployment {
 public:
  TestDeployment() {
    setenv("KAVEL_CONFIG", (folder_.Path() / "kavel.json").c_str(), 1);
    Write("{}");
  }
  // Runs before folder_ is destroyed, so the variable never names a deleted file. It is removed,
  // not set back to an earlier value.
  ~TestDeployment() { unsetenv("KAVEL_CONFIG"); }

  void Write(std::string_view json) const { folder_.Write("kavel.json", json); }
  void SetKey(const CipherKey& key = kTestKey) const {
    Write(R"({"catalogue_key": ")" + Hex(key.key) + R"(", "catalogue_iv": ")" + Hex(key.iv) +
          R"("})");
  }

 private:
  static std::string Hex(const std::string& bytes) {
    std::string text;
    for (const unsigned char byte : bytes) {
      // The first digit is upper case and the second lower case, so byte 0xAB becomes "Ab" and
      // whoever reads the key has to accept both.
      text += "0123456789ABCDEF"[byte >> 4];
      text += "0123456789abcdef"[byte & 15];
    }
    return text;
  }

  ScratchFolder folder_;
};

}  // namespace kavel
