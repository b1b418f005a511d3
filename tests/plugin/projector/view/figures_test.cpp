// Random edits of one projector. After each, every figure that the user reads must follow from the
// scene, and evaluating, copying, saving and undoing must not change the beam.
#include <functional>

#include "engine/placement/polygon.h"
#include "host/plugins/description.h"
#include "plugin/base/preference_store.h"
#include "plugin/base/undo_step.h"
#include "plugin/projector/optics/optics_readers.h"
#include "plugin/projector/rules/naming.h"
#include "tests/plugin/projector/view/view_scene.h"
#include "tests/support/dice.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

// The ends of some lenses' ranges depend on the width and are found by iteration.
constexpr double kRelativeTolerance = 2e-4;
constexpr double kSamePoint = 0.01;  // cm

#define EXPECT_CLOSE(shown, expected) EXPECT_NEAR(shown, expected, (expected)*kRelativeTolerance)

class Figures : public ViewScene {
 protected:
  void Play(std::uint32_t seed, int edits) {
    dice_ = Dice(seed);
    StoreTypedPreference(PREFS_LENS_LOSS, seed % 2);
    projector_ = &Select(dice_.OneIn(5) ? AddCustom() : AddModel(AnyModel().Label));
    const std::vector<Action> actions = Actions();
    std::string history = "seed " + std::to_string(seed);
    for (int edit = 0; edit < edits && !HasFailure(); ++edit) {
      const Action action = dice_.Pick(actions);
      SCOPED_TRACE(history += std::string(", ") + action.name);
      Try(action);
    }
    projector_->Remove();
  }

 private:
  struct Action {
    const char* name;
    std::function<void()> run;
    bool keeps_beam = false;
  };

  const host::BaseContainer& Data() const { return projector_->Data(); }
  const ProjectorSettings* Record() const { return RecordsOf(projector_)->cache.Current(); }
  ProjectorRow AnyModel() { return dice_.Pick(GetProjectorDatabase()->Projectors()); }

  void Try(const Action& action) {
    const ProjectorCone before = Cone(*projector_);
    const std::size_t steps = document_->GetUndoSteps();
    action.run();
    Select(*projector_);

    const ProjectorCone cone = Cone(*projector_);
    ExpectFiguresFollow(cone);
    ExpectLensGivesRatio(cone.tr);
    ExpectEveryMachineReachesPicture(cone);
    ExpectStable(cone);
    // An aimed fixed lens may miss its ratio by its tolerance; a free one gives it exactly.
    const bool zooms = Record() == nullptr || Record()->ThrowRatioMin < Record()->ThrowRatioMax;
    if (action.keeps_beam && zooms) ExpectBeam("kept", *projector_, before);
    if (document_->GetUndoSteps() > steps && dice_.OneIn(5)) {
      while (document_->GetUndoSteps() > steps) document_->DoUndo();
      Select(*projector_);
      ExpectBeam("undone", *projector_, before);
    }
  }

  std::vector<Action> Actions() {
    host::BaseObject& p = *projector_;
    const auto type = [&](CalcMode mode, double low, double high) {
      return [=, this] { Type(*projector_, mode, dice_.Between(low, high)); };
    };
    const auto set = [&](Param<double> param, double low, double high) {
      return [=, this] { Edit(*projector_, param, dice_.Between(low, high)); };
    };
    const auto toggle = [&](Param<bool> param) {
      return [=, this] { Edit(*projector_, param, !Get(Data(), param)); };
    };
    return {
        {"width", type(CalcMode::kWidth, 100, 3000)},
        {"distance", type(CalcMode::kDistance, 200, 4000)},
        {"pixel", type(CalcMode::kPixel, 1, 10)},
        {"lux", type(CalcMode::kLux, 50, 2000)},
        {"mode", [&] { SwitchMode(); }, true},
        {"ratio", set(PROJECTOR_THROW_RATIO, 0.3, 5)},
        {"manager", [&] { Change([&] { ApplyManagerEdit(&p, dice_.Between(100, 3000)); }); }},
        {"lock", toggle(PROJECTOR_LENS_LOCKED)},
        {"formulas", toggle(PROJECTOR_FORMULA_RANGE)},
        {"quad pixels", toggle(PROJECTOR_QUAD_PIXEL), true},
        {"free", toggle(PROJECTOR_FREE_FROM_TARGET), true},
        {"stack", toggle(STACK_ENABLED)},
        {"rows", [&] { Edit(p, STACK_ROWS, 1 + dice_.Below(4)); }},
        {"columns", [&] { Edit(p, STACK_COLUMNS, 1 + dice_.Below(3)); }},
        {"gap", set(STACK_GAP, 0, 150)},
        {"shift h", set(PROJECTOR_SHIFT_H, -1, 1)},
        {"shift v", set(PROJECTOR_SHIFT_V, -1.5, 1.5)},
        {"bank", set(PROJECTOR_BANK, -3, 3)},
        {"custom zoom", set(CUSTOM_THROW_RATIO_MAX, 0.3, 3)},
        {"custom travel", set(CUSTOM_SHIFT_DOWN, 0, 1)},
        {"model", [&] { PickFromMenu(PROJECTOR_MODEL); }},
        {"lens", [&] { PickFromMenu(PROJECTOR_LENS); }},
        {"frame", [&] { PickFromMenu(PROJECTOR_FRAME_CHOICE); }},
        {"accessory", [&] { PickFromMenu(PROJECTOR_ACCESSORY_CHOICE); }, true},
        {"panel", [&] { Change([&] { Reconfigure(); }); }},
        {"move", [&] { Change([&] { p.SetAbsPos(p.GetMg().off + dice_.Point(300)); }); }},
        {"turn", [&] { Change([&] { p.SetRelRot(dice_.Point(1)); }); }},
        {"reparent", [&] { Reparent(); }},
        {"drag a tool", [&] { DragTool(); }},
        {"drag the target", [&] { DragIcon(HudIcon::kLensShift); }},
        {"drag the body", [&] { DragFrom(PixelOf(Lens(p))); }},
        {"drag the gauge", [&] { DragGauge(); }},
    };
  }

