// Signatures and running digests, by OpenSSL. Thread-safe; a digest belongs to one thread.
#pragma once

#include <openssl/types.h>

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>

namespace kavel {

inline constexpr std::size_t kPublicKeyBytes = 32;
inline constexpr std::size_t kSignatureBytes = 64;

// Ed25519. The key and the signature are raw bytes.
[[nodiscard]] bool IsSignedBy(std::string_view public_key, std::string_view message,
                              std::string_view signature);

// SHA-256 of bytes that arrive piece by piece, so that a download need not be read again.
class RunningDigest {
 public:
  RunningDigest();

  void Add(std::string_view bytes);
  // Returns 64 lower-case hexadecimal digits, or an empty string if OpenSSL failed. Call it once.
  std::string Finish();

 private:
  std::unique_ptr<EVP_MD_CTX, void (*)(EVP_MD_CTX*)> context_;
  bool good_;
};

}  // namespace kavel
