// A press in a view acts on what is drawn on top there, and on nothing else.
#include <cmath>
#include <map>
#include <numbers>
#include <regex>
#include <sstream>

#include "plugin/base/preference_store.h"
#include "plugin/base/projector_link_hook.h"
#include "plugin/illuminance/illuminance.h"
#include "plugin/search/search.h"
#include "tests/plugin/projector/view/view_scene.h"
#include "tests/support/dice.h"
#include "tests/support/seeds.h"

namespace kavel {
namespace {

// What is drawn on top at a pixel.
struct Top {
  // Cover settles the kind: a handle gives kLensPoint, an icon painted over a disc kIcon, an icon
  // without one kTool, and whatever else an object draws in screen space kPanel.
  enum Kind { kScene, kLegend, kPanel, kTool, kLensPoint, kIcon };
  Kind kind = kScene;
  host::BaseObject* owner = nullptr;  // null for the legend and for the scene
  const host::BaseBitmap* icon = nullptr;

  // Owner and icon count as well, so IsOnEdge notices the border between two icons of one kind.
  friend bool operator==(const Top&, const Top&) = default;
};

// Whether the point lies in a convex shape.
template <class Corners>
bool IsInside(const Corners& corners, std::size_t count, Point2 at) {
  // Each edge gives a cross product whose sign says on which side the point lies; signs of both
  // kinds mean outside, whichever way the corners run. In the square (0,0), (10,0), (10,10),
  // (0,10) the point (5,5) gives 50 for every edge, while (15,5) gives 50 for the first and -50
  // for the second. A point on an edge gives 0 there, which speaks for neither side, so the border
  // counts as inside.
  bool left = false;
  bool right = false;
  for (std::size_t i = 0; i < count; ++i) {
    const host::Vector& a = corners[i];
    const host::Vector& b = corners[(i + 1) % count];
    const double side = (b.x - a.x) * (at.y - a.y) - (b.y - a.y) * (at.x - a.x);
    left |= side < 0;
    right |= side > 0;
  }
  return !(left && right);
}

// Presses are judged by comparison: FactsNow writes down the scene and the overlay preferences, a
// drag follows, and ChangedSince names what differs. TopAt works out separately, from the recorded
// draw calls, what covers a pixel and so who should answer a press there.
class Press : public ViewScene {
 protected:
  Press() {
    // The tests rely on this size: a gauge position is divided by 1400, and random pixels are
    // taken from 1400 by 800.
    View().SetFrame(host::ViewFrame{0, 0, 1400, 800});
    View().GetEditorCamera().SetMg(default_camera_);
  }

  // FactsNow builds its keys from these names, so the expected strings in the tests depend on
  // them.
  host::BaseObject& Named(const char* name, host::BaseObject& object) {
    object.SetName(name);
    return object;
  }
  // Does not settle the scene; the caller has to do so before it presses.
  host::BaseObject& AddBox(const char* name, const host::Vector& at, const host::Vector& size) {
    host::BaseObject& box = *document_->InsertObject(host::BaseObject::Alloc(host::Ocube));
    box.SetParameter(host::CUBE_SIZE, size);
    box.SetRelPos(at);
    return Named(name, box);
  }
  // It comes selected, with its origin half-way to its target.
  host::BaseObject& AddFromSearch(const char* name = "A") {
    const auto pick = PickWithLens(*GetProjectorDatabase(), ModelId("H20"), LensId("NG-14"));
    AddProjectorFromCatalog(document_, *pick, "");
    Settle();
    return Named(name, *document_->GetActiveObject());
  }
  // The projector looks at the wall.
  void AddRoom() {
    AddBox("floor", {0, -60, 300}, {3000, 10, 3000});
    AddBox("wall", {0, 200, 520}, {3000, 600, 10});
  }

  Point2 OnLegend() const {
    const LegendLayout legend = LumaLegendLayout(View(), PrefsLegendPlacement());
    return {legend.position.x + legend.width / 2, legend.position.y + legend.height / 2};
  }

  void ShowLumaMap() {
    // Each call inserts another video post, so call this once per scene.
    document_->GetActiveRenderData()->InsertVideoPost(
        host::BaseVideoPost::Alloc(kLumaMapVideoPost));
    View().SetParameter(host::VIEW_LIGHT_MAP, 1);
    Settle();
  }

