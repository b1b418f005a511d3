// The bits of SHOW_FIELDS_MASK: which of a projector's fields the attribute manager shows.
#pragma once

#include <cstdint>

#include "plugin/projector/parameters/description_ids.h"
#include "plugin/projector/parameters/parameters.h"

namespace kavel {

inline constexpr std::int32_t kShowAllFields = 0x7FFFFFFF;
// Always set, so that a mask that hides every field differs from 0, which shows everything.
inline constexpr std::int32_t kReservedFieldBits = 0x3;

struct MaskedEntry {
  std::int32_t id;
  std::int32_t bit;
  std::int32_t group;  // shown while one of its fields is; 0 for none
};

inline constexpr MaskedEntry kMaskedEntries[] = {
    {GROUP_DISPLAY, 0x4, 0},
    {CUSTOM_BODY_WIDTH.id, 0x10, GROUP_CUSTOM_BODY},
    {CUSTOM_BODY_HEIGHT.id, 0x20, GROUP_CUSTOM_BODY},
    {CUSTOM_BODY_DEPTH.id, 0x40, GROUP_CUSTOM_BODY},
    {CUSTOM_MATRIX_WIDTH.id, 0x80, GROUP_CUSTOM_IMAGE},
    {CUSTOM_MATRIX_HEIGHT.id, 0x100, GROUP_CUSTOM_IMAGE},
    {CUSTOM_LUMENS.id, 0x200, GROUP_CUSTOM_IMAGE},
    {CUSTOM_LENS_TYPE.id, 0x400, GROUP_CUSTOM_LENS},
    {CUSTOM_LENS_DIAMETER.id, 0x800, GROUP_CUSTOM_LENS},
    {CUSTOM_LENS_L1.id, 0x1000, GROUP_CUSTOM_LENS},
    {CUSTOM_LENS_OFFSET_X.id, 0x2000, GROUP_CUSTOM_LENS},
    {CUSTOM_LENS_OFFSET_Y.id, 0x4000, GROUP_CUSTOM_LENS},
    {CUSTOM_SHIFT_UP.id, 0x8000, GROUP_CUSTOM_LENS},
    {CUSTOM_SHIFT_DOWN.id, 0x10000, GROUP_CUSTOM_LENS},
    {CUSTOM_SHIFT_LEFT.id, 0x20000, GROUP_CUSTOM_LENS},
    {CUSTOM_SHIFT_RIGHT.id, 0x40000, GROUP_CUSTOM_LENS},
    {CUSTOM_THROW_RATIO_MIN.id, 0x80000, GROUP_CUSTOM_LENS},
    {CUSTOM_THROW_RATIO_MAX.id, 0x100000, GROUP_CUSTOM_LENS},
    // Stored, but these are shown whenever the custom frame is chosen.
    {PROJECTOR_FRAME_CHOICE.id, 0x200000, GROUP_CUSTOM_FRAME},
    {CUSTOM_FRAME_WIDTH.id, 0x400000, GROUP_CUSTOM_FRAME},
    {CUSTOM_FRAME_HEIGHT.id, 0x800000, GROUP_CUSTOM_FRAME},
    {CUSTOM_FRAME_DEPTH.id, 0x1000000, GROUP_CUSTOM_FRAME},
    {CUSTOM_FRAME_TUBE_DIAMETER.id, 0x2000000, GROUP_CUSTOM_FRAME},
};

// Returns 0 for an entry without a bit.
constexpr std::int32_t FieldBit(std::int32_t id) {
  for (const MaskedEntry& entry : kMaskedEntries) {
    if (entry.id == id) return entry.bit;
  }
  return 0;
}

// An absent or zero mask shows everything.
inline std::int32_t ShownFieldsMask(const host::BaseContainer& data) {
  const std::int32_t stored = Get(data, SHOW_FIELDS_MASK);
  return stored == 0 ? kShowAllFields : stored | kReservedFieldBits;
}

}  // namespace kavel
