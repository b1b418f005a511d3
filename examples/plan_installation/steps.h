// The steps of the show, in their order. Each does in the host what a user would do.
#pragma once

#include <string>

#include "studio.h"

namespace show {

// The projectors' names. The west one stands square-on to a flat piece of the wall, so its figures
// can be compared.
inline constexpr char kWest[] = "West";
inline constexpr char kEast[] = "East";
inline constexpr char kCentre[] = "Centre";
inline constexpr char kBalcony[] = "Balcony";

// Where the west projector's axis meets the facade.
inline constexpr host::Vector kWestTarget = {-1080, 330, 0};

inline constexpr Viewpoint kOverview = {{3900, 1500, -4000}, {100, 120, -1150}};
inline constexpr Viewpoint kAudience = {{-600, 620, -2450}, {-170, 400, 0}, 22.5};

// The size of a pixel in mm and the illuminance in lux, as one part of the product prints them.
struct Figures {
  std::string distance;  // m
  std::string pixel;
  std::string lux;
};

// A handful of projectors can all have real lights, which cast shadows.
void SetPreferences(const Studio& studio);
// Three towers of projectors from the catalogue cover the facade.
void CoverTheFacade(const Studio& studio);
// A fourth projector is aimed by hand.
void AimAtTheBalcony(const Studio& studio);
// Returns what the calculation block shows for the west projector.
Figures InspectProjectors(const Studio& studio);
void GroupProjectors(const Studio& studio);
void RenderTheShow(const Studio& studio);
// Returns what the lux meter reads at kWestTarget.
Figures MeasureTheLight(const Studio& studio);
// Closes the document and opens its file.
void SaveAndReopen(const Studio& studio);
// Returns the west projector's row of the table of surfaces.
Figures PrintTheReport(const Studio& studio);

}  // namespace show
