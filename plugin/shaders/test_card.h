// Building and rendering test cards with the host's files, bitmaps and worker threads. Any thread.
#pragma once

#include "engine/card/card_rows.h"
#include "host/loop/thread.h"
#include "host/pictures/bitmap.h"
#include "host/scene/node.h"

namespace kavel {

// Builds the card that a Test Pattern shader's container describes. The document, which may be
// null, resolves relative image paths. All cards share one cache of texts and images.
BuiltTestCard BuildTestCard(const host::BaseContainer& data, const host::BaseDocument* document,
                            bool linear_images);

// `request` must have the bitmap's size and 3 channels. Returns false, with the bitmap untouched,
// when `thread` asks to stop or memory runs out. `thread` may be null.
[[nodiscard]] bool RenderCardToBitmap(const BuiltTestCard& card, host::BaseBitmap& bitmap,
                                      const CardRenderRequest& request, host::BaseThread* thread);

}  // namespace kavel
