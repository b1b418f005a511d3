// Plans a projection onto a town hall, doing in the host what a user would do, and says each step.
// steps.h lists the steps; studio.h has the few calls that all of them share.
#include <cmath>
#include <cstdio>
#include <exception>

#include "site.h"
#include "steps.h"

namespace show {
namespace {

// The texts may differ in their number of decimals.
void RequireSame(const Figures& a, const Figures& b) {
  const auto agree = [](const std::string& first, const std::string& second, double tolerance) {
    return std::abs(std::stod(first) - std::stod(second)) <= tolerance;
  };
  Require(
      agree(a.distance, b.distance, 0) && agree(a.pixel, b.pixel, 0) && agree(a.lux, b.lux, 0.5),
      "The figures differ.");
}

void SayFigures(const std::string& source, const Figures& figures) {
  Say("  " + source + figures.distance + " m, " + figures.pixel + " mm per pixel, " + figures.lux +
      " lux");
}

void Run(const std::filesystem::path& folder) {
  const Studio studio(folder);
  Say("The site: a town hall, " + Metres(kFacadeWidth) + " wide and " + Metres(kFacadeHeight) +
      " high.");
  BuildTownHall(studio.Document());
  AddMoon(studio.Document());

  SetPreferences(studio);
  CoverTheFacade(studio);
  AimAtTheBalcony(studio);
  const Figures block = InspectProjectors(studio);
  GroupProjectors(studio);
  RenderTheShow(studio);
  const Figures meter = MeasureTheLight(studio);
  SaveAndReopen(studio);
  const Figures report = PrintTheReport(studio);

  Say(std::string("\nThe figures of \"") + kWest + "\", from three places:");
  SayFigures("calculation block  ", block);
  SayFigures("lux meter          ", meter);
  SayFigures("report             ", report);
  RequireSame(block, meter);
  RequireSame(block, report);
  Say("They agree.");
}

}  // namespace
}  // namespace show

// The argument is the folder for the pictures and documents.
int main(int argc, char** argv) {
  try {
    show::Run(argc > 1 ? argv[1] : "out");
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
