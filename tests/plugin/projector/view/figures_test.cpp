// Several projectors of every kind in the hands of a user who makes random gestures. A gesture
// changes only what it addresses, and undoing it restores that. A typed figure is met where a lens
// gives it, a copy takes its target along, and a rig's picture stays in place. What the user reads,
// the lights and the printed tables all follow from one beam. KAVEL_SEED plays other seeds.
#include <cstring>
#include <map>

#include "engine/beam/aim.h"
#include "engine/beam/projection_light.h"
#include "engine/placement/polygon.h"
#include "host/scene/light.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/scene_walk.h"
#include "plugin/projector/optics/optics_readers.h"
#include "plugin/report/scene_capture.h"
#include "tests/plugin/projector/view/gesture_scene.h"
#include "tests/plugin/projector/view/typed_figure.h"
#include "tests/support/printout.h"
#include "tests/support/scratch_folder.h"
#include "tests/support/seeds.h"

namespace kavel {
namespace {

// Keep this at 1000 or less: each gesture's dice are seeded with seed * 1000 + number, so gesture
// 1001 of seed 1 would repeat gesture 1 of seed 2.
constexpr int kGestures = 40;

// The tolerance is a share of the expected value, which therefore must be positive: a negative one
// could never pass. The macro evaluates it twice and still lets a message be appended with <<.
#define EXPECT_CLOSE(shown, expected) EXPECT_NEAR(shown, expected, (expected) * kRelativeTolerance)

double LuxOf(const ProjectorCone& cone) {
  // The width is in centimetres, so 1e4 turns the area into square metres. A width of 400 at 9/16
  // is 9 square metres, and 9000 lumens give 1000 lux.
  return cone.lumens / (cone.sw * cone.sw * cone.aspect / 1e4);
}

// Try makes one gesture and compares the scene with a snapshot from just before it. Moments that
// can be undone pile up in undoable_ until Undo takes them back, so checks that gesture again have
// to come before the moment is pushed.
class Figures : public GestureScene, public ::testing::WithParamInterface<std::uint32_t> {
 protected:
  void Try(const Gesture& gesture) {
    // Has to be taken before Make, since the checks below and a later Undo measure against it.
    const Moment before = {.undo_steps = document_->GetUndoSteps(),
                           .plans = PlansNow(),
                           .messages = Messages(),
                           .parent_is_placed = gesture.places_parent};
    const Addressed addressed = Make(gesture);
    // The gesture did not apply to this scene, so there is nothing to compare.
    if (!addressed) return;
    SCOPED_TRACE(History());
    // First the projectors that were not addressed, which must be as before. The checks after it
    // deal with what the gesture did to the addressed ones.
    ExpectPlans(before.plans, *addressed);
    if (last_.copied) ExpectSameAim(before.plans, *addressed->front());
    if (last_.typed) ExpectTypedFigure(before.plans, *addressed);
    if (last_.parent_way) ExpectCarried(before.plans, *addressed);
    if (last_.typed || last_.changed_rig) ExpectRigsKeepPicture(before, *addressed);
    for (const host::BaseObject* projector : All()) ExpectOneBeam(*projector);

    // This types more figures into the block. Their undo steps come on top of the gesture's own,
    // and undoing down to before.undo_steps takes them all back together.
    if (last_.typed && last_.typed->mode && dice_.OneIn(3)) ExpectSameWhenTypedAgain(*addressed);

    // A gesture that left no undo step has nothing to take back, so it is not remembered.
    if (document_->GetUndoSteps() > before.undo_steps) undoable_.push_back(before);
    while (!undoable_.empty() && dice_.OneIn(3)) Undo();
    if (dice_.OneIn(4)) ExpectSettled(*dice_.Pick(All()));
  }

 private:
  using Plans = std::map<std::uint64_t, Plan>;  // by GUID

  struct Moment {
    // The depth to which the document is undone to get back to this moment, however many steps the
    // gesture took.
    std::size_t undo_steps = 0;
    Plans plans;
    // Only compared with a later count, to tell whether the gesture brought up a message.
    std::size_t messages = 0;
    bool parent_is_placed = false;  // by the gesture that follows
  };

  static std::size_t Messages() { return host::ShownTexts(host::PromptKind::kMessage).size(); }

