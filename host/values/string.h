// The host's string: valid UTF-8, shared between copies so that copying is cheap. Any thread.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace host {

class String {
 public:
  // The null string. It converts to "" and counts as empty, but was never assigned.
  String() = default;
  // Bytes that are not UTF-8 become the replacement character.
  String(std::string_view utf8);
  String(const char* utf8) : String(utf8 == nullptr ? std::string_view() : utf8) {}
  String(const std::string& utf8) : String(std::string_view(utf8)) {}

  static String FromInt(std::int64_t value) { return String(std::to_string(value)); }
  static String FromUInt(std::uint64_t value) { return String(std::to_string(value)); }

  const std::string& Utf8() const;
  bool IsNull() const { return text_ == nullptr; }
  bool IsEmpty() const { return text_ == nullptr || text_->empty(); }
  // In characters, not bytes.
  std::size_t Length() const;
  bool Contains(const String& part) const;
  // Comparable only within one run.
  std::uint64_t Hash() const;

  friend String operator+(const String& a, const String& b);
  friend bool operator==(const String& a, const String& b) {
    return a.text_ == b.text_ || a.Utf8() == b.Utf8();
  }

 private:
  std::shared_ptr<const std::string> text_;
};

}  // namespace host
