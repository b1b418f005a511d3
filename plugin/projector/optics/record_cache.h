// A projector's catalogue record. Any thread that may use the object.
#pragma once

#include <memory>

#include "host/values/container.h"
#include "plugin/projector/parameters/records.h"

namespace kavel {

// Returns the cached record, after reading it again if the projector's choices or the catalogue
// changed, and keeps the cache's shift region in step. Null for a custom projector and without a
// catalogue; a model that the catalogue lacks gives a record that is not FromDatabase. The pointer
// is valid until the next call with this cache.
const ProjectorSettings* ProjectorRecordForObject(RecordCache& cache,
                                                  const host::BaseContainer& data);
// The same with a catalogue at hand, for loops: asking for it looks at its file every time.
const ProjectorSettings* ProjectorRecordForObject(
    RecordCache& cache, const host::BaseContainer& data,
    const std::shared_ptr<const ProjectorDatabase>& database);

// Whether the projector's choices are still those for which the record was read last.
bool WasRecordReadFor(const RecordCache& cache, const host::BaseContainer& data);

// Reads the whole record, bypassing the cache. Null without a catalogue or when it lacks the model.
std::shared_ptr<const ProjectorSettings> ReadModelSettings(const host::BaseContainer& data);

// The loaded record that the optics work with: `given`, or for null the one that the catalogue has.
// Null for a custom projector and for an unknown model. The result does not keep `given` alive.
std::shared_ptr<const ProjectorSettings> RecordInUse(const host::BaseContainer& data,
                                                     const ProjectorSettings* given);

// Fills only the figures of model, lens and frame. Writes nothing for a custom projector or an
// unknown model.
void ReadDatabaseOptics(const host::BaseContainer& data, ProjectorSettings& settings);

}  // namespace kavel
