/*
 * Hashes a file as a stream: each chunk goes through Append, which cuts it into 64-byte blocks and
 * compresses each one as soon as it is full. Finish then pads the remainder and adds the message
 * length, and HexText prints the eight words. All steps share one Sha256State, and Finish must run
 * once, after the last Append, because it overwrites the block with padding.
 */
#include "engine/base/sha256.h"

#include <algorithm>
#include <bit>
#include <fstream>

#include "engine/base/hex.h"

namespace kavel {
namespace {

constexpr std::array<std::uint32_t, 64> kRoundConstants = {
    0x428a2f98, 0x71374491, 0xb5c0fbcf, 0xe9b5dba5, 0x3956c25b, 0x59f111f1, 0x923f82a4, 0xab1c5ed5,
    0xd807aa98, 0x12835b01, 0x243185be, 0x550c7dc3, 0x72be5d74, 0x80deb1fe, 0x9bdc06a7, 0xc19bf174,
    0xe49b69c1, 0xefbe4786, 0x0fc19dc6, 0x240ca1cc, 0x2de92c6f, 0x4a7484aa, 0x5cb0a9dc, 0x76f988da,
    0x983e5152, 0xa831c66d, 0xb00327c8, 0xbf597fc7, 0xc6e00bf3, 0xd5a79147, 0x06ca6351, 0x14292967,
    0x27b70a85, 0x2e1b2138, 0x4d2c6dfc, 0x53380d13, 0x650a7354, 0x766a0abb, 0x81c2c92e, 0x92722c85,
    0xa2bfe8a1, 0xa81a664b, 0xc24b8b70, 0xc76c51a3, 0xd192e819, 0xd6990624, 0xf40e3585, 0x106aa070,
    0x19a4c116, 0x1e376c08, 0x2748774c, 0x34b0bcb5, 0x391c0cb3, 0x4ed8aa4a, 0x5b9cca4f, 0x682e6ff3,
    0x748f82ee, 0x78a5636f, 0x84c87814, 0x8cc70208, 0x90befffa, 0xa4506ceb, 0xbef9a3f7, 0xc67178f2,
};

constexpr std::size_t kLengthAt = 56;  // offset of the message length in the last block

void PutBigEndian(std::uint64_t value, std::size_t size, std::uint8_t* out) {
  for (std::size_t i = size; i-- > 0; value >>= 8) out[i] = static_cast<std::uint8_t>(value);
}

void Append(Sha256State& state, const char* bytes, std::size_t count) {
  // Compressing as soon as the block is full keeps block_len below 64 between calls, so Finish has
  // room for its 0x80 byte. Adding 100 bytes to an empty state compresses one block and leaves 36
  // bytes.
  state.bit_len += count * 8;
  while (count > 0) {
    const std::size_t taken = std::min<std::size_t>(count, state.block.size() - state.block_len);
    std::copy_n(bytes, taken, state.block.begin() + state.block_len);
    state.block_len += taken;
    bytes += taken;
    count -= taken;
    if (state.block_len == state.block.size()) {
      Sha256Compress(state);
      state.block_len = 0;
    }
  }
}

void Finish(Sha256State& state) {
  state.block[state.block_len++] = 0x80;
  std::fill(state.block.begin() + state.block_len, state.block.end(), 0);
  // The length takes the last 8 bytes. A remainder of 55 bytes gives block_len 56 and still fits;
  // 56 bytes give 57, so the length goes into a further block of zeros.
  if (state.block_len > kLengthAt) {
    Sha256Compress(state);
    state.block.fill(0);
  }
  PutBigEndian(state.bit_len, 8, &state.block[kLengthAt]);
  Sha256Compress(state);
}

std::string HexText(const Sha256State& state) {
  std::array<std::uint8_t, 32> digest;
  for (std::size_t i = 0; i < state.h.size(); ++i) PutBigEndian(state.h[i], 4, &digest[4 * i]);
  return HexOfBytes({reinterpret_cast<const char*>(digest.data()), digest.size()});
}

}  // namespace

void Sha256Compress(Sha256State& state) {
  std::array<std::uint32_t, 64> w;
  for (std::size_t i = 0; i < 16; ++i) {
    const std::uint8_t* b = &state.block[i * 4];
    w[i] = std::uint32_t{b[0]} << 24 | std::uint32_t{b[1]} << 16 | std::uint32_t{b[2]} << 8 | b[3];
  }
  for (std::size_t i = 16; i < 64; ++i) {
    const std::uint32_t a = w[i - 15];
    const std::uint32_t b = w[i - 2];
    // The sums wrap modulo 2^32, as the algorithm requires. The last term in each bracket is a
    // shift, not a rotation, and >> binds tighter than ^.
    w[i] = w[i - 16] + w[i - 7] + (std::rotr(a, 7) ^ std::rotr(a, 18) ^ a >> 3) +
           (std::rotr(b, 17) ^ std::rotr(b, 19) ^ b >> 10);
  }
  auto [a, b, c, d, e, f, g, h] = state.h;
  for (std::size_t i = 0; i < 64; ++i) {
    const std::uint32_t t1 = h + (std::rotr(e, 6) ^ std::rotr(e, 11) ^ std::rotr(e, 25)) +
                             ((e & f) ^ (~e & g)) + kRoundConstants[i] + w[i];
    const std::uint32_t t2 =
        (std::rotr(a, 2) ^ std::rotr(a, 13) ^ std::rotr(a, 22)) + ((a & b) ^ (a & c) ^ (b & c));
    h = g;
    g = f;
    f = e;
    e = d + t1;
    d = c;
    c = b;
    b = a;
    a = t1 + t2;
  }
  const std::array<std::uint32_t, 8> added = {a, b, c, d, e, f, g, h};
  for (std::size_t i = 0; i < 8; ++i) state.h[i] += added[i];
}

std::string Sha256FileHex(const std::filesystem::path& path, const std::stop_token& stop) {
  std::ifstream file(path, std::ios::binary);
  if (!file) return {};
  Sha256State state;
  std::array<char, 4096> chunk;
  do {
    // Asked before each chunk, so a stop costs at most one more read.
    if (stop.stop_requested()) return {};
    file.read(chunk.data(), chunk.size());
    Append(state, chunk.data(), static_cast<std::size_t>(file.gcount()));
  } while (file);
  // Reaching the end sets eofbit and failbit but not badbit, so a complete file passes.
  if (file.bad()) return {};
  Finish(state);
  return HexText(state);
}

}  // namespace kavel
