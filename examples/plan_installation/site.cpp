/*
 * Models the town hall, its square, the towers and the moonlight from cubes, small polygon meshes
 * and one light. BuildTownHall and BuildTower each put a group at the top of the document and hang
 * their parts below it, so the parts' positions are relative to that group. Parts go through Add,
 * which names, places and colours an object and hands it to its parent; AddBox does this from two
 * corners. The wall and the portico share the bay width and the height bands, which keeps columns,
 * windows and balcony in line.
 */
#include "site.h"

#include <cmath>
#include <numbers>

#include "host/scene/light.h"
#include "plugin/base/part_objects.h"
#include "plugin/base/scene_objects.h"

namespace show {
namespace {

using host::BaseObject;
using host::Vector;

constexpr Vector kStone = {0.56, 0.53, 0.48};
constexpr Vector kTrim = {0.68, 0.66, 0.61};
constexpr Vector kGlass = {0.1, 0.12, 0.15};
constexpr Vector kPaving = {0.3, 0.3, 0.32};
constexpr Vector kSteel = {0.55, 0.57, 0.6};

// An odd number gives a bay centred on x = 0. Each is 3600 / 11, about 327 wide, so the middle one
// runs from -164 to 164.
constexpr int kBays = 11;
constexpr double kBayWidth = kFacadeWidth / kBays;
constexpr double kWindowWidth = 140;
constexpr double kWindowRecess = 35;

// Heights above the square.
struct Band {
  double bottom;
  double top;
};
// Together with kSolidRows these cover the facade from 0 to its top without a gap or an overlap:
// 0, 130, 350, 540, 770, 920. A height changed in one table has to change in the other.
constexpr Band kWindowRows[] = {{130, 350}, {540, 770}};
constexpr Band kSolidRows[] = {{0, 130}, {350, 540}, {770, kFacadeHeight}};
// Lies within the solid row from 350 to 540, so the slab crosses no window.
constexpr Band kBalconySlab = {430, 465};

// The parent takes the object over. The returned reference is to the inserted object, so a caller
// can set more parameters on it.
BaseObject& Add(BaseObject& parent, host::Owned<BaseObject> object, const char* name,
                const Vector& position, const Vector& colour) {
  object->SetName(name);
  object->SetRelPos(position);
  object->SetParameter(host::ID_BASEOBJECT_USECOLOR, host::kColourAlways);
  object->SetParameter(host::ID_BASEOBJECT_COLOR, colour);
  return *parent.InsertLast(std::move(object));
}

// Between two opposite corners.
void AddBox(BaseObject& parent, const char* name, const Vector& low, const Vector& high,
            const Vector& colour) {
  // A cube is placed by its centre and sized by its whole edges: heights from 130 to 350 give a
  // centre at 240 and a size of 220.
  Add(parent, BaseObject::Alloc(host::Ocube), name, (low + high) * 0.5, colour)
      .SetParameter(host::CUBE_SIZE, high - low);
}

// Standing on `foot`.
void AddColumn(BaseObject& parent, const Vector& foot, double radius, double height) {
  constexpr int kSides = 20;
  // Points 0 to 19 form the lower ring and 20 to 39 the upper one, with one quad per side. The
  // shaft has no caps; the plates cover its ends.
  host::Owned<host::PolygonObject> shaft = host::PolygonObject::Alloc(2 * kSides, kSides);
  for (int i = 0; i < kSides; ++i) {
    const double angle = 2 * std::numbers::pi * i / kSides;
    const Vector rim = Vector(std::cos(angle), 0, std::sin(angle)) * radius;
    // Wraps the last side round to the first point. Without it side 19 would take point 20, which
    // is in the upper ring.
    const int next = (i + 1) % kSides;
    shaft->GetPointW()[i] = rim;
    // The shaft tapers: a radius of 32 at the foot becomes 27.2 at the top.
    shaft->GetPointW()[kSides + i] = rim * 0.85 + Vector(0, height, 0);
    shaft->GetPolygonW()[i] = {i, kSides + i, kSides + next, next};
  }
  kavel::AddPhongTag(*shaft, 40);
  // The points were written directly, so the object has to be told that its geometry has changed.
  shaft->Message(host::MSG_UPDATE);
  Add(parent, std::move(shaft), "Column", foot, kTrim);

  const Vector plate(radius * 1.3, 0, radius * 1.3);
  // Both plates lie within the column's height: for 410 they reach from 0 to 18 and from 392 to
  // 410.
  for (const double y : {0.0, height - 18}) {
    AddBox(parent, "Plate", foot - plate + Vector(0, y, 0), foot + plate + Vector(0, y + 18, 0),
           kTrim);
  }
}

BaseObject& AddGroup(host::BaseDocument& document, const char* name) {
  BaseObject& group = *document.InsertObject(BaseObject::Alloc(host::Onull));
  group.SetName(name);
  return group;
}

// Slabs of 3 m, from the back of the hall to behind the towers.
void AddSquare(BaseObject& hall) {
  constexpr double kSlab = 300;
  constexpr int kColumns = 30;
  constexpr int kRows = 20;
  constexpr int kStride = kColumns + 1;
  host::Owned<host::PolygonObject> square =
      host::PolygonObject::Alloc(kStride * (kRows + 1), kColumns * kRows);
  host::CPolygon* slab = square->GetPolygonW();
  for (int i = 0; i < square->GetPointCount(); ++i) {
    const int column = i % kStride;
    const int row = i / kStride;
    square->GetPointW()[i] = {column * kSlab, 0, -row * kSlab};
    // Each point that has a neighbour to the left and one in the row before closes a slab. Point
    // 32, in column 1 of row 1, gives {0, 1, 32, 31}. That makes 30 * 20 slabs, exactly the number
    // allocated.
    if (column > 0 && row > 0) *slab++ = {i - kStride - 1, i - kStride, i, i - 1};
  }
  square->Message(host::MSG_UPDATE);
  // Centres the 90 m in x, from -4500 to 4500. In z the square runs from 1500 down to -4500.
  Add(hall, std::move(square), "Square", {-kColumns * kSlab / 2, 0, 1500}, kPaving);
}

// The outer layer of the wall leaves the windows open; the glass lies behind it. Its blocks are of
// similar size, because the luma map's cells float higher above larger polygons.
void AddWall(BaseObject& hall) {
  constexpr double kHalf = kFacadeWidth / 2;
  // The core starts at the depth of the recess, so the blocks of the outer layer fill the space
  // from there to z = 0.
  AddBox(hall, "Building", {-kHalf, 0, kWindowRecess}, {kHalf, kFacadeHeight, 1400}, kStone);
  for (const Band& row : kSolidRows) {
    for (int bay = 0; bay < kBays; ++bay) {
      const double left = -kHalf + bay * kBayWidth;
      AddBox(hall, "Wall", {left, row.bottom, 0}, {left + kBayWidth, row.top, kWindowRecess},
             kStone);
    }
  }
  for (const Band& row : kWindowRows) {
    // The right edge of the previous window. Each pier fills the gap up to the next one: about 94
    // at the ends of the facade and 187 between two windows. The pier after the loop closes the
    // row.
    double pier_start = -kHalf;
    for (int bay = 0; bay < kBays; ++bay) {
      const double left = -kHalf + (bay + 0.5) * kBayWidth - kWindowWidth / 2;
      const double right = left + kWindowWidth;
      AddBox(hall, "Pier", {pier_start, row.bottom, 0}, {left, row.top, kWindowRecess}, kStone);
      // The pane stands 4 in front of the core, so the two surfaces do not coincide, and 12 inside
      // the opening on each side.
      AddBox(hall, "Window", {left + 12, row.bottom + 12, kWindowRecess - 4},
             {right - 12, row.top - 12, kWindowRecess}, kGlass);
      AddBox(hall, "Sill", {left - 12, row.bottom - 12, -14}, {right + 12, row.bottom, 0}, kTrim);
      pier_start = right;
    }
    AddBox(hall, "Pier", {pier_start, row.bottom, 0}, {kHalf, row.top, kWindowRecess}, kStone);
  }
  // The cornice overhangs the facade by 40 at both ends, so its blocks are slightly wider than a
  // bay, about 335.
  constexpr double kCorniceBlock = (kFacadeWidth + 80) / kBays;
  for (int bay = 0; bay < kBays; ++bay) {
    const double left = -kHalf - 40 + bay * kCorniceBlock;
    AddBox(hall, "Cornice", {left, kFacadeHeight - 45, -45},
           {left + kCorniceBlock, kFacadeHeight, 0}, kTrim);
  }
}

// Four columns carry a balcony in front of the three middle bays.
void AddPortico(BaseObject& hall) {
  constexpr double kHalf = 1.5 * kBayWidth + 60;
  constexpr double kFront = -240;
  constexpr double kRail = kBalconySlab.top + 90;
  AddBox(hall, "Steps", {-kHalf - 40, 0, kFront - 60}, {kHalf + 40, 20, 0}, kTrim);
  // Multiples of the bay width that fall on the borders between bays, at about ±164 and ±491, so
  // no column stands in front of a window. The feet rest on the steps at 20, and the height of 410
  // ends at the slab's underside.
  for (const double bay : {-1.5, -0.5, 0.5, 1.5}) {
    AddColumn(hall, {bay * kBayWidth, 20, kFront + 50}, 32, kBalconySlab.bottom - 20);
  }
  AddBox(hall, "Balcony", {-kHalf, kBalconySlab.bottom, kFront}, {kHalf, kBalconySlab.top, 0},
         kTrim);
  AddBox(hall, "Rail", {-kHalf, kRail - 12, kFront}, {kHalf, kRail, kFront + 18}, kTrim);
  constexpr int kBalusters = 25;
  for (int i = 0; i < kBalusters; ++i) {
    // Divides the length less one baluster by the 24 gaps, so the first starts at -kHalf and the
    // last ends exactly at kHalf.
    const double x = -kHalf + i * (2 * kHalf - 14) / (kBalusters - 1);
    AddBox(hall, "Baluster", {x, kBalconySlab.top, kFront + 2}, {x + 14, kRail - 12, kFront + 16},
           kTrim);
  }
}

}  // namespace

void BuildTownHall(host::BaseDocument& document) {
  BaseObject& hall = AddGroup(document, "Town Hall");
  AddSquare(hall);
  AddWall(hall);
  AddPortico(hall);
}

void BuildTower(host::BaseDocument& document, const Vector& deck) {
  constexpr double kSide = 130;
  constexpr double kDeckThickness = 6;
  BaseObject& tower = AddGroup(document, "Tower");
  tower.SetRelPos({deck.x, 0, deck.z});

  const double height = deck.y - kDeckThickness;
  // Rounds up, so that no cell is higher than 130, then shares the height equally. A deck at 400
  // leaves 394, which gives 4 cells of 98.5 with centres at 49.25, 147.75 and so on.
  const int cells = static_cast<int>(std::ceil(height / kSide));
  for (int i = 0; i < cells; ++i) {
    BaseObject& cell = Add(tower, BaseObject::Alloc(kavel::kFrameObject), "Truss",
                           {0, (i + 0.5) * height / cells, 0}, kSteel);
    Set(cell, kavel::FRAME_WIDTH, kSide);
    Set(cell, kavel::FRAME_HEIGHT, height / cells);
    Set(cell, kavel::FRAME_DEPTH, kSide);
    Set(cell, kavel::FRAME_BAR, 5);
  }
  AddBox(tower, "Deck", {-kSide / 2, height, -kSide / 2}, {kSide / 2, deck.y, kSide / 2}, kSteel);
}

void AddMoon(host::BaseDocument& document) {
  BaseObject& moon = *document.InsertObject(BaseObject::Alloc(host::Olight));
  moon.SetName("Moon");
  // The rays of a distant light are parallel, so only the rotation below matters and no position
  // is set.
  moon.SetParameter(host::LIGHT_TYPE, host::LIGHT_TYPE_DISTANT);
  moon.SetParameter(host::LIGHT_COLOR, Vector(0.6, 0.72, 1));
  moon.SetParameter(host::LIGHT_BRIGHTNESS, 0.3);
  moon.SetParameter(host::LIGHT_SHADOWTYPE, host::LIGHT_SHADOW_HARD);
  moon.SetRelRot({0.7, -0.8, 0});
}

}  // namespace show
