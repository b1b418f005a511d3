// One evaluation of a document: what its objects do in the order of their priority, and the caches
// of its generators in between. Main thread or one worker, never two at once for one document.
#pragma once

#include "host/scene/document.h"

namespace host {

void Evaluate(BaseDocument& document, const Passes& passes);

}  // namespace host
