// What the two preset formats share: the head of the document, its sections and their numbers.
// Readers throw std::runtime_error with the message for the user at the first fault they meet.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/json.h"

namespace kavel {

inline constexpr int kPresetVersion = 1;

// The JSON object that `text` holds.
Json ParsePresetObject(std::string_view text);

// Refuses documents that are not in `format`, newer than this build or not in metres.
void CheckPresetHead(const Json& document, const std::string& format);

// Members of the document that belong together, as "body".
class PresetSection {
 public:
  // `members` may be null: then every value keeps its default.
  PresetSection(std::string name, const Json* members)
      : name_(std::move(name)), members_(members) {}

  bool Exists() const { return members_ != nullptr; }
  // Null for a member that is absent or null.
  const Json* Find(const char* key) const;
  // Throws "NAME.KEY must be RULE".
  [[noreturn]] void Refuse(const char* key, const std::string& rule) const;

 private:
  std::string name_;
  const Json* members_;
};

// Null for a value that is absent or null.
const Json* FindPresetValue(const Json& object, const char* key);

// The readers below leave `value` as it is when the member is absent or null.

void ReadPresetNumber(const PresetSection& section, const char* key, double& value);

// The formats differ in how they word the messages for an amount.
struct AmountWording {
  const char* number;  // what a text in its place must be
  const char* zero;
};
enum class AmountBound { kAboveZero, kZeroOrMore };
void ReadPresetAmount(const PresetSection& section, const char* key, AmountBound bound,
                      const AmountWording& wording, double& value);

// "type", "diameter", "l1" to "l3" and "rotationDeg", which comes back in [0, 360).
struct PresetLens {
  std::int32_t& type;
  double& diameter;
  double& l1;
  double& l2;
  double& l3;
  double& rotation;
};
void ReadPresetLens(const PresetSection& section, const AmountWording& wording, PresetLens lens);

// The text of a preset file; what is not UTF-8 in its texts is replaced.
std::string PresetText(const OrderedJson& document);

}  // namespace kavel
