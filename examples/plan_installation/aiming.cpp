// Projectors are picked in the search, placed, given their picture and aimed.
#include <cmath>

#include "host/driver/view_input.h"
#include "host/plugins/command_data.h"
#include "plugin/interaction/interaction.h"
#include "plugin/search/search.h"
#include "site.h"
#include "steps.h"

namespace show {
namespace {

using namespace kavel;

// What is typed into the search, and the rows that are clicked in its results.
struct Pick {
  const char* query;
  const char* model;
};
constexpr Pick kFacadePick = {"lumens>=20000 throw=1.75", "Alvik Hall H20B"};
constexpr Pick kBalconyPick = {"lumens>=10000 lumens<14000 throw=1.6", "Torrin Max M12"};

host::BaseObject& AddFromSearch(const Studio& studio, const Pick& pick, const char* name,
                                const char* picture = nullptr) {
  host::CallCommand(kSearchCommand);
  host::WindowDriver search(kSearchCommand);
  search.Enter(SEARCH_QUERY, pick.query);
  search.ClickText(SEARCH_RESULTS, pick.model);
  if (picture != nullptr) studio.Save(search.Picture().get(), picture);
  search.ClickText(SEARCH_BOTTOM_BAR, "Add to Scene");
  studio.Wait();

  host::BaseObject* projector = studio.Document().GetActiveObject();
  Require(projector != nullptr, "The search added no projector.");
  Say(std::string("\"") + name + "\" is a " + projector->GetName().Utf8() + ".");
  studio.Edit(*projector, host::ID_BASELIST_NAME, host::String(name));
  return *projector;
}

// A projector that comes from the search moves as a whole, with its target.
void MoveTargetTo(const Studio& studio, host::BaseObject& projector, const host::Vector& target) {
  const host::Vector step = target - Get(projector.Data(), COMPUTED_TARGET);
  studio.Edit(projector, host::ID_BASEOBJECT_REL_POSITION, projector.GetRelPos() + step);
}

// Picks a tab of the calculation block and types its value, in metres.
void TypeInBlock(const Studio& studio, const char* tab, const char* value) {
  host::AttributeManager attributes;
  Require(attributes.ShowSelection(), "The attribute manager does not open.");
  host::WindowDriver window(attributes);
  const std::int32_t block = PROJECTOR_CALC_BLOCK.id;
  window.Reveal(block);
  window.ClickText(block, tab);
  studio.Wait();
  const host::PixelPoint value_box = {window.State(block).place.width - 60, 40};
  window.DoubleClick(block, value_box);
  window.Type(value);
  window.Key(host::KEY_ENTER);
  studio.Wait();
}

void SayPicture(const host::BaseObject& projector) {
  const host::BaseContainer& data = projector.Data();
  Say("  It throws a picture " + Metres(Get(data, PROJECTOR_WIDTH)) + " wide from " +
      Metres(Get(data, PROJECTOR_DISTANCE)) + ", with " + Get(data, SUMMARY_LUX).Utf8() + ".");
}

void PutOnTower(const Studio& studio, const host::BaseObject& projector) {
  constexpr host::Vector kDeckFromLens = {0, -15, -50};
  BuildTower(studio.Document(), Get(projector.Data(), COMPUTED_LENS_POINT) + kDeckFromLens);
  studio.Wait();
}

// The lens stays level with the target and the shift lifts the picture, so that it stays a
// rectangle.
host::BaseObject& AddFacadeProjector(const Studio& studio, const char* name, double x,
                                     const char* search_picture = nullptr) {
  host::BaseObject& projector = AddFromSearch(studio, kFacadePick, name, search_picture);
  MoveTargetTo(studio, projector, {x, kWestTarget.y, 0});
  TypeInBlock(studio, "L", "26");
  TypeInBlock(studio, "SW", "14.8");
  studio.Edit(projector, PROJECTOR_SHIFT_V.id, 0.29);
  SayPicture(projector);
  PutOnTower(studio, projector);
  return projector;
}

// The target moves parallel to the view.
void DragTarget(const Studio& studio, const host::BaseObject& projector, const host::Vector& to) {
  host::BaseDraw& view = studio.View();
  const host::Vector start = view.WorldToScreen(ScreenCentreOfGenerator(&projector).value());
  const host::Vector way = view.WorldToScreen(to) - start;
  host::PressInView(view, {.x = start.x, .y = start.y, .steps = {{way.x, way.y}}});
  studio.Wait();
}

}  // namespace

void CoverTheFacade(const Studio& studio) {
  Say(std::string("\nSearch the catalogue for \"") + kFacadePick.query + "\".");
  AddFacadeProjector(studio, kWest, kWestTarget.x, "search.png");
  AddFacadeProjector(studio, kEast, -kWestTarget.x);
  host::BaseObject& centre = AddFacadeProjector(studio, kCentre, 0);

  studio.Edit(centre, STACK_ENABLED.id, true);
  Say("  A second machine on top of it doubles the light: " +
      Get(centre.Data(), STACK_LIGHT_TEXT).Utf8());

  host::CallCommand(kViewportSetupCommand);
  studio.LookFrom({{230, 440, -2400}, {0, 345, -2650}, 50});
  studio.SaveView("stack.png");
}

void AimAtTheBalcony(const Studio& studio) {
  constexpr host::Vector kRail = {0, 510, -240};
  Say("\nThe balcony gets a projector of its own, to one side. Drag its target to the rail.");
  host::BaseObject& projector = AddFromSearch(studio, kBalconyPick, kBalcony);
  MoveTargetTo(studio, projector, {520, 190, kRail.z});
  TypeInBlock(studio, "L", "15");
  PutOnTower(studio, projector);

  studio.LookFrom({{200, 520, -2300}, {200, 520, 0}, 30});
  DragTarget(studio, projector, kRail);
  SayPicture(projector);
  studio.LookFrom({{1750, 640, -2500}, {150, 300, -650}});
  studio.SaveView("aiming.png");

  studio.Select(nullptr);
  studio.LookFrom(kOverview);
  studio.SaveView("installation.png");
}

}  // namespace show