  static Plan PlanOf(const host::BaseObject& projector) {
    const ProjectorSettings* record = RecordsOf(&projector)->cache.Current();
    // A stored lens of 0 stands for "(auto)". It is noted even when there is no beam, because
    // ExpectPlans leaves such projectors out either way.
    const bool chooses_lens = record != nullptr && Get(projector.Data(), PROJECTOR_LENS) == 0;
    const std::optional<ProjectorCone> cone = ReadGeneratorLightSource(&projector);
    if (!cone) return {.chooses_lens = chooses_lens};
    return {.lens_place = cone->world.off,
            .target = Target(projector),
            .picture = Corners(*cone),
            .width = cone->sw,
            .lux = LuxOf(*cone),
            .stand = BodyPlace(projector),
            .off_stand = Get(projector.Data(), PROJECTOR_OFF_STAND),
            .lens = record != nullptr ? record->IdLens : 0,
            .chooses_lens = chooses_lens,
            .machines = SnapshotProjectorForReport(&projector)->units,
            .hold = RecordsOf(&projector)->hold.mode,
            .origin_at_lens = !RecordsOf(&projector)->hold.lens_anchor};
  }

  Plans PlansNow() const {
    Plans plans;
    // Keyed by GUID rather than pointer, so a plan can still be matched to its projector after an
    // undo.
    for (const host::BaseObject* each : All()) plans[each->GetGUID()] = PlanOf(*each);
    return plans;
  }

  void ExpectPlans(const Plans& expected, const Projectors& except = {}) const {
    for (host::BaseObject* projector : All()) {
      const auto plan = expected.find(projector->GetGUID());
      // A projector that the gesture or the undo brought in has no earlier plan and is passed
      // over, as are the excepted ones.
      if (plan == expected.end() || std::ranges::count(except, projector) > 0) continue;
      // With "(auto)", any later gesture may mount a lens.
      if (plan->second.chooses_lens) continue;
      EXPECT_EQ(Difference(plan->second, PlanOf(*projector)), "") << projector->GetName().Utf8();
    }
  }

  // The last gesture, or several before one evaluation; of these, one may place the parent.
  void Undo() {
    // The state that the undone gestures led to, read before any undo. It is needed only to
    // compare hold modes further down.
    const Plans after = PlansNow();
    Moment moment;
    bool parent_is_placed = false;
    // Joins further gestures to this undo with a chance of one in three each, but stops before a
    // second one that places the parent. The loop ends with the oldest moment, whose depth and
    // plans are the ones to get back to.
    do {
      moment = undoable_.back();
      undoable_.pop_back();
      Note("(undone)");
      parent_is_placed |= moment.parent_is_placed;
    } while (!undoable_.empty() && dice_.OneIn(3) &&
             !(parent_is_placed && undoable_.back().parent_is_placed));
    while (document_->GetUndoSteps() > moment.undo_steps) document_->DoUndo();
    host::EventAdd();
    Rest();
    SCOPED_TRACE(History());
    // Without a placed parent, the undo must restore every fixed plan in full.
    if (!parent_is_placed) return ExpectPlans(moment.plans);

    // A steep beam may have rolled. What went along with the parent depends on the hold mode.
    for (const host::BaseObject* projector : All()) {
      const Plan& plan = moment.plans.at(projector->GetGUID());
      const Plan now = PlanOf(*projector);
      const auto undone = after.find(projector->GetGUID());
      // Skips a projector that only this undo brought back, and one whose hold mode was not the
      // same before, after and now, since the mode decides what went along with the parent.
      if (undone == after.end() || undone->second.hold != plan.hold || now.hold != plan.hold) {
        continue;
      }
      const bool level = IsLevelAim(ToDreulDir(plan.target - plan.lens_place));
      // Only a level aim with a fixed lens is compared in full. For the others the aim alone is
      // compared, as roll or lens may rightly differ.
      EXPECT_EQ(level && !plan.chooses_lens ? Difference(plan, now) : AimDifference(plan, now), "")
          << projector->GetName().Utf8();
    }
    // The scene may now differ from the older plans in ways allowed above, so comparing with them
    // later would report false differences.
    undoable_.clear();
  }

