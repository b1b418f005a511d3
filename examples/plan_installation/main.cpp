// Plans a projection onto a town hall, doing in the host what a user would do, and says each step.
#include <cstdio>
#include <exception>

#include "engine/display/numbers.h"
#include "plugin/base/catalogue_access.h"
#include "site.h"
#include "studio.h"

namespace show {
namespace {

using namespace kavel;

constexpr double kThrowDistance = 2600;
constexpr double kLensHeight = 330;
constexpr double kPictureWidth = 1480;

host::BaseObject& AddProjector(const Studio& studio, const std::string& model) {
  const auto database = GetProjectorDatabase();
  Require(database != nullptr, "The catalogue cannot be read.");
  const auto row = std::ranges::find_if(database->Projectors(), [&](const ProjectorRow& each) {
    return each.Label.ends_with(model);
  });
  Require(row != database->Projectors().end(), "The catalogue has no " + model + ".");

  host::BaseObject& projector = *host::CreateObject(studio.Document(), kProjectorObject);
  studio.Edit(projector, PROJECTOR_KIND, ProjectorKind::kDatabase);
  studio.Edit(projector, PROJECTOR_BRAND, row->IdBrand);
  studio.Edit(projector, PROJECTOR_MODEL, row->IdProjector);
  return projector;
}

void Aim(const Studio& studio, host::BaseObject& projector, double x) {
  studio.Edit(projector, PROJECTOR_THROW_RATIO, kThrowDistance / kPictureWidth);
  CalcBlockData block = *Get(projector.Data(), PROJECTOR_CALC_BLOCK);
  block.l_cm = kThrowDistance;
  host::EditParameter(studio.Document(), projector, PROJECTOR_CALC_BLOCK.id,
                      host::MakeCustomData(PROJECTOR_CALC_BLOCK.type, block));
  HoldAxisMode6(&projector);
  projector.SetAbsPos({x, kLensHeight, -kThrowDistance / 2});
  studio.Wait();
  studio.Edit(projector, PROJECTOR_SHIFT_V, 0.29);
  BuildTower(studio.Document(), {x, kLensHeight - 25, -kThrowDistance - 55});

  const host::BaseContainer& data = projector.Data();
  Say(projector.GetName().Utf8() + " throws a picture " + Metres(Get(data, PROJECTOR_WIDTH)) +
      " wide from " + Metres(Get(data, PROJECTOR_DISTANCE)) + ", with " +
      FormatLux(Get(data, PROJECTOR_LUX)) + ".");
}

void Run(const std::filesystem::path& folder) {
  const Studio studio(folder);
  BuildTownHall(studio.Document());
  host::BaseObject* last = nullptr;
  for (const double x : {-1080, 1080, 0}) Aim(studio, *(last = &AddProjector(studio, "H20B")), x);
  studio.Edit(*last, STACK_ENABLED, true);
  Say(Get(last->Data(), STACK_LAYOUT_TEXT).Utf8());

  studio.LookFrom({{1900, 900, -4700}, {100, 330, -900}});
  studio.SaveView("installation.png");
  studio.LookFrom({{150, 420, -2440}, {0, 350, -2650}, 50});
  studio.SaveView("projector.png");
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
