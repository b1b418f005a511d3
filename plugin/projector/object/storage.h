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

// The copy stands where it is put: it does not take the way there for a move of the user's.
void CopyProjectorRecords(const ProjectorRecords& source, ProjectorRecords& copy);

}  // namespace kavel