  // Everything that a press can change, by name.
  using Facts = std::map<std::string, std::string>;
  Facts FactsNow() const {
    Facts facts;
    const auto note = [&](const std::string& name, const auto&... values) {
      std::ostringstream text;
      // The default of six digits would cut 1234.5678 to 1234.57; nine keep the four decimals that
      // the rounding leaves. That rounding hides noise from the comparison, and adding 0.0 turns a
      // negative zero into a plain one: -0.00001 is written as 0, not -0.
      text.precision(9);
      ((text << std::round(1e4 * values) / 1e4 + 0.0 << ' '), ...);
      facts[name] = text.str();
    };
    const auto note_point = [&](const std::string& name, const host::Vector& p) {
      note(name, p.x, p.y, p.z);
    };
    const auto note_place = [&](const char* name, const OverlayPlacement& place) {
      note(name, place.x, place.y, place.scale);
    };
    // Walks the top level only, so children such as a projector's map camera give no facts.
    for (host::BaseObject* each = document_->GetFirstObject(); each; each = each->GetNext()) {
      // Two objects of one name would overwrite each other's facts. Every object notes a selected
      // fact, so that key tells whether a name is taken, and a second A becomes A'.
      std::string name = each->GetName().Utf8();
      while (facts.contains(name + ".selected")) name += "'";
      note(name + ".selected", each->GetBit(host::BIT_ACTIVE));
      if (RecordsOf(each) == nullptr) {
        note_point(name + ".place", each->GetMg().off);
        continue;
      }
      note_point(name + ".lens", Lens(*each));
      note_point(name + ".target", Target(*each));
      note(name + ".mounted", Get(each->Data(), PROJECTOR_LENS));
      note(name + ".picture", Cone(*each).sw);
      note(name + ".bank", Get(each->Data(), PROJECTOR_BANK));
      note(name + ".shift", ReadLensShift(each)->x, ReadLensShift(each)->y);
    }
    note_place("dock", PrefsHudPlacement());
    note_place("legend", PrefsLegendPlacement());
    // Without a stored position the fact starts with -1 -1, so storing a first one shows up as a
    // change.
    const auto gauge = PrefsGaugePosition().value_or(std::pair(-1.0, -1.0));
    note("gauge", gauge.first, gauge.second, PrefsGaugeLength(), PrefsGaugeThickness());
    return facts;
  }

  // The names of the facts that differ from those before, each followed by a space.
  std::string ChangedSince(const Facts& before) const {
    // The map is sorted, so the names come out in alphabetical order, capitals first, and expected
    // strings must follow it, as in "A.selected wall.place wall.selected ". A fact of a new object
    // counts as changed; one whose object has gone is not reported.
    std::string names;
    for (const auto& [name, value] : FactsNow()) {
      const auto old = before.find(name);
      if (old == before.end() || old->second != value) names += name + ' ';
    }
    return names;
  }
  // The change stays in the document, so a test that goes on from the old state has to undo it.
  std::string ChangedBy(Point2 at, Point2 way, std::int32_t qualifier = 0) {
    const Facts before = FactsNow();
    DragBy(at, way, qualifier);
    return ChangedSince(before);
  }

  // Draws everything once more, one thing after the other, to learn whose shape covers the pixel.
  Top TopAt(host::BaseDraw& view, Point2 pixel) {
    const Point2 at = {std::floor(pixel.x), std::floor(pixel.y)};
    const host::BaseDrawHelp help = {document_, false};
    Top top;
    host::RedrawView(view);
    // What is drawn from here on is appended, so the index marks where the next drawer's own calls
    // begin and Cover can assign them to one owner.
    std::size_t first = view.GetCalls().size();
    host::BaseSceneHook& hook = *document_->FindSceneHook(kInteractionHook);
    host::SceneHookDataOf(hook)->Draw(hook, *document_, view, help, host::kDrawNormalPass);
    Cover(top, view, first, at, {Top::kLegend});
    // Each pass runs through all objects before the next starts. As a later shape replaces an
    // earlier one in top, the handles pass beats the object pass, and within a pass the object
    // further down the document wins.
    for (const auto pass : {host::DrawPass::kObject, host::DrawPass::kHandles}) {
      for (host::BaseObject* each = document_->GetFirstObject(); each; each = each->GetNext()) {
        first = view.GetCalls().size();
        if (host::ObjectDataOf(*each) == nullptr) continue;
        host::ObjectDataOf(*each)->Draw(*each, pass, view, help);
        Cover(top, view, first, at, {Top::kPanel, each});
      }
    }
    return top;
  }

