// Plans an installation and prints each step: given a wall and the requirements, finds a projector
// in the catalogue.
#include <cstdio>
#include <exception>
#include <filesystem>
#include <string>

#include "engine/base/build_folders.h"
#include "engine/beam/photometry.h"
#include "engine/catalogue/projector_spec.h"
#include "engine/display/numbers.h"
#include "engine/placement/lens_shift.h"
#include "host/driver/session.h"
#include "pictures.h"
#include "plan.h"

namespace kavel {
namespace {

std::string Metres(double metres) {
  return FormatNumber(kGivenDecimals, 2, true, metres) + " m";
}

void Say(const std::string& text) {
  std::printf("%s\n", text.c_str());
}

void OpenCatalogue(ProjectorDatabase& database) {
  if (!database.Open()) {
    throw std::runtime_error("The catalogue " + database.Path().string() + " cannot be read.");
  }
  Say("The catalogue holds " + std::to_string(database.Projectors().size()) + " projectors of " +
      std::to_string(database.Brands().size()) + " brands.");
}

Plan ChooseProjector(const ProjectorDatabase& database, const Wish& wish) {
  Say("A wall of " + Metres(wish.wall_width) + " x " + Metres(wish.wall_height) +
      " is to get at least " + FormatLux(wish.lux) + ", from a tower " + Metres(wish.distance) +
      " away whose lens hangs " + Metres(wish.rise) + " below the wall's middle.");
  const PlanSearch search = SearchPlan(database, wish);
  Say(std::to_string(search.bright_enough) + " projectors are bright enough, " +
      std::to_string(search.fitting) + " of them also have a lens that reaches the wall.");
  if (!search.lightest) throw std::runtime_error("No projector of the catalogue fits.");
  return *search.lightest;
}

void DescribePlan(const ProjectorDatabase& database, const Plan& plan) {
  const ProjectorSpec spec =
      BuildProjectorSpec(database, plan.projector->IdProjector, plan.lens->IdLens, false);
  const OpticsSolution& optics = plan.optics;
  Say("The lightest is the " + spec.BrandLabel + " " + spec.DisplayName + ": " +
      FormatNumber(kThreeDigits, spec.Weight) + " kg with " +
      FormatNumber(kGivenDecimals, 0, false, spec.Lumens) + " lumens.");
  Say("Its lens " + spec.LensDisplayName + " makes a picture " + Metres(optics.width / 100) +
      " x " + Metres(optics.height / 100) + " at a throw ratio of " +
      FormatThrowRatio(optics.throw_ratio) + "; one pixel is " +
      FormatNumber(kTwoDigits, optics.pixel_mm) + " mm.");
  Say("The lens shift is " +
      FormatNumber(kGivenDecimals, 2, false,
                   ShiftToHalfHeightPercent(ShiftAxis::kVertical, spec.MatrixH, spec.MatrixV,
                                            plan.shift.y)) +
      " % up.");
}

// Z up; the lens at the origin, the wall in front of it at -Y.
void MeasureLight(const Plan& plan, const Wish& wish) {
  const OpticsSolution& optics = plan.optics;
  const ProjectorLightSource source =
      FillProjectorLightSource(plan.projector->Label, {}, BeamFrame{},
                               {.screen_width = optics.width / 100,
                                .aspect = optics.height / optics.width,
                                .throw_ratio = optics.throw_ratio,
                                .screen_distance = optics.distance / 100,
                                .lens_shift_h = plan.shift.x,
                                .lens_shift_v = plan.shift.y,
                                .lumens = optics.lumens_out,
                                .aperture_width = LensApertureWidth({})});
  const auto lux_at = [&](double right, double up) {
    const Vector3D point{-right, -wish.distance, wish.rise + up};
    return FormatLux(SumIlluminanceAtPoint({&source, 1}, point).total);
  };
  Say("The middle of the wall gets " + lux_at(0, 0) + ", its upper right corner " +
      lux_at(wish.wall_width / 2 - 0.01, wish.wall_height / 2 - 0.01) + ", a point beside it " +
      lux_at(wish.wall_width, 0) + ".");
}

void TakePictures(const ProjectorDatabase& database, const Plan& plan, const Wish& wish,
                  const std::filesystem::path& folder) {
  host::Session session;
  const std::string refusal =
      session.LinkModule({PluginStart, PluginEnd, PluginMessage}, BuildFolder() / "plugins/kavel");
  if (!refusal.empty()) throw std::runtime_error(refusal);
  std::filesystem::create_directories(folder);
  PictureOfProjector(database, plan, folder / "projector.png");
  PictureOfInstallation(database, plan, wish, folder / "installation.png");
  Say("Pictures of the machine and of the installation lie in " + folder.string() + ".");
}

void Run(const std::filesystem::path& folder) {
  const Wish wish{.wall_width = 16, .wall_height = 9, .distance = 24, .rise = 2.5, .lux = 120};
  ProjectorDatabase database(ProjectorDatabase::DefaultPath());
  OpenCatalogue(database);
  const Plan plan = ChooseProjector(database, wish);
  DescribePlan(database, plan);
  MeasureLight(plan, wish);
  TakePictures(database, plan, wish, folder);
}

}  // namespace
}  // namespace kavel

// The argument is the output folder for the images.
int main(int argc, char** argv) {
  try {
    kavel::Run(argc > 1 ? argv[1] : "out");
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
