// The place of the show: a town hall on its square. Centimetres. The facade stands at z = 0 and
// faces -z, where the audience and the towers are.
#pragma once

#include "host/scene/document.h"

namespace show {

inline constexpr double kFacadeWidth = 3600;
inline constexpr double kFacadeHeight = 920;

// The square, and a facade with recessed windows, columns and a balcony.
void BuildTownHall(host::BaseDocument& document);

// A truss tower on the square, with its deck's top centred on `deck`.
void BuildTower(host::BaseDocument& document, const host::Vector& deck);

// A faint blue light from above, so that a render shows what no beam reaches.
void AddMoon(host::BaseDocument& document);

}  // namespace show