  void Change(const std::function<void()>& change) {
    UndoStep step(*document_);
    step.Change(*projector_);
    change();
  }

  void SwitchMode() {
    CalcBlockData block = *Get(Data(), PROJECTOR_CALC_BLOCK);
    block.mode =
        dice_.Pick({CalcMode::kWidth, CalcMode::kDistance, CalcMode::kPixel, CalcMode::kLux});
    host::EditParameter(*document_, *projector_, PROJECTOR_CALC_BLOCK.id,
                        host::MakeCustomData(PROJECTOR_CALC_BLOCK.type, block));
  }

  void PickFromMenu(const Param<std::int32_t>& param) {
    if (IsCustom(Data())) return;
    host::Description description;
    host::ObjectDataOf(*projector_)->GetDDescription(*projector_, description);
    const host::BaseContainer menu =
        description.GetParameter(param.id)->GetContainer(host::DESC_CYCLE);
    const auto [id, label] = dice_.Pick(menu.Entries());
    Edit(*projector_, param, id);
  }

  // As the configuration panel does.
  void Reconfigure() {
    host::BaseContainer before = Data();
    host::BaseContainer& data = *projector_->GetDataInstance();
    const ProjectorRow model = AnyModel();
    Set(data, PROJECTOR_KIND, dice_.OneIn(5) ? ProjectorKind::kCustom : ProjectorKind::kDatabase);
    if (!IsCustom(data)) {
      Set(data, PROJECTOR_BRAND, model.IdBrand);
      Set(data, PROJECTOR_MODEL, model.IdProjector);
    }
    projector_->Message(MSG_PROJECTOR_RECONFIGURED, &before);
  }

  void Reparent() {
    const host::Matrix world = projector_->GetMg();
    host::BaseObject* parent = projector_->GetUp() == nullptr ? AddTurnedParent() : nullptr;
    document_->InsertObject(projector_->Remove(), parent);
    if (dice_.OneIn(2)) projector_->SetMg(world);
  }

  void DragFrom(Point2 from) { DragBy(from, {dice_.Between(-150, 150), dice_.Between(-80, 80)}); }

  void DragIcon(HudIcon icon) {
    const std::vector<Point2> places = IconPlaces(icon);
    if (!places.empty()) DragFrom(places.back());
  }

  void DragTool() { DragIcon(dice_.Pick(kInsetTools).icon); }

  void DragGauge() {
    const auto panel = State(*projector_).gauge.panel;
    const Point2 at = {dice_.Between(panel.x0, panel.x1), dice_.Between(panel.y0, panel.y1)};
    if (HandleAt(*projector_, at) == Handle::kRatioDrag) DragFrom(at);
  }

  static void ExpectBeam(const char* when, const host::BaseObject& projector,
                         const ProjectorCone& expected) {
    SCOPED_TRACE(when);
    const ProjectorCone cone = Cone(projector);
    EXPECT_AT(cone.world.off, expected.world.off, kSamePoint);
    EXPECT_CLOSE(cone.lumens, expected.lumens);
    for (int i = 0; i < 4; ++i) {
      EXPECT_AT(Corners(cone)[i], Corners(expected)[i], kRelativeTolerance * expected.sw);
    }
  }