  // A copy arrives with its target. A picture is level, so a tilted parent may have rolled it.
  void ExpectSameAim(const Plans& before, const host::BaseObject& copy) const {
    Plan original = before.at(last_.copied->original);
    // A free copy has the rotation that its original had below its parent.
    const bool free = Get(copy.Data(), PROJECTOR_FREE_FROM_TARGET);
    // An original with "(auto)" may have got another lens by now, so its figures are no measure
    // for the copy.
    if (original.chooses_lens || (free && last_.copied->from_distorted_parent)) return;
    const Plan now = PlanOf(copy);
    // The way leads from the original's place to the copy's. Lens and target both take it, while
    // width and illuminance are expected unchanged.
    original.lens_place = last_.copied->way * original.lens_place;
    original.target = last_.copied->way * original.target;
    EXPECT_EQ(AimDifference(original, now), "") << copy.GetName().Utf8();
    EXPECT_CLOSE(now.width, original.width);
    EXPECT_CLOSE(now.lux, original.lux);
  }

  void ExpectTypedFigure(const Plans& before, const Projectors& typed_into) const {
    // Only the distance mode takes a throw ratio.
    const CalcMode mode = last_.typed->mode.value_or(CalcMode::kDistance);
    for (const host::BaseObject* projector : typed_into) {
      const Plan& plan = before.at(projector->GetGUID());
      const Plan now = PlanOf(*projector);
      // Passes over a projector that had no beam to start from, or whose calculation mode is not
      // the one that the figure belongs to.
      if (!plan.HasBeam() || Get(projector->Data(), PROJECTOR_CALC_MODE) != mode) continue;
      ASSERT_TRUE(now.HasBeam()) << projector->GetName().Utf8();
      // The new lens may have pushed off the frame, which moves a rig's machines together.
      if (now.machines.back().offset != plan.machines.back().offset) continue;
      EXPECT_EQ(TypedFigureFault(*last_.typed, *projector, plan, now), "")
          << projector->GetName().Utf8();
    }
  }

  // Lens and target go where a wall below the same parent goes, so the picture stays on it.
  void ExpectCarried(const Plans& before, const Projectors& projectors) const {
    const host::Matrix& way = *last_.parent_way;
    // Unchanged axes mean that the parent was only shifted, neither turned nor scaled.
    const bool only_moved = Length(way.v1 - host::Vector(1, 0, 0)) < kParamTolerance &&
                            Length(way.v2 - host::Vector(0, 1, 0)) < kParamTolerance &&
                            Length(way.v3 - host::Vector(0, 0, 1)) < kParamTolerance;
    for (const host::BaseObject* projector : projectors) {
      Plan plan = before.at(projector->GetGUID());
      if (!plan.HasBeam() || Get(projector->Data(), PROJECTOR_FREE_FROM_TARGET)) continue;
      plan.lens_place = way * plan.lens_place;
      // A pure shift of a projector whose origin is at the lens moves the lens and leaves the
      // target: shifted by 100, only the lens place goes 100 further. In the other cases the
      // target goes along as well.
      if (!only_moved || !plan.origin_at_lens) plan.target = way * plan.target;
      EXPECT_EQ(AimDifference(plan, PlanOf(*projector)), "") << projector->GetName().Utf8();
    }
  }

  void ExpectSameWhenTypedAgain(const Projectors& projectors) {
    // Taken after the first typing, so it holds the result that the second typing of the same
    // figure must reach again.
    const Plans given = PlansNow();
    // The first round types some other figure and the second the original one: from 400 with a
    // factor of 0.5, it types 200 and then 400.
    for (const double factor : {dice_.Between(0.3, 3), 1.0}) {
      TypeIntoBlock(std::to_string(factor * std::stod(last_.typed_text)));
    }
    SCOPED_TRACE("typed again after another figure");
    for (const host::BaseObject* projector : projectors) {
      const Plan& plan = given.at(projector->GetGUID());
      const Plan now = PlanOf(*projector);
      // The screen of a free projector moves, and a typed distance moves the machine.
      const bool free = Get(projector->Data(), PROJECTOR_FREE_FROM_TARGET);
      if (!plan.stand || free || last_.typed->mode == CalcMode::kDistance) continue;
      const double moved = Length(*now.stand - *plan.stand);
      EXPECT_LE(moved, kSamePoint) << projector->GetName().Utf8();
      EXPECT_CLOSE(now.width, plan.width) << projector->GetName().Utf8();
    }
  }