  // Icons are recognised by the address of their bitmap, so this relies on DescriptionIcon
  // returning the same bitmap for an icon each time.
  static bool IsIcon(const host::BaseBitmap* bitmap) {
    return std::ranges::any_of(kInsetTools, [bitmap](const InsetTool& tool) {
      return bitmap == DescriptionIcon(tool.icon);
    });
  }

 private:
  // Sets `top` to what a filled shape in screen space draws over the pixel.
  static void Cover(Top& top, const host::BaseDraw& view, std::size_t first, Point2 at,
                    const Top& drawn) {
    // Holds the matrix while calls are in world space, which is where drawing starts, and is empty
    // in screen space.
    std::optional<host::Matrix> world = host::Matrix();
    // Empty until a polygon comes; then it says whether any polygon since the last texture covers
    // the pixel.
    std::optional<bool> on_disc;  // of an icon that is yet to be drawn
    const auto apply = [&](const auto& call) {
      using Call = std::decay_t<decltype(call)>;
      if constexpr (std::is_same_v<Call, host::drawn::WorldSpace>) {
        world = call.matrix;
      } else if constexpr (std::is_same_v<Call, host::drawn::ScreenSpace>) {
        world.reset();
      } else if constexpr (std::is_same_v<Call, host::drawn::Handle>) {
        const host::Vector place = view.WorldToScreen(*world * call.point);
        const double away =
            std::max(std::abs(at.x - std::floor(place.x)), std::abs(at.y - std::floor(place.y)));
        // A handle counts as seven pixels square around its point: one at 100.6 covers pixels 97
        // to 103. The depth test drops points behind the camera.
        if (place.z > 0 && away <= 3) top = {Top::kLensPoint, drawn.owner};
      } else if constexpr (std::is_same_v<Call, host::drawn::Polygon>) {
        if (world) return;
        const bool inside = IsInside(call.points, call.quad ? 4 : 3, at);
        if (inside) top = drawn;
        on_disc = on_disc.value_or(false) || inside;
      } else if constexpr (std::is_same_v<Call, host::drawn::Texture>) {
        if (world) return;
        std::vector<host::Vector> corners;
        for (const host::TextureCorner& corner : call.corners) corners.push_back(corner.point);
        // The corners of an icon reach over its disc, but show nothing.
        const std::optional<bool> disc = std::exchange(on_disc, std::nullopt);
        // If polygons were drawn just before, they decide; otherwise the texture's own corners do.
        // A pixel in the corner of an icon but off its disc thus keeps what lay below it on top.
        if (!disc.value_or(IsInside(corners, corners.size(), at))) return;
        top = drawn;
        // Only the presence of a disc is asked here, since one that misses the pixel has returned
        // already. Textures that are no icon keep the kind given by the caller.
        if (IsIcon(call.bitmap)) top = {disc ? Top::kIcon : Top::kTool, drawn.owner, call.bitmap};
      }
    };
    // Calls run in the order of drawing, so the last shape over the pixel wins.
    for (std::size_t i = first; i < view.GetCalls().size(); ++i) {
      std::visit(apply, view.GetCalls()[i]);
    }
  }

