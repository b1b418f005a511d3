// Evaluation of a document: executes its objects in priority order and rebuilds the generators'
// caches in between. Runs on the main thread or one worker, never concurrently for the same
// document.
#pragma once

#include "host/scene/document.h"

namespace host {

void Evaluate(BaseDocument& document, const Passes& passes);

}  // namespace host
