// Draws the texture of a procedural projector body: lens plate, grilles, screws, connectors and
// name plate as line art, in the layout that BuildBodyMesh expects. Thread-safe.
#pragma once

#include <cstdint>

#include "engine/geometry/lens_placement.h"
#include "engine/pictures/pixel_buffer.h"

namespace kavel {

// The image's longer side is `size` pixels, or fewer for a small body. Returns an empty image if a
// body dimension is not positive or `size` is below 16. `draw_name` puts the product name on the
// name plate. Without a lens diameter (metres), the front gets a grille instead of the lens plate.
GreyImage RenderBodyDecal(const ProceduralBody& body, std::int32_t size, bool draw_name,
                          double lens_diameter);

}  // namespace kavel