  host::Matrix default_camera_ = View().GetEditorCamera().GetMg();
};

TEST_F(Press, WithShiftOrCtrlBelongsToTheHandleThere) {
  AddFromSearch();
  // No selected fact is expected: Shift must not turn a drag of a handle into a change of the
  // selection.
  EXPECT_EQ(ChangedBy(Icon(HudIcon::kLensShift), {50, -50}, host::QSHIFT), "A.picture A.target ");
  EXPECT_EQ(ChangedBy(Icon(HudIcon::kScreenWidth), {7, -50}, host::QSHIFT), "A.picture ");
  EXPECT_EQ(ChangedBy(Icon(HudIcon::kBanking), {60, -50}, host::QSHIFT), "A.bank ");
  StoreGaugePosition(0.45, 0.1);
  Settle();
  const Point2 gauge = State(*document_->GetActiveObject()).gauge.panel.Centre();
  EXPECT_EQ(ChangedBy(gauge, {50, -50}, host::QCTRL), "gauge ");
}

TEST_F(Press, OnAPanelOrAnIdleIconChangesNothing) {
  AddRoom();
  host::BaseObject& projector = AddFromSearch();
  ShowLumaMap();
  for (const CalcMode mode : {CalcMode::kLux, CalcMode::kPixel}) {
    Type(projector, mode, mode == CalcMode::kLux ? 3000 : 2);
    const ScreenBox picture = Cell(projector).inset->PictureAt({});
    const Point2 panels[] = {
        {picture.x1 + 6, picture.Centre().y}, State(projector).gauge.panel.Centre(), OnLegend()};
    for (const Point2 at : {panels[0], panels[1], panels[2], Icon(HudIcon::kScreenWidth),
                            IconPlaces(HudIcon::kScreenWidth).back()}) {
      // An empty string rules out a change of selection too, so the press may not fall through to
      // the room behind.
      EXPECT_EQ(ChangedBy(at, {40, -50}), "") << at.x << ' ' << at.y;
      EXPECT_EQ(host::HoverInView(View(), at.x, at.y), host::CURSOR_NORMAL);
      EXPECT_EQ(View().GetHighlighted(), nullptr);
    }
    document_->SetActiveTool(kLuxMeterTool);
    for (const Point2 at : panels) EXPECT_EQ(ChangedBy(at, {}), "") << at.x << ' ' << at.y;
    // The loop runs once more for the other mode, whose drags expect the move tool.
    document_->SetActiveTool(host::kMoveTool);
  }
}

TEST_F(Press, MeetsAPanelOnlyInTheViewThatShowsIt) {
  host::BaseObject& projector = AddFromSearch();
  ShowLumaMap();
  const Point2 places[] = {Cell(projector).inset->offset, OnLegend()};
  host::BaseDraw& shown = View();
  host::BaseDraw& other = *document_->Views().Add();
  // With equal frames the same pixel means the same place in both views, though only the first
  // shows the panel and the legend there.
  other.SetFrame(shown.GetFrame());
  for (const Point2 at : places) {
    for (const std::int32_t qualifier : {0, host::QCTRL}) {
      // The press below goes to the other view and clears the selection, so each round sets up
      // both again.
      document_->Views().SetActive(&shown);
      Select(projector);
      const Facts before = FactsNow();
      host::PressInView(other, {at.x, at.y, qualifier, {{20, 10}}});
      Settle();
      EXPECT_EQ(ChangedSince(before), "A.selected ");
    }
  }
}

TEST_F(Press, GrabsTheTopmostOfTwo) {
  host::BaseObject& projector = AddFromSearch();
  // From the front, the target covers the lens.
  LookFrom({0, 0, 2000}, {0, 0, 0});
  Settle();
  EXPECT_EQ(ChangedBy(Icon(HudIcon::kLensShift), {50, -50}), "A.picture A.target ");
  // The next part starts from the same scene, so the drag is taken back first.
  document_->DoUndo();
  Settle();

  // The target covers the gauge.
  const Point2 target = Icon(HudIcon::kLensShift);
  // The position is stored as a share of the view's width, so this puts the gauge 20 pixels before
  // the target: for a target at x = 700 it is 680 / 1400, about 0.486. The assertion below makes
  // sure that they do overlap.
  StoreGaugePosition((target.x - 20) / 1400, 0.02);
  Settle();
  ASSERT_TRUE(State(projector).gauge.panel.Contains(target));
  EXPECT_EQ(ChangedBy(target, {50, -50}), "A.picture A.target ");
  document_->DoUndo();
  Settle();

  // The panel's width tool covers the target.
  const Point2 tool = IconPlaces(HudIcon::kScreenWidth).back();
  // Ctrl on a tool drags the whole dock, so going from the tool to the target brings the width
  // tool exactly over it.
  DragBy(tool, {target.x - tool.x, target.y - tool.y}, host::QCTRL);
  EXPECT_EQ(ChangedBy(target, {7, -50}), "A.picture ");

  // The icons of a later object in the document lie over those of an earlier one.
  ASSERT_EQ(AddFromSearch("B").GetNext(), &projector);
  StoreHudPlacement({0, 1, 1});
  // The new projector comes selected, so the first has to join it for both to compete.
  document_->SetActiveObject(&projector, host::SelectionMode::kAdd);
  Settle();
  EXPECT_EQ(ChangedBy(Icon(HudIcon::kLensShift), {50, -50}), "A.picture A.target ");
}

TEST_F(Press, OnAWallDoesNotReachTheBodyBehindIt) {
  const host::BaseObject& projector = AddFromSearch();
  LookFrom({0, 0, -900}, {0, 0, 0});
  Settle();
  const Point2 body = PixelOf(Lens(projector) + host::Vector(15, 0, -20));
  // Shows first that this pixel does hit the body, or the check with the wall in between would
  // prove nothing.
  EXPECT_EQ(ChangedBy(body, {20, 0}), "A.lens A.picture ");
  document_->DoUndo();
  // The wall stands between the camera at z = -900 and the projector.
  AddBox("wall", {0, 0, -600}, {600, 400, 10});
  Settle();
  EXPECT_EQ(ChangedBy(body, {20, 0}), "A.selected wall.place wall.selected ");
}

TEST_F(Press, TwoQuickNudgesOfTheBankAddUp) {
  host::BaseObject& projector = AddFromSearch();
  const Point2 icon = Icon(HudIcon::kBanking);
  for (int i = 0; i < 2; ++i) {
    // The scene is not settled between the two, so the second press has to build on a bank that
    // was only just written.
    host::PressInView(View(), {std::floor(icon.x), std::floor(icon.y), 0, {{5, 0}}});
  }
  // pi / 30 is 6 degrees, 3 for each press of 5 pixels; a lost nudge would leave 3.
  EXPECT_NEAR(Get(projector.Data(), PROJECTOR_BANK), std::numbers::pi / 30, 1e-9);
}

TEST_F(Press, MeetsTheLegendBesideThePanel) {
  AddFromSearch();
  ShowLumaMap();
  for (const OverlayPlacement& dock : {OverlayPlacement{0, 1, 1}, {0.02, 0.97, 1}, {0, 0.9, 3}}) {
    StoreHudPlacement(dock);
    Settle();
    const LegendLayout legend = LumaLegendLayout(View(), PrefsLegendPlacement());
    // Eight pixels in from each side, the four points lie near the legend's corners, where an
    // overlapping panel would reach it first.
    for (const double x : {8.0, legend.width - 8}) {
      for (const double y : {8.0, legend.height - 8}) {
        const Point2 at = {legend.position.x + x, legend.position.y + y};
        EXPECT_EQ(TopAt(View(), at).kind, Top::kLegend) << at.x << ' ' << at.y;
      }
    }
  }
}

TEST_F(Press, OnAnIconOfAnUnselectedProjectorSelectsIt) {
  host::BaseObject& projector = AddFromSearch();
  Edit(projector, DISPLAY_UNSELECTED, true);
  AddRoom();
  // The places are read while the projector is still selected; the loop clears the selection
  // before each press.
  for (const Point2 at : {Icon(HudIcon::kLensShift), IconPlaces(HudIcon::kLensShift).back()}) {
    document_->SetActiveObject(nullptr);
    Settle();
    EXPECT_EQ(ChangedBy(at, {50, -50}), "A.selected ");
  }
}

// Whatever is shown, wherever the press.
class AnyPress : public Press, public testing::WithParamInterface<std::uint32_t> {
 protected:
  AnyPress() {
    AddRoom();
    for (const char* name : {"A", "B", "C", "D"}) AddAnyProjector(name);
    selected_ = CollectSceneProjectors(document_);
    // Keeps one to three of the four projectors, so at least one stays unselected.
    selected_.resize(1 + dice_.Below(3));
    if (dice_.OneIn(2)) ShowLumaMap();
    const auto share = [&] { return dice_.Between(0, 1); };
    if (dice_.OneIn(2)) StoreHudPlacement({share(), share(), 1});
    if (dice_.OneIn(2)) StoreLegendPlacement({share(), share(), 1});
    if (dice_.OneIn(2)) StoreGaugePosition(share(), share());
    const std::optional<host::ViewFrame> frame = View().GetFrame();
    // The second view gets the same size, so one range of pixels fits whichever view is pressed.
    document_->Views().Add()->SetFrame(frame);
  }