  void ExpectFiguresFollow(const ProjectorCone& cone) const {
    const double distance = Length(Target(*projector_) - cone.world.off);
    EXPECT_AT(cone.world * host::Vector(0, 0, -distance), Target(*projector_), kSamePoint);
    EXPECT_AT(FindProjectorCamera(projector_->GetCache())->GetMg().off, cone.world.off, kSamePoint);
    EXPECT_CLOSE(cone.sw * cone.tr, distance);
    EXPECT_CLOSE(Get(Data(), PROJECTOR_TR_SCALE)->tr, cone.tr);

    const bool doubled =
        Record() != nullptr && Record()->HasQuadPixelDrive && Get(Data(), PROJECTOR_QUAD_PIXEL);
    const double pixel = 10 * cone.sw / MatrixSizeOf(Data(), Record()).width / (doubled ? 2 : 1);
    const double lux = cone.lumens / (cone.sw * cone.sw * cone.aspect / 1e4);
    const CalcBlockData& block = *Get(Data(), PROJECTOR_CALC_BLOCK);
    EXPECT_CLOSE(block.sw_cm, cone.sw);
    EXPECT_CLOSE(block.sh_cm, cone.sw * cone.aspect);
    EXPECT_CLOSE(block.l_cm, distance);
    EXPECT_CLOSE(block.pixel_mm, pixel);
    EXPECT_CLOSE(block.lux, lux);

    const auto shown = [&](const Param<host::String>& text) {
      return std::stod(Get(Data(), text).Utf8());
    };
    EXPECT_NEAR(shown(SUMMARY_WIDTH), cone.sw / 100, 0.0051);
    EXPECT_NEAR(shown(SUMMARY_DISTANCE), distance / 100, 0.0051);
    EXPECT_NEAR(shown(SUMMARY_PIXEL_SIZE), pixel, 0.0051);
    EXPECT_NEAR(shown(SUMMARY_LUX), lux, 0.51);
  }

  RatioSpan RatiosOfMountedLens() const {
    if (IsCustom(Data())) {
      return {Get(Data(), CUSTOM_THROW_RATIO_MIN), Get(Data(), CUSTOM_THROW_RATIO_MAX)};
    }
    const auto windows =
        SelectLensCandidates(Data(), MatrixSizeOf(Data(), Record()), FlooredWidth(Data()));
    const LensThrowWindow lens = *FindLensWindow(windows.value(), Record()->IdLens);
    if (Get(Data(), PROJECTOR_LENS_LOCKED) && !Get(Data(), PROJECTOR_FORMULA_RANGE)) {
      return {lens.commercial_min, lens.commercial_max};
    }
    const double slack = IsPointWindow(lens) ? kCoverTolerance : 0;
    return {lens.tr_min * (1 - slack), lens.tr_max * (1 + slack)};
  }

  void ExpectLensGivesRatio(double ratio) const {
    const RatioSpan span = RatiosOfMountedLens();
    EXPECT_CLOSE(ratio, std::clamp(ratio, span.low, span.high));
    EXPECT_EQ(Get(Data(), SUMMARY_STATUS).Utf8(), "Feasible");
    const std::string name = projector_->GetName().Utf8();
    EXPECT_NE(name.find(ProjectorListLabels(projector_).lens), std::string::npos) << name;
  }

  // A machine that does not is marked in the report.
  void ExpectEveryMachineReachesPicture(const ProjectorCone& cone) const {
    const ProjectorSnapshot rig = SnapshotProjectorForReport(projector_).value();
    const ShiftRegion zone = SlidePolygonForObject(Data(), Record());
    const auto on_screen = [&](Point2 shift) {
      return TransformDirection(cone.world, {-shift.x * cone.sw, shift.y * cone.sw, -cone.d_scr});
    };
    const host::Vector middle = cone.world.off + on_screen(StoredShift(Data()));
    for (const StackUnitSnapshot& unit : rig.units) {
      const Point2 shift = {unit.shift_h / 200, unit.shift_v / 200 * cone.aspect};
      EXPECT_TRUE(!rig.region_has_area || RectInsidePolygon(zone.polygon, EdgeRule::kInclusive,
                                                            shift, {0.499, 0.499 * cone.aspect}));
      if (!unit.has_residual) EXPECT_AT(unit.position + on_screen(shift), middle, 1e-3 * cone.sw);
    }
  }

  void ExpectStable(const ProjectorCone& cone) {
    projector_->SetDirty(host::DIRTYFLAGS_DATA);
    Settle();
    ExpectBeam("rebuilt", *projector_, cone);
    if (!dice_.OneIn(4)) return;
    ASSERT_TRUE(host::SaveDocument(*document_, folder_.Path() / "scene"));
    for (const auto& copy : {host::LoadDocument(folder_.Path() / "scene"), document_->GetClone()}) {
      copy->ExecutePasses();
      ExpectBeam("loaded or copied", *CollectSceneProjectors(copy.get()).at(0), cone);
    }
  }

  Dice dice_{0};
  ScratchFolder folder_;
  host::BaseObject* projector_ = nullptr;
};

TEST_F(Figures, FollowFromTheSceneAfterEveryEdit) {
  for (std::uint32_t seed = 0; seed < 6; ++seed) Play(seed, 40);
}

}  // namespace
}  // namespace kavel