  // Otherwise the report marks the machines that do not.
  static bool ReachesPicture(const Plan& plan) {
    return plan.HasBeam() && std::ranges::none_of(plan.machines, &StackUnitSnapshot::has_residual);
  }

  // The picture stays where one machine in the place of the lowest would show it: that one keeps
  // its shift. Where the others cannot follow, a message says so from 1 cm on.
  void ExpectRigsKeepPicture(const Moment& before, const Projectors& rigs) const {
    // One new message excuses all rigs of this gesture, as it is not matched to a rig.
    if (Messages() > before.messages) return;
    for (const host::BaseObject* rig : rigs) {
      const Plan& plan = before.plans.at(rig->GetGUID());
      const Plan now = PlanOf(*rig);
      // Looks at both states, because the gesture itself may have turned one machine into several
      // or back.
      const bool stacked = plan.machines.size() > 1 || now.machines.size() > 1;
      if (!stacked || !ReachesPicture(plan) || !ReachesPicture(now)) continue;
      const double half_height = Length(now.picture[0] - now.picture[3]) / 2;
      // Shift is in percent of half the picture's height. For a height of 225, a change of 0.5
      // moves the picture by about 0.56 cm and passes, while 2 moves it by 2.25 cm and fails.
      const double change = (now.machines[0].shift_v - plan.machines[0].shift_v) / 100;
      EXPECT_NEAR(change * half_height, 0, 1) << rig->GetName().Utf8();
    }
  }

  void ExpectOneBeam(const host::BaseObject& projector) const {
    const std::optional<ProjectorCone> cone = ReadGeneratorLightSource(&projector);
    if (!cone) return;
    SCOPED_TRACE(projector.GetName().Utf8());
    ReportScene scene = CaptureReportScene(*document_);
    // Leaves only this projector in the captured scene, so each printed machine belongs to it.
    std::erase_if(scene.projectors, [id = ProjectorCameraId(projector)](const auto& other) {
      return other.id != id;
    });
    const std::array<host::Vector, 4> picture = Corners(*cone);
    const std::vector<Hung> machines = Printout(scene).Machines();
    for (const Hung& machine : machines) ExpectPictureAt(picture, machine);
    // Where a machine misses the picture, its light need not fit the corners, so the lights are
    // not compared.
    if (std::ranges::any_of(machines, [](const auto& machine) { return machine.miss > 0; })) return;

    std::size_t lights = 0;
    for (const host::BaseObject& part : SceneWalk(projector.GetCache())) {
      if (part.GetType() != host::Olight) continue;
      ExpectJustContains(part, picture);
      ++lights;
    }
    // A lit projector has one light for each printed machine, an unlit one has none at all.
    EXPECT_EQ(lights, IsProjectorLit(&projector) ? machines.size() : 0);
  }

  static void ExpectJustContains(const host::BaseObject& light,
                                 const std::array<host::Vector, 4>& picture) {
    // In the light's own space the beam runs along z, so x / z is the tangent of a corner's
    // sideways angle. A corner at x = 200 and z = 400 gives 0.5, and the widest corner decides.
    const host::Matrix to_light = Inverse(light.GetMg());
    double tangent = 0;
    for (const host::Vector& corner : picture) {
      const host::Vector place = to_light * corner;
      tangent = std::max(tangent, std::abs(place.x) / place.z);
    }
    host::GeData angle;
    light.GetParameter(host::LIGHT_OUTER_ANGLE, angle);
    // The parameter is the full angle, hence the half. Dividing by the margin takes off what the
    // light's cone has beyond the picture.
    const double of_light = std::tan(angle.GetFloat() / 2) / ConeLimits().margin;
    EXPECT_NEAR(tangent, of_light, 0.01 * of_light) << "the light's cone";
  }

  const host::BaseContainer& Data() const { return projector_->Data(); }
  const ProjectorSettings* Record() const { return RecordsOf(projector_)->cache.Current(); }

