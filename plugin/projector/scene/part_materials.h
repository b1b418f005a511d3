// Gives a projector's parts their materials. A material that does not exist yet is created on the
// main thread; on any other the part goes without it until the next build.
#pragma once

#include <cstdint>

#include "engine/settings/projector_settings.h"
#include "host/scene/object.h"

namespace kavel {

// A frame or an accessory, with one material of the catalogue.
void PaintPart(host::BaseObject& part, const host::BaseObject& projector, std::int32_t material,
               const host::Vector& tint = host::Vector(1));

void PaintCatalogueBody(host::BaseObject& body, const host::BaseObject& projector,
                        const ProjectorSettings& model, bool lit);
void PaintCatalogueLens(host::BaseObject& lens, const host::BaseObject& projector,
                        const ProjectorSettings& model, bool lit);

// Shows the plain body colour while the casing material is for other dimensions.
void PaintCustomBody(host::BaseObject& body, const host::BaseObject& projector);
void PaintCustomLens(host::BaseObject& lens, const host::BaseObject& projector, bool lit);

}  // namespace kavel
