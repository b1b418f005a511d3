// A catalogue model's data sheets and the effect of picking it, as JSON. Main thread.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/json.h"
#include "engine/catalogue/projector_database.h"

namespace kavel {

// The projector object's own calculations on a catalogue. Most of them throw if `database` is null.
Json GeneratorHookL12(const std::string& name, const Json& input,
                      const ProjectorDatabase* database);

struct SheetSubject {
  std::int32_t projector = 0;
  std::int32_t lens = 0;
  bool quad_pixel = false;
  std::int32_t frame_ref = 0;  // an accessory id; 0 for no frame, -1 for the custom one
};
// The three sheets that show a model, and the main facts read back from the first.
Json SpecSheetRecord(const ProjectorDatabase& database, const SheetSubject& subject);

Json PickForProjector(const ProjectorDatabase& database, std::int32_t projector,
                      std::int32_t current_lens);

// All of the above for every model and lens of the installed catalogue. Throws if there is none.
Json ScanSharedCatalogue();

}  // namespace kavel
