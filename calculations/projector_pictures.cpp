/*
 * Runs one of three gobo and caption calculations, chosen by name, on a JSON input. The hook
 * passes its table to Calculate, and the chosen entry reads its arguments, calls one engine
 * function and wraps the result in an object with a single member.
 */
#include "calculations/projector_pictures.h"

#include "calculations/calculation.h"
#include "calculations/card_json.h"
#include "engine/card/card_texts.h"
#include "engine/card/gobo.h"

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
  // `side` is read from the nested gobo, while `aspect` sits beside it in the input.
  const Json& gobo = input.at("gobo");
  const CardWindow window = GoboWindow(
      {JsonNumberAt(gobo, "u0"), JsonNumberAt(gobo, "v0"), JsonNumberAt(gobo, "side")}, aspect);
  return {{"window", {window.uMin, window.vMin, window.uMax, window.vMax}}};
}

}  // namespace

// The text before `name` starts the message for a name that the table lacks.
Json GeneratorHookL11(const std::string& name, const Json& input) {
  static constexpr Calculation kCalculations[] = {
      {"ModelBehind", ModelCaption},
      {"GoboEdge", EdgeOfGobo},
      {"GoboWindow", WindowOfGobo},
  };
  return Calculate(kCalculations, "generator: no L11 function ", name, input);
}

}  // namespace kavel
