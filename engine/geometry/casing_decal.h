// The texture of a projector's body without a 3D model: lens plate, grilles, screws, connectors
// and name plate as line art, laid out as BuildBodyMesh expects it. Safe on any thread.
#pragma once

#include <cstdint>

#include "engine/geometry/lens_placement.h"
#include "engine/pictures/pixel_buffer.h"

namespace kavel {

// The longer side of the image has `size` pixels, or fewer for a small body. Empty for sizes of a
// body that are not above 0 and for less than 16 pixels. `draw_name` writes the product's name on
// its plate; without a lens diameter, in metres, the front has a grille instead of the lens plate.
GreyImage RenderBodyDecal(const ProceduralBody& body, std::int32_t size, bool draw_name,
                          double lens_diameter);

}  // namespace kavel
