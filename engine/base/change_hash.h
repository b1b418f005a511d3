// Folds the values that some work depends on into one number, so that the work can be skipped while
// the number stays the same. Based on FNV-1a over whole 64-bit words. Plain values; thread-safe.
#pragma once

#include <bit>
#include <concepts>
#include <cstdint>

namespace kavel {

class ChangeHash {
 public:
  template <std::integral T>
  constexpr ChangeHash& Mix(T value) {
    hash_ = (hash_ ^ static_cast<std::uint64_t>(value)) * 0x100000001b3;
    // A product never carries its top bit down, so without this two changes of sign would cancel.
    hash_ ^= hash_ >> 32;
    return *this;
  }
  // By its bits: 0.0 and -0.0 differ, and NaN equals itself.
  constexpr ChangeHash& Mix(double value) { return Mix(std::bit_cast<std::uint64_t>(value)); }
  // The hash is then comparable only within one run.
  ChangeHash& MixAddress(const void* address) {
    return Mix(reinterpret_cast<std::uintptr_t>(address));
  }

  constexpr std::uint64_t Value() const { return hash_; }

 private:
  std::uint64_t hash_ = 0x14650fb0739d0383;
};

}  // namespace kavel
