// Reads a projector's parameters as the inputs of the engine's optics. Any thread. A `record` is
// the projector's catalogue record; null makes the function read the catalogue itself. Centimetres.
#pragma once

#include <optional>
#include <vector>

#include "engine/optics/lens_choice.h"
#include "engine/optics/optics_state.h"
#include "plugin/projector/parameters/values.h"

namespace kavel {

// While one exists, the calling thread takes the lenses of every model from `relations`, which must
// outlive it, instead of from the catalogue.
class CalcRelationsOverride {
 public:
  explicit CalcRelationsOverride(const std::vector<RelationRow>& relations);
  ~CalcRelationsOverride();
  CalcRelationsOverride(const CalcRelationsOverride&) = delete;
  CalcRelationsOverride& operator=(const CalcRelationsOverride&) = delete;

 private:
  const std::vector<RelationRow>* before_;
};

// Empty without a catalogue.
std::vector<RelationRow> RelationsForModel(std::int32_t model);

// The state of `unit_count` machines. Here a null `record` means that there is none. Without lenses
// while the catalogue lacks the model, or does not list the chosen lens for it: the others say
// nothing about that plan.
OpticsState ReadOpticsState(const host::BaseContainer& data, const ProjectorSettings* record,
                            double unit_count);
// The state of one machine.
OpticsState SnapshotOpticsState(const host::BaseContainer& data, const ProjectorSettings* record);
OpticsInputs ReadOpticsInputs(const host::BaseContainer& data, bool dragging);

// The stored mode and distance at a picture width.
OpticsPoint OpticsPointAt(const host::BaseContainer& data, double width);

// The throw windows of the model's lenses at a picture width. Nullopt without a model, and while
// the catalogue lacks it or does not list the chosen lens for it.
std::optional<std::vector<LensThrowWindow>> SelectLensCandidates(const host::BaseContainer& data,
                                                                 MatrixSize matrix, double width);
ThrowRatioRange ResolveOpticsRange(const host::BaseContainer& data, const ProjectorSettings* record,
                                   double width);

// The end of a lens's range may depend on the width, so the solver stops only close to it: within
// this fraction of the throw ratio.
inline constexpr double kSolvedRatioSlack = 1e-3;
// Whether one of the lenses gives a solved throw ratio. True without lenses.
bool LensesGiveRatio(const std::vector<LensThrowWindow>& windows, double throw_ratio);
// Whether `lens` may stay mounted: it gives the ratio. A new projector stands exactly at the end of
// its lens's range.
bool LensStillCovers(const std::vector<LensThrowWindow>& windows, std::int32_t lens,
                     double throw_ratio);

// 2 while the quad-pixel drive of a loaded record is on, else 1.
std::int32_t ProjectorPixelScale(const host::BaseContainer& data, const ProjectorSettings* record);

// The percentage of light that the record's lens loses at a throw ratio; 0 without a loaded record
// and while the preference is off.
double RecordLensLoss(const ProjectorSettings* record, double throw_ratio);

}  // namespace kavel
