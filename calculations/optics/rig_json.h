// The JSON forms of stacked rigs and of the regions that a lens shift reaches. JSON lengths are
// metres. Readers throw the JSON library's errors. Any thread.
#pragma once

#include <cstdint>

#include "engine/base/json.h"
#include "plugin/projector/parameters/rig_settings.h"

namespace kavel {

// A projector's parameters with its catalogue record.
struct ScratchRig {
  host::BaseContainer data;
  ProjectorSettings record;

  RigSettings Settings() const { return ReadRigSettings(data, &record); }
};

// Makes the record a loaded one with that "polygon" and "aspect".
void ReadImageCircle(const Json& image_circle, ProjectorSettings& record);

// Each of these reads "enabled", "units" and "units_cross". The last two also read "pitch" and
// "cross_pitch", which ReadRigOfGrid makes the stacking height and the body width of a model.
void ReadStackCounts(const Json& grid, host::BaseContainer& data);
RigSettings ReadRigSettingsJson(const Json& grid);
ScratchRig ReadRigOfGrid(const Json& grid);

// Reads the typed pitch and gap, and the catalogue's figures, all optional. The record's frame has
// the accessory id `frame_id`; there is none unless that is positive.
void ReadStackFigures(const Json& input, std::int32_t frame_id, ScratchRig& rig);
Json RigSettingsToJson(const RigSettings& rig);

}  // namespace kavel