  void AddAnyProjector(const char* name) {
    host::BaseObject& projector = dice_.OneIn(4) ? Named(name, AddCustom()) : AddFromSearch(name);
    projector.SetAbsPos(projector.GetMg().off + dice_.Point(150));
    Settle();
    const CalcMode mode = dice_.Pick({CalcMode::kWidth, CalcMode::kDistance, CalcMode::kPixel});
    Type(projector, mode, mode == CalcMode::kPixel ? 2 : dice_.Between(300, 500));
    // Each part is off one time in six, so all three are shown for about 58 projectors in 100.
    for (const Param<bool>& shown : {DISPLAY_HUD, DISPLAY_TOOLBAR, DISPLAY_HANDLES}) {
      if (dice_.OneIn(6)) Edit(projector, shown, false);
    }
    if (dice_.OneIn(3)) Edit(projector, DISPLAY_UNSELECTED, true);
  }

  // In a perspective or a parallel view, or through a projector. Returns the view to press in,
  // which may be the other one.
  host::BaseDraw& Look() {
    // The press before may have changed the selection, so it is set up anew.
    document_->SetActiveObject(nullptr);
    for (auto* each : selected_) document_->SetActiveObject(each, host::SelectionMode::kAdd);
    // View() means the active view from here on, so the camera and projection below go to this
    // one, while the returned view is picked by a throw of its own.
    document_->Views().SetActive(document_->GetBaseDraw(dice_.Below(2)));
    LookFrom(dice_.Point(900) + host::Vector(0, 500, -600), dice_.Point(200));
    View().SetProjectionType(dice_.OneIn(4));
    View().SetSceneCamera(dice_.OneIn(4) ? dice_.Pick(selected_) : nullptr);
    Settle();
    return *document_->GetBaseDraw(dice_.Below(2));
  }

