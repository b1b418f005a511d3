// Projectors are picked in the search, placed, given their picture and aimed.
#include "host/driver/view_input.h"
#include "host/plugins/command_data.h"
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
constexpr Pick kFacadePick = {"lumens>=20000 throw=1.75", "Alvik Hall H20"};
constexpr Pick kBalconyPick = {"lumens>=10000 lumens<14000 throw=1.6", "Torrin Max M12"};

host::BaseObject& AddFromSearch(const Studio& studio, const Pick& pick,
                                const char* picture = nullptr) {
  host::CallCommand(kSearchCommand);
  host::WindowDriver search(kSearchCommand);
  search.Enter(SEARCH_QUERY, pick.query);
  search.ClickText(SEARCH_RESULTS, pick.model);
  if (picture != nullptr) studio.SaveWindow(search, picture);
  search.ClickText(SEARCH_BOTTOM_BAR, "Add to Scene");
  studio.Wait();

  host::BaseObject* projector = studio.Document().GetActiveObject();
  Require(projector != nullptr, "The search added no projector.");
  return *projector;
}

// A projector that comes from the search moves as a whole, with its target.
void MoveTargetTo(const Studio& studio, host::BaseObject& projector, const host::Vector& target) {
  const host::Vector step = target - Get(projector.Data(), COMPUTED_TARGET);
  studio.Edit(projector, host::ID_BASEOBJECT_REL_POSITION, projector.GetMl().off + step);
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

// Until then it is named after its model and the lens that is mounted.
void Rename(const Studio& studio, host::BaseObject& projector, const std::string& name) {
  Say("\"" + name + "\" is a " + projector.GetName().Utf8() + ".");
  studio.Edit(projector, host::ID_BASELIST_NAME, host::String(name));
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
                                     const host::Vector& colour,
                                     const char* search_picture = nullptr) {
  host::BaseObject& projector = AddFromSearch(studio, kFacadePick, search_picture);
  MoveTargetTo(studio, projector, {x, kWestTarget.y, 0});
  TypeInBlock(studio, "L", "26");
  TypeInBlock(studio, "SW", "14.8");
  studio.Edit(projector, PROJECTOR_SHIFT_V.id, 0.29);
  studio.Edit(projector, PROJECTOR_BODY_COLOUR.id, colour);
  Rename(studio, projector, name);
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

// Every beam shows, also while its projector is not selected, but without the handles.
void ShowBeamsAlone(const Studio& studio, bool alone) {
  for (const char* name : {kWest, kCentre, kEast, kBalcony}) {
    host::BaseObject& projector = studio.Object(name);
    studio.Edit(projector, DISPLAY_UNSELECTED.id, alone);
    for (const Param<bool>& extra :
         {DISPLAY_HANDLES, DISPLAY_BANK_DIAL, DISPLAY_THROW_RANGE, DISPLAY_HUD, DISPLAY_TOOLBAR}) {
      studio.Edit(projector, extra.id, !alone);
    }
  }
}

}  // namespace

void CoverTheFacade(const Studio& studio) {
  Say(std::string("\nSearch the catalogue for \"") + kFacadePick.query + "\".");
  AddFacadeProjector(studio, kWest, kWestTarget.x, {1, 0.62, 0.3}, "search.png");
  AddFacadeProjector(studio, kEast, -kWestTarget.x, {0.5, 1, 0.6});
  host::BaseObject& centre = AddFacadeProjector(studio, kCentre, 0, {0.4, 0.6, 1});

  studio.Edit(centre, STACK_ENABLED.id, true);
  Say("  A second machine goes on top of it. " + Get(centre.Data(), STACK_LIGHT_TEXT).Utf8());

  studio.LookFrom({{230, 440, -2400}, {0, 345, -2650}, 50});
  studio.SaveView("stack.png");
}

void AimAtTheBalcony(const Studio& studio) {
  constexpr host::Vector kRail = {0, 510, -240};
  Say("\nThe balcony gets a projector of its own, to one side. Drag its target to the rail.");
  host::BaseObject& projector = AddFromSearch(studio, kBalconyPick);
  MoveTargetTo(studio, projector, {480, 190, kRail.z});
  TypeInBlock(studio, "L", "15");
  TypeInBlock(studio, "SW", "6.5");
  Rename(studio, projector, kBalcony);
  PutOnTower(studio, projector);

  studio.LookFrom({{200, 520, -2300}, {200, 520, 0}, 30});
  DragTarget(studio, projector, kRail);
  SayPicture(projector);
  studio.LookFrom({{1650, 640, -2600}, {250, 300, -650}});
  studio.SaveView("aiming.png");

  ShowBeamsAlone(studio, true);
  studio.Select(nullptr);
  studio.LookFrom(kOverview);
  studio.SaveView("installation.png");
  ShowBeamsAlone(studio, false);
}

}  // namespace show
