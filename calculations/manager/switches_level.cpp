// Level L16: whether a projector shines, in which colours it is drawn, and the manager's rules.
#include <stdexcept>

#include "calculations/calculation.h"
#include "calculations/levels.h"
#include "calculations/manager/manager_level.h"
#include "calculations/pictures/bitmap_json.h"
#include "calculations/scratch/objects.h"
#include "calculations/vector_json.h"
#include "plugin/projector/parameters/colours.h"
#include "plugin/projector/parameters/manager_state.h"
#include "plugin/projector/parameters/parameters.h"
#include "plugin/projector/placement/cone_reader.h"

namespace kavel {
namespace {

// Only the three switches of the manager are set, on a plain null that stands in for a projector.
Json ProjectorEmits(const Json& input) {
  const auto object = AllocScratchNull();
  Set(*object, MANAGER_ACTIVE, JsonFlagAt(input, "active"));
  Set(*object, MANAGER_LAMP, JsonFlagAt(input, "lamp"));
  Set(*object, MANAGER_MUTED, JsonFlagAt(input, "muted"));
  return {{"value", IsProjectorLit(object.get())}};
}

// Builds a real projector object with or without a cone, as "cone_evaluated" asks, and reports
// whether a source could be gathered from it, not the source itself.
Json SourceLights(const Json& input) {
  const auto projector = AllocScratchObject(kProjectorObject, "no projector generator");
  host::BaseContainer& data = *projector->GetDataInstance();
  if (JsonFlagAt(input, "cone_evaluated")) {
    Set(data, PROJECTOR_KIND, ProjectorKind::kCustom);
  } else {
    // A catalogue projector without a lens has no cone.
    Set(data, PROJECTOR_KIND, ProjectorKind::kDatabase);
    Set(data, PROJECTOR_LENS_LOCKED, false);
    Set(data, PROJECTOR_LENS_COUNT, "0");
  }
  // "emits" turns the active switch alone; lamp and muted stay as the new object has them.
  Set(data, MANAGER_ACTIVE, JsonFlagAt(input, "emits"));
  projector->SetDeformMode(JsonFlagAt(input, "deform_mode"));
  return {{"value", GatherActiveProjectorSource(projector.get()).has_value()}};
}

host::Owned<host::BaseObject> ObjectWithColours(const Json& input) {
  host::Owned<host::BaseObject> object = AllocScratchNull();
  const std::string source = JsonTextAt(input, "source");
  // Checked up front because the slide flag below only asks whether the source is "Color": a
  // misspelt name would otherwise pass as a slide.
  if (source != "Pattern" && source != "Image" && source != "Color") {
    throw std::runtime_error("unknown slide source " + source);
  }
  Set(*object, MANAGER_SLIDE, source != "Color");
  Set(*object, MANAGER_COLOUR, ParseVectorJson(input.at("flat")));
  Set(*object, PROJECTOR_BODY_COLOUR, ParseVectorJson(input.at("body")));
  return object;
}

Json ColourOfBeam(const Json& input) {
  const auto object = ObjectWithColours(input);
  Set(*object, DISPLAY_SLIDE, JsonFlagAt(input, "show_slide"));
  // Without an image the parameter is left as the new null has it.
  if (JsonFlagAt(input, "has_image")) Set(*object, PROJECTOR_SLIDE_IMAGE, "slide.png");
  return {{"rgb", ColourToJson(BeamColour(*object))}};
}

Json ColourOfScreen(const Json& input) {
  // The temporary owner lives until the end of this full expression, so the object is still there
  // while its colour is worked out.
  return {{"rgb", ColourToJson(ScreenColour(*ObjectWithColours(input)))}};
}

}  // namespace

Json ParityLevelL16(const std::string& name, const Json& input) {
  static constexpr Calculation kCalculations[] = {
      {"ProjectorEmits", ProjectorEmits},
      {"SourceLights", SourceLights},
      {"BeamColour", ColourOfBeam},
      {"ScreenColour", ColourOfScreen},
  };
  // Names that are not in this table go on to the manager's hook, which throws for those it does
  // not know either.
  const Calculation* own = FindByName(kCalculations, name);
  return own != nullptr ? own->answer(input) : ManagerHookL16(name, input);
}

}  // namespace kavel
