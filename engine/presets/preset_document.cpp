/*
 * Takes checked values out of a JSON preset and throws at the first error. A format's parser calls
 * ParsePresetObject, then CheckPresetHead, and then wraps members in PresetSection objects for the
 * readers. Lookups go through FindPresetValue, so null counts as absent and the target keeps its
 * default. Sections hold pointers into the document, which must outlive them.
 */
#include "engine/presets/preset_document.h"

#include <cmath>
#include <stdexcept>
#include <utility>

#include "engine/presets/procedural_preset.h"

namespace kavel {
namespace {

void CheckVersion(const Json& document) {
  const Json* version = FindPresetValue(document, "version");
  if (!version) return;
  if (!version->is_number_integer()) throw std::runtime_error("\"version\" must be an integer");
  // The JSON library stores all non-negative integers as unsigned.
  if (!version->is_number_unsigned() || version->get<std::uint64_t>() <= kPresetVersion) return;
  throw std::runtime_error("preset version " + version->dump() +
                           " is newer than this build understands (" +
                           std::to_string(kPresetVersion) + ")");
}

void ReadLensType(const PresetSection& section, LensShape& type) {
  const Json* value = section.Find("type");
  if (!value) return;
  for (const LensShape shape : {kLensStraight, kLensBent90, kLensBent180}) {
    // Comparing with LensTypeName keeps the spelling the same as in the writers. A value that is
    // not a string equals none of the names and is refused below.
    if (*value == LensTypeName(shape)) {
      type = shape;
      return;
    }
  }
  section.Refuse("type", "\"straight\", \"bent90\" or \"bent180\"");
}

}  // namespace

Json ParsePresetObject(std::string_view text) {
  // With exceptions turned off, malformed text gives a discarded value. That is not an object
  // either, so one check covers both syntax errors and documents such as an array.
  Json document = Json::parse(text, nullptr, false);
  if (!document.is_object()) throw std::runtime_error("not a JSON object");
  return document;
}

void CheckPresetHead(const Json& document, const std::string& format) {
  const Json* given = FindPresetValue(document, "format");
  // The format is required, while a missing version or unit is accepted.
  if (!given || *given != format) {
    throw std::runtime_error("\"format\" must be \"" + format + "\"");
  }
  CheckVersion(document);
  const Json* units = FindPresetValue(document, "units");
  if (units && *units != "m") {
    throw std::runtime_error("\"units\" must be \"m\" (lengths are metres)");
  }
}

const Json* PresetSection::Find(const char* key) const {
  return members_ ? FindPresetValue(*members_, key) : nullptr;
}

void PresetSection::Refuse(const char* key, const std::string& rule) const {
  throw std::runtime_error(name_ + "." + key + " must be " + rule);
}

const Json* FindPresetValue(const Json& object, const char* key) {
  const auto found = object.find(key);
  return found == object.end() || found->is_null() ? nullptr : &*found;
}

void ReadPresetNumber(const PresetSection& section, const char* key, double& value) {
  const Json* member = section.Find(key);
  if (!member) return;
  if (!member->is_number() || !std::isfinite(member->get<double>())) {
    section.Refuse(key, "a finite number");
  }
  value = member->get<double>();
}

void ReadPresetAmount(const PresetSection& section, const char* key, AmountBound bound,
                      const AmountWording& wording, double& value) {
  const Json* member = section.Find(key);
  if (!member) return;
  // Checked here first so that the message uses the format's own wording; ReadPresetNumber would
  // use its fixed one.
  if (!member->is_number()) section.Refuse(key, wording.number);
  // Read into a local, so `value` is untouched if the bound is broken.
  double amount = 0;
  ReadPresetNumber(section, key, amount);
  if (bound == AmountBound::kAboveZero && !(amount > 0)) {
    section.Refuse(key, std::string("> ") + wording.zero);
  }
  if (!(amount >= 0)) section.Refuse(key, std::string(">= ") + wording.zero);
  value = amount;
}

void ReadPresetLens(const PresetSection& section, const AmountWording& wording, PresetLens lens) {
  ReadLensType(section, lens.type);
  ReadPresetAmount(section, "diameter", AmountBound::kAboveZero, wording, lens.diameter);
  ReadPresetAmount(section, "l1", AmountBound::kZeroOrMore, wording, lens.l1);
  ReadPresetAmount(section, "l2", AmountBound::kZeroOrMore, wording, lens.l2);
  ReadPresetAmount(section, "l3", AmountBound::kZeroOrMore, wording, lens.l3);
  ReadPresetNumber(section, "rotationDeg", lens.rotation);
  // Runs even if the member is absent, so the value already in the target is normalised too. 450
  // becomes 90 and -90 becomes 270.
  lens.rotation = FullTurn(lens.rotation);
}

std::string PresetText(const OrderedJson& document) {
  // Indents by two spaces and leaves non-ASCII text unescaped. With the default error handler,
  // invalid UTF-8 in a name would throw instead.
  return document.dump(2, ' ', false, OrderedJson::error_handler_t::replace);
}

}  // namespace kavel