  // Mostly on something that is drawn over the scene.
  Point2 AnyPixel(host::BaseDraw& view) {
    std::vector<Point2> icons;
    for (const host::DrawCall& call : view.GetCalls()) {
      const auto* image = std::get_if<host::drawn::Texture>(&call);
      if (image == nullptr || !IsIcon(image->bitmap)) continue;
      const host::Vector middle = Lerp(image->corners[0].point, image->corners[2].point, 0.5);
      const Point2 near = {middle.x + dice_.Between(-20, 20), middle.y + dice_.Between(-20, 20)};
      if (ScreenBox{0, 0, 1400, 800}.Contains(near)) icons.push_back(near);
    }
    if (!icons.empty() && dice_.OneIn(2)) return dice_.Pick(icons);
    Point2 at;
    // Takes the first of up to eight random pixels that hits an overlay; if none does, the last
    // one stands and the press goes to the scene.
    for (int tries = 0; tries < 8; ++tries) {
      at = {dice_.Between(0, 1400), dice_.Between(0, 800)};
      if (TopAt(view, at).kind != Top::kScene) break;
    }
    return at;
  }

  // The names of the facts that a press there may change, as a regular expression.
  static std::string Allowed(const Top& top, std::int32_t qualifier) {
    const bool ctrl = (qualifier & host::QCTRL) != 0;
    // A projector that is dragged with Ctrl leaves a copy, which gets a number.
    const std::string moved = R"([^ ]+\.(place|lens|mounted|picture|target))";
    // Matches facts such as A.1.lens: a name of one character, a number, then the fact.
    const std::string copied = ctrl ? R"(|.\.[1-9]\.[^ ]+)" : "";
    std::string selected = R"([^ ]+\.selected)";
    if (top.kind == Top::kScene) return moved + "|" + selected + copied;
    // An empty pattern allows no name at all, so without Ctrl nothing may change.
    if (top.kind == Top::kLegend) return ctrl ? "legend" : "";
    if (ctrl && top.kind == Top::kTool) return "dock";
    // The dock and the gauge are both drawn by the projector and both come out as kPanel, so
    // either may have moved.
    if (ctrl && top.kind == Top::kPanel) return "dock|gauge";
    // An icon or handle of an unselected projector may only select; a panel goes on to the
    // patterns below.
    if (top.kind != Top::kPanel && !top.owner->GetBit(host::BIT_ACTIVE)) return selected;

    const std::string owner = top.owner->GetName().Utf8() + R"(\.)";
    if (top.icon == DescriptionIcon(HudIcon::kBanking)) return owner + "bank";
    // A longer lens ends elsewhere and may shift less.
    std::string zoomed = owner + "(mounted|picture)|" + owner + "lens " + owner + "mounted|" +
                         owner + "mounted " + owner + "picture " + owner + "shift";
    // Alternatives of several words tie facts together, in the alphabetical order of ChangedSince:
    // lens is allowed only right before mounted, and shift only after mounted and picture. For the
    // width icon "A.lens A.mounted A.picture " passes as two repeats of the pattern, while "A.lens
    // A.picture " fails. A panel may also change the shift on its own.
    if (top.kind == Top::kPanel) return zoomed + "|" + owner + "shift";
    if (top.icon == DescriptionIcon(HudIcon::kScreenWidth)) return zoomed;
    if (top.icon == DescriptionIcon(HudIcon::kLensShift)) return zoomed + "|" + owner + "target";
    return zoomed + "|" + owner + "(lens|target)" + copied;
  }

