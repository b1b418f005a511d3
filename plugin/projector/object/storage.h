// What of a projector's records goes into documents, copies and undo. Any thread.
#pragma once

#include <cstdint>

#include "host/values/hyper_file.h"
#include "plugin/projector/parameters/records.h"

namespace kavel {

// Level 0 stored no aim.
inline constexpr std::int32_t kProjectorDiskLevel = 1;

[[nodiscard]] bool WriteAimHold(const AimHold& hold, host::HyperFile& file);
// A file that is too old or cut short changes nothing; the first build then takes the aim from the
// container.
void ReadAimHold(AimHold& hold, MoveTracker& moves, host::HyperFile& file, std::int32_t level);

// The last position and rotation are not copied, so placing the copy does not count as a move.
void CopyProjectorRecords(const host::BaseObject& original, const ProjectorRecords& source,
                          ProjectorRecords& copy);

}  // namespace kavel
