// A projector described in JSON, as the parameters and the record that an object would hold.
// Readers throw the JSON library's errors for missing or wrongly typed members. Any thread.
#pragma once

#include <vector>

#include "engine/base/json.h"
#include "plugin/base/lens_loss_override.h"
#include "plugin/projector/optics/optics_readers.h"

namespace kavel {

struct OpticsCalcContext {
  host::BaseContainer parameters;
  ProjectorSettings settings;  // FromDatabase only if the JSON describes a loaded record
  std::vector<RelationRow> relations;
  double lumens = 0;
};

// What the projector is.
OpticsCalcContext ReadCalcContext(const Json& context);
// What the user typed.
void ReadCalcInputs(const Json& inputs, host::BaseContainer& parameters);
// Reads "context", then those of "inputs", "mode" and "l_m" that are present.
OpticsCalcContext ApplyCalcRequest(const Json& request);

// Makes the optics on this thread use the context's lenses and the given light-loss preference.
class CalcOverrides {
 public:
  CalcOverrides(const OpticsCalcContext& context, bool lens_loss)
      : relations_(context.relations), lens_loss_(lens_loss) {}

 private:
  CalcRelationsOverride relations_;
  ScopedLensLossPref lens_loss_;
};
// The preference that a request's context asks for.
bool LensLossOfRequest(const Json& request);

// The context of an unlocked catalogue projector with those lenses, of which there is at least one.
// The caller adds "matrix_h" and "matrix_v".
Json SampleContext(const std::vector<RelationRow>& relations, std::int32_t lens, double lumens);

// A loaded record of which only the quad-pixel drive is given.
ProjectorSettings ReadQuadPixelRecord(const Json& input);

// Never throws: whatever is missing or of the wrong type keeps its default.
RelationRow ReadLensRelation(const Json& value);
// Without the image circle and the lens centre.
Json LensRelationToJson(const RelationRow& relation);

}  // namespace kavel