  void ExpectFiguresFollow(const ProjectorCone& cone) const {
    const double distance = Length(Target(*projector_) - cone.world.off);
    // The beam looks along its own -z, so going the distance that way from the lens must end on
    // the target.
    EXPECT_AT(cone.world * host::Vector(0, 0, -distance), Target(*projector_), kSamePoint);
    EXPECT_AT(FindProjectorCamera(projector_->GetCache())->GetMg().off, cone.world.off, kSamePoint);
    // Width times throw ratio gives the distance: 400 at 1.5 is 600.
    EXPECT_CLOSE(cone.sw * cone.tr, distance);
    EXPECT_CLOSE(Get(Data(), PROJECTOR_TR_SCALE)->tr, cone.tr);

    const bool doubled =
        Record() != nullptr && Record()->HasQuadPixelDrive && Get(Data(), PROJECTOR_QUAD_PIXEL);
    // The factor 10 turns centimetres into millimetres. A width of 400 over 2000 columns makes
    // pixels of 2 mm, and the doubled drive halves that to 1 mm.
    const double pixel = 10 * cone.sw / MatrixSizeOf(Data(), Record()).width / (doubled ? 2 : 1);
    const double lux = LuxOf(cone);
    const CalcBlockData& block = *Get(Data(), PROJECTOR_CALC_BLOCK);
    EXPECT_CLOSE(block.sw_cm, cone.sw);
    EXPECT_CLOSE(block.sh_cm, cone.sw * cone.aspect);
    EXPECT_CLOSE(block.l_cm, distance);
    EXPECT_CLOSE(block.pixel_mm, pixel);
    EXPECT_CLOSE(block.lux, lux);

    const auto shown = [&](const Param<host::String>& text) {
      // std::stod stops at the first character that is not part of the number, so a unit behind it
      // does no harm.
      return std::stod(Get(Data(), text).Utf8());
    };
    // The summary is rounded for reading. The tolerances are half of the last digit shown, two
    // decimals here and whole lux below, plus a little for the conversion.
    EXPECT_NEAR(shown(SUMMARY_WIDTH), cone.sw / 100, 0.0051);
    EXPECT_NEAR(shown(SUMMARY_DISTANCE), distance / 100, 0.0051);
    EXPECT_NEAR(shown(SUMMARY_PIXEL_SIZE), pixel, 0.0051);
    EXPECT_NEAR(shown(SUMMARY_LUX), lux, 0.51);
  }

  void ExpectLensGivesRatio(const ProjectorCone& cone) const {
    const std::int32_t mounted = Record() != nullptr ? Record()->IdLens : 0;
    const std::vector<LensReach> lenses = LensesAt(*projector_, cone.d_scr);
    // The mounted lens has to be among those listed for this distance, as the result of the search
    // is used directly.
    const LensReach lens = *std::ranges::find(lenses, mounted, &LensReach::lens);
    // Clamping returns the ratio itself while it is in range, so the difference is zero. With a
    // range of 1.5 to 2.0 and a slack of 0.02 the limits are 1.47 and 2.04, and a ratio of 2.1 is
    // off by 0.06.
    EXPECT_NEAR(cone.tr,
                std::clamp(cone.tr, lens.ratios.low * (1 - lens.slack),
                           lens.ratios.high * (1 + lens.slack)),
                cone.tr * kSolvedRatioSlack);
    EXPECT_EQ(Get(Data(), SUMMARY_STATUS).Utf8(), "Feasible");
    // The object may have been given another name.
    const std::string name = Get(Data(), PROJECTOR_AUTO_NAME).Utf8();
    EXPECT_NE(name.find(ProjectorListLabels(projector_).lens), std::string::npos) << name;
  }

