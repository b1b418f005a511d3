// The calculations of level L6 that place the body and lens of a catalogue model. They answer from
// a projector's settings, so they show the values as a projector keeps them. Main thread.
#pragma once

#include "engine/base/json.h"

namespace kavel {

Json AnswerProceduralDbCasing(const Json& input);
Json AnswerDbModelPlacement(const Json& input);

}  // namespace kavel
