// Parsing shared by the two preset formats: the document header, sections and numeric values.
// Readers throw std::runtime_error with a user-facing message at the first error.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "engine/presets/procedural_preset.h"

namespace kavel {

inline constexpr int kPresetVersion = 1;

// Parses `text`, which must be a JSON object.
Json ParsePresetObject(std::string_view text);

// Throws if the document is not in `format`, is newer than this build, or is not in metres.
void CheckPresetHead(const Json& document, const std::string& format);

// A named section of the document, such as "body".
class PresetSection {
 public:
  // If `members` is null, every value keeps its default.
  PresetSection(std::string name, const Json* members)
      : name_(std::move(name)), members_(members) {}

  bool Exists() const { return members_ != nullptr; }
  // Returns null if the member is absent or JSON null.
  const Json* Find(const char* key) const;
  // Throws "NAME.KEY must be RULE".
  [[noreturn]] void Refuse(const char* key, const std::string& rule) const;

 private:
  std::string name_;
  const Json* members_;
};

// Returns null if the member is absent or JSON null.
const Json* FindPresetValue(const Json& object, const char* key);

// The readers below leave `value` unchanged if the member is absent or null.

void ReadPresetNumber(const PresetSection& section, const char* key, double& value);

// The wording of error messages for an amount, which differs between the formats.
struct AmountWording {
  const char* number;  // used when the value is not a number
  const char* zero;
};
enum class AmountBound { kAboveZero, kZeroOrMore };
void ReadPresetAmount(const PresetSection& section, const char* key, AmountBound bound,
                      const AmountWording& wording, double& value);

// Targets for "type", "diameter", "l1" to "l3" and "rotationDeg", which is normalised to [0, 360).
struct PresetLens {
  LensShape& type;
  double& diameter;
  double& l1;
  double& l2;
  double& l3;
  double& rotation;
};
void ReadPresetLens(const PresetSection& section, const AmountWording& wording, PresetLens lens);

// Serialises a preset document, replacing invalid UTF-8 in its strings.
std::string PresetText(const OrderedJson& document);

}  // namespace kavel
