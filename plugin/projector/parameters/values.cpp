/*
 * Turns the raw parameters in a projector's container, and its catalogue record where that counts,
 * into values that are floored, defaulted or chosen between the two sources. Nothing is cached
 * here, so a result holds only until the container changes. A record is used only once
 * LoadedRecord accepts it; one that is not from the database falls back to the container, just as
 * null does.
 */
#include "plugin/projector/parameters/values.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/catalogue/stack_frames.h"
#include "engine/optics/gauge.h"
#include "engine/optics/input_floors.h"
#include "plugin/base/frame_conversions.h"

namespace kavel {

bool IsProjector(const host::BaseList2D* node) {
  return node != nullptr && node->GetType() == kProjectorObject;
}

// The type is tested first, so the mark is looked up only in a camera's container.
bool IsMappingCamera(const host::BaseObject& object) {
  return object.GetType() == host::Ocamera && Get(object.Data(), MAPPING_CAMERA_MARK) == 1;
}

bool IsCustom(const host::BaseContainer& data) {
  return Get(data, PROJECTOR_KIND) != ProjectorKind::kDatabase;
}

CalcModeIndex CalcModeIndexOf(const host::BaseContainer& data) {
  return ModeIndex(Get(data, PROJECTOR_CALC_MODE));
}

const ProjectorSettings* LoadedRecord(const ProjectorSettings* record) {
  return record != nullptr && record->FromDatabase ? record : nullptr;
}

std::int32_t MountedLens(const host::BaseContainer& data, const ProjectorSettings* record) {
  return LoadedRecord(record) != nullptr ? record->IdLens : Get(data, PROJECTOR_LENS);
}

// fmax returns its other argument when one is NaN, so a NaN width becomes 0.001 instead of
// spreading through the optics.
double FlooredWidth(const host::BaseContainer& data) {
  return std::fmax(Get(data, PROJECTOR_WIDTH), kOpticsFloor);
}

double FlooredThrowRatio(const host::BaseContainer& data) {
  return std::fmax(Get(data, PROJECTOR_THROW_RATIO), kOpticsFloor);
}

double NominalDistance(const host::BaseContainer& data) {
  return NominalThrowDistance(FlooredWidth(data), FlooredThrowRatio(data), kHostUnitsPerMetre);
}

MatrixSize MatrixSizeOf(const host::BaseContainer& data, const ProjectorSettings* record) {
  if (IsCustom(data)) {
    return {std::max(Get(data, CUSTOM_MATRIX_WIDTH), 1),
            std::max(Get(data, CUSTOM_MATRIX_HEIGHT), 1)};
  }
  // A loaded record may still hold 0 for a side; raising it to 1 keeps Aspect from dividing by
  // zero.
  if (LoadedRecord(record) != nullptr) {
    return {std::max(record->MatrixH, 1), std::max(record->MatrixV, 1)};
  }
  // The last result counts only as a pair: a stored 1400 x 0 gives the full 1920 x 1080, not a mix
  // of both.
  const MatrixSize last = {Get(data, COMPUTED_MATRIX_WIDTH), Get(data, COMPUTED_MATRIX_HEIGHT)};
  return last.width > 0 && last.height > 0 ? last : MatrixSize();
}

Point2 StoredShift(const host::BaseContainer& data) {
  return {Get(data, PROJECTOR_SHIFT_H), Get(data, PROJECTOR_SHIFT_V)};
}

void StoreShift(host::BaseContainer& data, Point2 shift) {
  Set(data, PROJECTOR_SHIFT_H, shift.x);
  Set(data, PROJECTOR_SHIFT_V, shift.y);
}

Point2 ShiftWithLensCentre(const host::BaseContainer& data) {
  const Point2 shift = StoredShift(data);
  return {shift.x + Get(data, COMPUTED_CENTER_LENS_X), shift.y + Get(data, COMPUTED_CENTER_LENS_Y)};
}

// NaN fails the comparison as well and gives `usual`.
double PositiveOr(const host::BaseContainer& data, const Param<double>& param, double usual) {
  const double stored = Get(data, param);
  return stored > 0 ? stored : usual;
}

host::Vector CustomBodySize(const host::BaseContainer& data) {
  return {PositiveOr(data, CUSTOM_BODY_WIDTH, 80), PositiveOr(data, CUSTOM_BODY_HEIGHT, 40),
          PositiveOr(data, CUSTOM_BODY_DEPTH, 110)};
}

std::int32_t EffectiveFrameChoice(const host::BaseContainer& data) {
  return ResolveStackFrameChoice(Get(data, PROJECTOR_FRAME_CHOICE),
                                 Get(data, PROJECTOR_LEGACY_CUSTOM_FRAME));
}

// from_chars leaves the count at 0 when the text does not begin with a number or the number
// overflows. It stops at the first other character and skips no leading space, so "3 x" gives 3
// but " 3" gives 0.
std::int32_t ReadPreviousLensCount(const host::BaseContainer& data) {
  const host::String stored = Get(data, PROJECTOR_LENS_COUNT);
  if (stored.IsEmpty()) return -1;
  const std::string& text = stored.Utf8();
  std::int32_t count = 0;
  std::from_chars(text.data(), text.data() + text.size(), count);
  return count;
}

bool HasMountedLens(const host::BaseContainer& data) {
  return LensMounted(Get(data, PROJECTOR_LENS_LOCKED), ReadPreviousLensCount(data));
}

// With fmax, NaN becomes 0 too.
double SlideStrength(const host::BaseContainer& data) {
  return std::fmax(Get(data, PROJECTOR_SLIDE_STRENGTH), 0);
}

}  // namespace kavel
