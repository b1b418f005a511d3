/*
 * Runs one projector calculation, chosen by name, on a JSON input and returns its result as JSON.
 * The hook passes its table, the name and the input to Calculate; an entry unpacks the input,
 * calls an engine or drawing function and packs what comes back. Bitmaps leave through
 * BitmapToJson, and the fade ramp also depends on the document that is active in the host.
 */
#include "calculations/pictures/projector_pictures.h"

#include "calculations/calculation.h"
#include "calculations/pictures/bitmap_json.h"
#include "calculations/pictures/card_json.h"
#include "engine/card/card_texts.h"
#include "engine/card/gobo.h"
#include "host/scene/document.h"
#include "plugin/projector/view/bitmaps.h"

namespace kavel {
namespace {

Json ModelCaption(const Json& input) {
  const std::string name = JsonTextAt(input, "name");
  return {{"value", SuffixUnlessPresent(name, JsonTextAt(input, "model"))}};
}

Json EdgeOfGobo(const Json& input) {
  const double side = JsonNumberAt(input, "side");
  const std::int32_t card_width = JsonIntegerOrFlag(input.at("card_w"));
  return {{"value", GoboEdge(card_width, JsonFlagAt(input, "for_render"), side)}};
}

Json WindowOfGobo(const Json& input) {
  const double aspect = JsonNumberAt(input, "aspect");
  const Json& gobo = input.at("gobo");
  const CardWindow window = GoboWindow(
      {JsonNumberAt(gobo, "u0"), JsonNumberAt(gobo, "v0"), JsonNumberAt(gobo, "side")}, aspect);
  // The inner braces hold four numbers and become an array; the outer pair starts with a string
  // and becomes an object.
  return {{"window", {window.uMin, window.vMin, window.uMax, window.vMax}}};
}

Json FadeRamp(const Json& input) {
  return BitmapToJson(BeamFadeRamp(host::GetActiveDocument(), JsonNumberAt(input, "intensity")));
}

Json NameBand(const Json& input) {
  TextBand::Content content;
  content.width = JsonIntegerOrFlag(input.at("width"));
  content.height = JsonIntegerOrFlag(input.at("height"));
  content.text = JsonTextAt(input, "name");
  content.pad = JsonIntegerOrFlag(input.at("pad"));
  TextBand band;
  // The pointer comes from `band`, so `band` stays in scope until the pixels have been read.
  const host::BaseBitmap* texture = band.RenderTextBand(content);
  if (texture == nullptr) return nullptr;
  Json result = BitmapToJson(texture);
  // `result` already holds the whole texture; this adds the width by height rectangle at its
  // origin.
  result["band"] = BitmapToJson(texture, {0, 0, content.width, content.height});
  result["u"] = band.U();
  result["v"] = band.V();
  return result;
}

}  // namespace

Json GeneratorHookL11(const std::string& name, const Json& input) {
  // The strings are the names to ask for and can differ from the function: "ModelBehind" runs
  // ModelCaption.
  static constexpr Calculation kCalculations[] = {
      {"ModelBehind", ModelCaption},
      {"GoboEdge", EdgeOfGobo},
      {"GoboWindow", WindowOfGobo},
      {"BeamFadeRamp", FadeRamp},
      {"ScreenFillTile", [](const Json&) { return BitmapToJson(ScreenFillTile()); }},
      {"IcSolidTile", [](const Json&) { return BitmapToJson(IcSolidTile()); }},
      {"IcNameBand", NameBand},
  };
  return Calculate(kCalculations, "generator: no L11 function ", name, input);
}

}  // namespace kavel
