#include "plugin/projector/optics/spec_parameters.h"

#include "plugin/projector/parameters/values.h"

namespace kavel {

void WriteSpecSheetParameters(host::BaseContainer& data, const ProjectorDatabase* database) {
  const std::int32_t model = Get(data, PROJECTOR_MODEL);
  SpecSheetTexts texts;
  if (database != nullptr && !IsCustom(data) && model > 0) {
    texts = MakeSpecSheetTexts(BuildProjectorSpec(*database, model, Get(data, PROJECTOR_LENS),
                                                  Get(data, PROJECTOR_QUAD_PIXEL)));
  }
  for (const SpecParameter& row : kSpecParameters) Set(data, row.param, texts.*row.text);
}

}  // namespace kavel
