/*
 * Wraps two services of OpenSSL: a one-shot Ed25519 check, and a SHA-256 that is fed in pieces by
 * Add and closed by Finish. Failures inside OpenSSL become a plain false or an empty result, not
 * an exception.
 */
#include "engine/update/crypto.h"

#include <openssl/err.h>
#include <openssl/evp.h>

#include <array>

#include "engine/base/hex.h"

namespace kavel {
namespace {

const unsigned char* Raw(std::string_view bytes) {
  return reinterpret_cast<const unsigned char*>(bytes.data());
}

}  // namespace

bool IsSignedBy(std::string_view public_key, std::string_view message, std::string_view signature) {
  // A key of the wrong length gives a null pointer here, which makes the result false.
  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(
      EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, Raw(public_key), public_key.size()),
      EVP_PKEY_free);
  const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(),
                                                                        EVP_MD_CTX_free);
  // No digest is named because Ed25519 does its own hashing, which is also why the message must be
  // passed whole.
  const bool valid =
      key && context &&
      EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
      EVP_DigestVerify(context.get(), Raw(signature), signature.size(), Raw(message),
                       message.size()) == 1;
  ERR_clear_error();  // the thread's error queue is shared with the TLS connection
  return valid;
}

RunningDigest::RunningDigest()
    : context_(EVP_MD_CTX_new(), EVP_MD_CTX_free),
      good_(context_ && EVP_DigestInit_ex(context_.get(), EVP_sha256(), nullptr) == 1) {}

void RunningDigest::Add(std::string_view bytes) {
  // One failure sticks: later pieces are skipped and Finish reports it.
  good_ = good_ && EVP_DigestUpdate(context_.get(), bytes.data(), bytes.size()) == 1;
}

std::string RunningDigest::Finish() {
  std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
  unsigned size = 0;
  if (!good_ || EVP_DigestFinal_ex(context_.get(), digest.data(), &size) != 1) return {};
  // The buffer fits OpenSSL's largest digest; size is 32 for SHA-256.
  return HexOfBytes({reinterpret_cast<const char*>(digest.data()), size});
}

}  // namespace kavel
