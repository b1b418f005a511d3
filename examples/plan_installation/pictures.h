// Images of a plan, painted by the host. Centimetres, Y up.
#pragma once

#include <filesystem>

#include "plan.h"

namespace kavel {

// The projector with its lens.
void PictureOfProjector(const ProjectorDatabase& database, const Plan& plan,
                        const std::filesystem::path& file);

// The projector on its tower, its beam, and the light on the wall.
void PictureOfInstallation(const ProjectorDatabase& database, const Plan& plan, const Wish& wish,
                           const std::filesystem::path& file);

}  // namespace kavel