  // The pixels at an edge of a shape could be either's.
  bool IsOnEdge(host::BaseDraw& view, Point2 at) {
    // Only the four diagonal neighbours are asked, each at the cost of a full redraw.
    const Point2 around[] = {{-1, -1}, {-1, 1}, {1, -1}, {1, 1}};
    return std::ranges::any_of(around, [&](Point2 by) {
      return TopAt(view, {at.x + by.x, at.y + by.y}) != TopAt(view, at);
    });
  }

  // Every choice comes from this one seeded source in turn, so a seed replays its scene and
  // presses, and an added throw changes all that follow.
  Dice dice_{GetParam()};
  // The projectors that Look selects before each press, not those that a press leaves selected.
  std::vector<host::BaseObject*> selected_;
};

TEST_P(AnyPress, ChangesOnlyWhatIsDrawnThereAndCanBeUndone) {
  // Stops at the first failure, since a press that went wrong may leave a scene in which later
  // results mean little.
  for (int number = 0; number < 12 && !HasFailure(); ++number) {
    host::BaseDraw& view = Look();
    const Point2 at = AnyPixel(view);
    if (IsOnEdge(view, at)) continue;
    const Top top = TopAt(view, at);
    const std::int32_t qualifier = dice_.Pick({0, 0, host::QSHIFT, host::QCTRL});
    // The drag makes this step twice, so a half of (30, -10) moves (60, -20) in all.
    const host::PointerStep half = {dice_.Between(-40, 40), dice_.Between(-40, 40), qualifier};
    const host::DragEnd end = dice_.Pick({host::DragEnd::kRelease, host::DragEnd::kEscape});
    const std::string allowed = Allowed(top, qualifier);
    const std::size_t undo_steps = document_->GetUndoSteps();
    const Facts before = FactsNow();
    const auto expect_changed = [&](const std::string& names) {
      EXPECT_TRUE(std::regex_match(ChangedSince(before), std::regex("((" + names + ") )*")))
          << "press " << number << " at " << std::floor(at.x) << ' ' << std::floor(at.y) << " with "
          << qualifier << " on " << top.kind << " may change " << names << ", not "
          << ChangedSince(before);
    };
    host::PressInView(view, {std::floor(at.x), std::floor(at.y), qualifier, {half, half}, end});
    Settle();
    if (end == host::DragEnd::kRelease) expect_changed(allowed);
    // Only the pattern for the lens shift icon of a selected projector ends in target, so this
    // asks that dragging that icon does have an effect. For other places an unchanged scene is
    // accepted.
    if (end == host::DragEnd::kRelease && allowed.ends_with("target")) {
      EXPECT_NE(ChangedSince(before), "") << "press " << number;
    }
    while (document_->GetUndoSteps() > undo_steps) document_->DoUndo();
    Settle();
    // Escape restores the dock and the legend, which are not undoable.
    const bool released = end == host::DragEnd::kRelease;
    // Undo has to bring back everything but the overlay placements and the selection. After Escape
    // the dock and the legend must be back as well, which leaves only the gauge and the selection
    // free to differ.
    expect_changed(released ? "dock|legend|gauge|[^ ]+\\.selected" : "gauge|[^ ]+\\.selected");
  }
}

INSTANTIATE_TEST_SUITE_P(, AnyPress, testing::ValuesIn(SeedsToPlay(6)));

}  // namespace
}  // namespace kavel