  // A machine that does not is marked in the report.
  void ExpectEveryMachineReachesPicture(const ProjectorCone& cone) const {
    const ProjectorSnapshot rig = SnapshotProjectorForReport(projector_).value();
    const ShiftRegion zone = SlidePolygonForObject(Data(), Record());
    // Turns a shift, given as a share of the picture's width, into the way from a lens to the
    // middle of its picture. The x is negated because the picture's right is towards -x in beam
    // space.
    const auto on_screen = [&](Point2 shift) {
      return TransformDirection(cone.world, {-shift.x * cone.sw, shift.y * cone.sw, -cone.d_scr});
    };
    const host::Vector middle = cone.world.off + on_screen(StoredShift(Data()));
    for (const StackUnitSnapshot& unit : rig.units) {
      // The report gives percent of half the width and half the height, so 100 is 0.5 across and
      // 0.5 * aspect up, both as shares of the width.
      const Point2 shift = {unit.shift_h / 200, unit.shift_v / 200 * cone.aspect};
      // The size stays just under one half, so that a picture lying exactly on the border does not
      // fail by rounding. Without an area there is no region to hold it to.
      EXPECT_TRUE(!rig.region_has_area || RectInsidePolygon(zone.polygon, EdgeRule::kInclusive,
                                                            shift, {0.499, 0.499 * cone.aspect}));
      if (unit.has_residual) continue;
      // From its own place and with its own shift, each machine must meet the common middle to
      // within a thousandth of the width, which is 0.4 for 400.
      EXPECT_AT(unit.position + on_screen(shift), middle, 1e-3 * cone.sw);
    }
  }

  // Selects and rebuilds the projector first.
  void ExpectSettled(host::BaseObject& projector) {
    SCOPED_TRACE("settled: " + projector.GetName().Utf8());
    projector_ = &Select(projector);
    const Plans plans = PlansNow();
    const std::optional<ProjectorCone> cone = ReadGeneratorLightSource(projector_);
    if (!cone) return;
    ExpectFiguresFollow(*cone);
    ExpectLensGivesRatio(*cone);
    ExpectEveryMachineReachesPicture(*cone);

    // Forces a rebuild although nothing was edited. The plans must come out the same, or each
    // evaluation would make the projector drift.
    projector.SetDirty(host::DIRTYFLAGS_DATA);
    Settle();
    ExpectPlans(plans);
    if (dice_.OneIn(4)) ExpectSameCopies();
  }

  void ExpectSameCopies() {
    SCOPED_TRACE("loaded or copied");
    ASSERT_TRUE(host::SaveDocument(*document_, folder_.Path() / "scene"));
    for (const auto& copy : {host::LoadDocument(folder_.Path() / "scene"), document_->GetClone()}) {
      // The copy has to be evaluated before its plans are read, since PlanOf relies on what the
      // evaluation leaves behind.
      copy->ExecutePasses();
      const Projectors originals = All();
      const Projectors copies = CollectSceneProjectors(copy.get());
      ASSERT_EQ(copies.size(), originals.size());
      // Originals and copies are paired by their position, so the collection must visit both
      // documents in the same order.
      for (std::size_t i = 0; i < copies.size(); ++i) {
        EXPECT_EQ(Difference(PlanOf(*originals[i]), PlanOf(*copies[i])), "")
            << originals[i]->GetName().Utf8();
      }
    }
  }

  ScratchFolder folder_;
  // Used as a stack with the latest gesture at the back.
  std::vector<Moment> undoable_;
  // Set by ExpectSettled, and null until then. Data, Record and the checks that use them must not
  // run earlier.
  host::BaseObject* projector_ = nullptr;
};

// KAVEL_GESTURES=",3,17," plays only these, to shorten a run that fails.
bool IsWanted(int number) {
  const char* wanted = std::getenv("KAVEL_GESTURES");
  // The commas on both sides keep 7 from matching within 17, which is why the list itself has to
  // start and end with one.
  return wanted == nullptr || std::strstr(wanted, ("," + std::to_string(number) + ",").c_str());
}

TEST_P(Figures, FollowFromTheSceneAfterEveryGesture) {
  Furnish(GetParam());
  // Stops after the first gesture that fails, so the noted history ends with the one to look at.
  for (int number = 1; number <= kGestures && !HasFailure(); ++number) {
    if (!IsWanted(number)) continue;
    // Fresh dice for each gesture make its choices independent of how many rolls came before, so
    // leaving gestures out by KAVEL_GESTURES does not change the dice of the others.
    dice_ = Dice(GetParam() * 1000 + number);
    Note("\n ", number);
    // The first gesture in the list gets an extra chance of one in four, on top of its share in
    // the even pick.
    Try(dice_.OneIn(4) ? AllGestures().front() : dice_.Pick(AllGestures()));
  }
}

INSTANTIATE_TEST_SUITE_P(, Figures, ::testing::ValuesIn(SeedsToPlay(6)));

}  // namespace
}  // namespace kavel
