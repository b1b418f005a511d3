// Map cameras, map tags and light keepers, as the hook keeps them in a running host.
#include <functional>
#include <numbers>
#include <random>

#include "host/system/faults.h"
#include "host/viewport/view_list.h"
#include "plugin/base/node_bits.h"
#include "plugin/interaction/receivers.h"
#include "tests/plugin/interaction/mapped_scene.h"

namespace kavel {
namespace {

constexpr host::Vector kInBeam = {0, 0, 600};
constexpr host::Vector kBesideBeam = {3000, 0, 600};

class CameraMappingTest : public MappedScene {
 protected:
  // Looks at direct children alone and keeps their order, which the tests rely on when they index
  // the result or compare it with a list.
  static std::vector<host::BaseObject*> MapCamerasOf(const host::BaseObject& projector) {
    std::vector<host::BaseObject*> cameras;
    for (auto* child = projector.GetDown(); child != nullptr; child = child->GetNext()) {
      if (IsMappingCamera(*child)) cameras.push_back(child);
    }
    return cameras;
  }

  static host::BaseObject* AddChild(host::BaseObject& parent, std::int32_t type, const char* name) {
    host::BaseObject* child = parent.InsertLast(host::BaseObject::Alloc(type));
    child->SetName(name);
    return child;
  }

  // The box test, worked out from the projector's cone instead of its cameras.
  static bool InBeam(const host::BaseObject& projector, const host::BaseObject& box) {
    const ProjectorCone cone = Cone(projector);
    // Half the beam's width for each unit of depth, with a margin of 0.02 over the half picture.
    // The shift widens both sides alike: with tr = 2 and h = 0.3 it is 0.82 / 2 = 0.41, so the
    // limit at depth 500 is 205.
    const double x = (0.52 + std::abs(cone.h)) / cone.tr;
    const double y = (0.52 * cone.aspect + std::abs(cone.v)) / cone.tr;
    const host::Matrix to_beam = Inverse(cone.world) * box.GetMg();
    // One entry for each plane of the beam, set once some corner lies on its inner side. A box is
    // ruled out only if all eight corners lie outside the same plane, so one that passes close to
    // an edge of the beam can still count.
    std::array<bool, 5> some_inside = {};
    for (int i = 0; i < 8; ++i) {
      // The three low bits of i choose the signs: i = 5 gives (1, -1, 1). The corners are taken
      // around the object's origin, so the box must be centred there.
      const host::Vector signs(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1);
      const host::Vector p = to_beam * Scaled(signs, box.GetRad());
      // The beam runs along the negative z axis of the cone's own space.
      const double depth = -p.z;
      const std::array inside = {depth > 0, p.x >= -x * depth, p.x <= x * depth, p.y >= -y * depth,
                                 p.y <= y * depth};
      for (std::size_t k = 0; k < inside.size(); ++k) some_inside[k] |= inside[k];
    }
    return std::ranges::count(some_inside, false) == 0;
  }

  // Returns the number of tags.
  int ExpectExactTags() const {
    // Goes over all objects of the scene and not just the cubes. Other objects are expected to
    // have no projectors on them, so a stray tag on one fails as well.
    int tags = 0;
    for (const host::BaseObject& object : SceneWalk(*document_)) {
      Objects expected;
      for (const host::BaseObject* projector : CollectSceneProjectors(document_)) {
        // A lit projector whose box is not suppressed is left out, since it throws its picture
        // with its real light instead of a tag.
        if (object.GetType() == host::Ocube && IsProjectorLit(projector) &&
            ProjectionBoxSuppressed(projector) && InBeam(*projector, object)) {
          expected.push_back(projector);
        }
      }
      // Vectors compare in order, so the expected pointers are sorted by address to match the
      // order of ProjectorsOn.
      std::ranges::sort(expected);
      EXPECT_EQ(ProjectorsOn(object), expected);
      tags += static_cast<int>(expected.size());
    }
    return tags;
  }

  // One thing that a user might do to a box or a projector.
  void EditAtRandom(std::mt19937& random) {
    // Gives 0 to count - 1, so count must not be zero.
    const auto below = [&](std::size_t count) { return random() % count; };
    // Gives -reach to +reach in 2001 even steps: a draw of 500 becomes (0.5 - 1) * reach, half the
    // reach to the negative side.
    const auto around = [&](double reach) { return (below(2001) / 1000.0 - 1) * reach; };
    std::vector<host::BaseObject*> objects = CollectSceneProjectors(document_);
    // One time in three the choice is among projectors alone, if there are some. Otherwise the
    // cubes join the list, where they would mostly outnumber the projectors.
    if (objects.empty() || below(3) > 0) {
      for (host::BaseObject& object : SceneWalk(*document_)) {
        if (object.GetType() == host::Ocube) objects.push_back(&object);
      }
    }
    host::BaseObject& object = *objects[below(objects.size())];
    switch (below(8)) {
      case 0:
        document_->SetActiveObject(&object);
        host::DeleteSelection(*document_);
        break;
      case 1:
        document_->SetActiveObject(&object);
        host::DuplicateSelection(*document_);
        break;
      case 2:
      case 3:
        // Stops at the steps of the set-up, so that undoing never takes away the boxes and
        // projectors the test began with. Two of the eight draws end here.
        if (document_->GetUndoSteps() > setup_steps_) document_->DoUndo();
        break;
      case 4:
        if (IsProjector(&object)) SetProjectorFlag(&object, MANAGER_LAMP, below(3) > 0);
        break;
      default:
        // The undo step has to be added before the change, while the object still has its old
        // state. Draws 5 to 7 come here; they leave projectors at z = 0 and put boxes at z = 100
        // to 900, partly in and partly out of the beams.
        document_->AddUndo(host::UndoKind::kChange, &object);
        object.SetRelPos({around(300), around(150), IsProjector(&object) ? 0 : 500 + around(400)});
        if (!IsProjector(&object)) object.SetRelRot({around(3), around(3), 0});
    }
    host::EventAdd();
  }

  // The number of undo steps once the scene is set up, below which EditAtRandom does not undo. It
  // must be stored after the last object is added.
  std::size_t setup_steps_ = 0;
};

// The parameter says whether the host evaluates the scene on a worker thread instead of the main
// thread.
class RandomEdits : public CameraMappingTest, public testing::WithParamInterface<bool> {};

TEST_P(RandomEdits, LeaveExactlyTheReceiversInEachBeamTagged) {
  // With a single light keeper the other lit projectors must throw their pictures through tags,
  // which gives the test something to compare.
  Prefer(PREFS_LIGHT_KEEPER_COUNT, 1);
  for (int i = 0; i < 3; ++i) {
    host::BaseObject& projector = AddProjector();
    // The shifts are 0, 0.3 and 0.6 and the banks 0, 0.4 and 0.8, so the beams differ in outline
    // and in roll and a mix-up between projectors shows.
    Edit(projector, PROJECTOR_SHIFT_V, 0.3 * i);
    Edit(projector, PROJECTOR_BANK, 0.4 * i);
  }
  for (int i = 0; i < 12; ++i) AddBox({80.0 * i - 400, 0, 500}, {60, 30, 10});
  setup_steps_ = document_->GetUndoSteps();
  host::EvaluateOnWorker(GetParam());
  host::ForbidChangesOffMain(true);

  // A fixed seed makes a failing round come back on the next run. The standard lays down the
  // numbers of mt19937 but not those of its distributions, which is a reason to take plain
  // remainders in EditAtRandom.
  std::mt19937 random(7);
  int tags = 0;
  for (int round = 0; round < 80 && !HasFailure(); ++round) {
    SCOPED_TRACE(round);
    // Some edits come while jobs still wait and tags are still held.
    for (int edit = 0; edit < 3; ++edit) {
      EditAtRandom(random);
      // Between none and three turns of the loop follow an edit, so the next one may meet a job
      // that is waiting, half done or finished.
      for (unsigned turns = random() % 4; turns > 0; --turns) host::RunTurn();
    }
    Settle();
    tags += ExpectExactTags();
    ExpectRest();
  }
  // Comparing empty lists would pass too, so this makes sure that the rounds really had tags to
  // compare.
  EXPECT_GT(tags, 100);
  // The setting belongs to the host and would outlast this test. A failed expectation ends the
  // loop through HasFailure and does not leave the function, so this line is still reached.
  host::ForbidChangesOffMain(false);
}

INSTANTIATE_TEST_SUITE_P(OnMainThreadAndWorker, RandomEdits, testing::Bool());

TEST_F(CameraMappingTest, TagComesAfterTheUsersAndFollowsSlideAndAspect) {
  host::BaseObject& wall = AddBox(kInBeam);
  // The user's own tag is there before the projector is added. The map tag must come after it, and
  // the order of the two is checked below.
  const host::BaseTag* own = wall.MakeTag(host::Ttexture);
  host::BaseObject& projector = AddProjector(400, 200);
  ASSERT_EQ(MapCamerasOf(projector).size(), 1);
  const host::BaseObject* camera = MapCamerasOf(projector)[0];
  EXPECT_EQ(camera->GetName(), "BC_MapCamera");
  ASSERT_EQ(wall.GetFirstTag(), own);
  const auto* tag = static_cast<const host::TextureTag*>(own->GetNext());
  ASSERT_NE(tag, nullptr);
  // The element type is spelled out because a camera and a tag have different pointer types, from
  // which no common one would be deduced.
  for (const host::BaseList2D* node : std::array<const host::BaseList2D*, 2>{camera, tag}) {
    EXPECT_TRUE(node->GetNBit(NBIT_UNLISTED) && node->GetNBit(NBIT_EDITOR_HIDE));
  }
  EXPECT_EQ(tag->Data().GetFloat(host::TEXTURETAG_CAMERA_ASPECT), 2);

  // With the material gone, the next edit has to supply a new one as well as the new aspect, which
  // goes from 400 / 200 = 2 to 400 / 400 = 1.
  tag->GetMaterial()->Remove();
  Edit(projector, CUSTOM_MATRIX_HEIGHT, 400);
  EXPECT_EQ(tag->Data().GetFloat(host::TEXTURETAG_CAMERA_ASPECT), 1);
  ASSERT_NE(tag->GetMaterial(), nullptr);
  EXPECT_EQ(host::BaseLink(tag->GetMaterial()), Get(projector.Data(), PROJECTOR_SLIDE_MATERIAL));
}

TEST_F(CameraMappingTest, TagOutlastsAMovingBeamUntilItRests) {
  host::BaseObject& projector = AddProjector();
  Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
  const host::BaseObject& wall = AddBox(kInBeam);
  // Runs one pass and one turn of the loop. Settle would carry on until nothing is left to do, and
  // the held tag would be gone before it could be seen.
  const auto rebuild = [&] {
    document_->ExecutePasses();
    host::RunTurn();
  };
  // The wall stays at x = 0, so each of these places has the beam well beside it. The tag stays on
  // because the projector has moved since the pass before.
  for (const double x : {3000, 3100, 3200}) {
    projector.SetRelPos({x, 0, 0});
    rebuild();
    EXPECT_EQ(ProjectorsOn(wall).size(), 1);
  }
  // The first pass without movement still holds the tag and the second lets it go.
  rebuild();
  EXPECT_EQ(ProjectorsOn(wall).size(), 1);
  rebuild();
  EXPECT_EQ(ProjectorsOn(wall).size(), 0);

  // The same, but the projector is deleted while the tag is held.
  projector.SetRelPos({});
  Settle();
  projector.SetRelPos({3000, 0, 0});
  rebuild();
  ASSERT_EQ(ProjectorsOn(wall).size(), 1);
  projector.Remove();
  Settle();
  EXPECT_EQ(CountMarked(), 0);
}

TEST_F(CameraMappingTest, ReceiverThatStopsBeingOneLosesItsTag) {
  host::BaseObject& projector = AddProjector();
  host::BaseObject& wall = AddBox(kInBeam);
  ASSERT_EQ(ProjectorsOn(wall).size(), 1);
  // Remove hands over the ownership that InsertLast takes. Below the projector itself the box no
  // longer counts as a receiver.
  projector.InsertLast(wall.Remove());
  Settle();
  EXPECT_EQ(ProjectorsOn(wall).size(), 0);
}

TEST_F(CameraMappingTest, HiddenOrDisabledProjectorKeepsItsCameraAndThrowsNoPicture) {
  host::BaseObject& parent = *document_->InsertObject(host::BaseObject::Alloc(host::Onull));
  host::BaseObject& projector = AddCustom(&parent);
  const host::BaseObject& wall = AddBox(kInBeam);
  // Each call also checks that the map camera is still there, whichever way the projector was
  // switched off.
  const auto throws_picture = [&] {
    Settle();
    EXPECT_EQ(MapCamerasOf(projector).size(), 1);
    return ProjectorsOn(wall) == Objects{&projector};
  };
  parent.SetEditorMode(host::MODE_OFF);
  EXPECT_TRUE(throws_picture()) << "renders show it";
  // The parent already hides it in the editor, so now neither the editor nor a render shows it.
  // One of the two is enough for a picture, as the steps before and after this one show.
  projector.SetRenderMode(host::MODE_OFF);
  EXPECT_FALSE(throws_picture());
  projector.SetEditorMode(host::MODE_ON);
  EXPECT_TRUE(throws_picture());
  // Switching off the object itself stops the picture even though the editor would show it.
  projector.SetDeformMode(false);
  EXPECT_FALSE(throws_picture());
  projector.SetDeformMode(true);
  EXPECT_TRUE(throws_picture());
}

TEST_F(CameraMappingTest, StackHasOneCameraAndOneTagForEachMachine) {
  host::BaseObject& projector = AddModel("H20");
  // Wide enough to catch the pictures of both machines in the stack.
  const host::BaseObject& wall = AddBox(kInBeam, {2000, 2000, 2});
  Edit(projector, STACK_ENABLED, true);
  Edit(projector, STACK_ROWS, 2);
  const std::vector<host::BaseObject*> cameras = MapCamerasOf(projector);
  ASSERT_EQ(cameras.size(), 2);
  EXPECT_EQ(cameras[0]->GetName(), "BC_MapCamera_Unit");
  EXPECT_NE(cameras[0]->GetMg().off, cameras[1]->GetMg().off);
  // Round brackets make a list that holds the projector twice, one entry for each tag. Braces, as
  // used further down, make a list of the single projector.
  EXPECT_EQ(ProjectorsOn(wall), Objects(2, &projector));

  Edit(projector, STACK_ENABLED, false);
  EXPECT_EQ(MapCamerasOf(projector).size(), 1);
  EXPECT_EQ(ProjectorsOn(wall), Objects{&projector});
}

TEST_F(CameraMappingTest, AdoptsAnOldCameraAndDeletesOnlyItsOwnSpares) {
  host::BaseObject& projector = AddProjector();
  // The projector's own camera makes way for four children: the first camera with the right name
  // is adopted, the second is deleted as a spare, and the camera with another name and the null
  // object are left alone.
  MapCamerasOf(projector)[0]->Remove();
  host::BaseObject* old = AddChild(projector, host::Ocamera, "BC_MapCamera");
  // Links are kept in place of pointers because Settle may delete these objects, and a link then
  // yields null.
  const host::BaseLink spare(AddChild(projector, host::Ocamera, "BC_MapCamera"));
  const host::BaseLink camera(AddChild(projector, host::Ocamera, "BC_MapCamera_Unit"));
  const host::BaseLink null(AddChild(projector, host::Onull, "BC_MapCamera"));
  Settle();
  EXPECT_EQ(MapCamerasOf(projector), std::vector{old});
  EXPECT_LT(Length(old->GetMg().off - Cone(projector).world.off), 1e-4);
  EXPECT_EQ(spare.GetLink(document_), nullptr);
  EXPECT_NE(camera.GetLink(document_), nullptr);
  EXPECT_NE(null.GetLink(document_), nullptr);
}

TEST_F(CameraMappingTest, SwitchedOffLeavesNothingMarkedAndAllThatIsTheUsers) {
  host::BaseObject& projector = AddProjector();
  Edit(projector, PROJECTOR_BANK, 0.5);
  host::BaseObject& wall = AddBox(kInBeam);
  host::BaseObject& deleted = AddBox(kInBeam);
  const host::BaseTag* own = wall.MakeTag(host::Ttexture);
  // Something of the user's hangs below the map camera, which is about to be deleted. It must move
  // up to the projector and keep its place in the world.
  host::BaseObject* rider = MapCamerasOf(projector)[0]->InsertLast(wall.GetClone());
  const host::BaseLink link(rider);
  const host::Vector place = rider->GetMg().off;
  // Deleted while mapping is still on, so the undo further down brings back a box from that time,
  // and what was marked on it has to be cleaned up then.
  document_->DeleteObject(&deleted);

  Prefer(PREFS_CAMERA_MAPPING, false);
  EXPECT_EQ(CountMarked(), 0);
  EXPECT_EQ(wall.GetFirstTag(), own);
  ASSERT_NE(link.GetLink(document_), nullptr);
  EXPECT_EQ(rider->GetUp(), &projector);
  EXPECT_LT(Length(rider->GetMg().off - place), 1e-9);
  // With mapping off, a pass must not queue a job.
  document_->ExecutePasses();
  EXPECT_EQ(host::GetLoopState().jobs, 0);

  // Puts the same object back, which is why the reference can still be used.
  document_->DoUndo();
  Settle();
  EXPECT_EQ(CountMarked(), 0);
  Prefer(PREFS_CAMERA_MAPPING, true);
  EXPECT_EQ(ProjectorsOn(deleted), Objects{&projector});
}

TEST_F(CameraMappingTest, LastSelectedKeepTheirLightsAndFineTransparencyIsTurnedOff) {
  Prefer(PREFS_LIGHT_KEEPER_COUNT, 2);
  const host::BaseObject& wall = AddBox(kInBeam);
  const std::array projectors = {&AddProjector(), &AddProjector(), &AddProjector()};
  host::BaseDraw& other = *document_->Views().Add();
  const auto fine = [&] { return other.Data().GetInt32(host::VIEW_FINE_TRANSPARENCY); };
  other.SetParameter(host::VIEW_FINE_TRANSPARENCY, 1);
  // Makes the first view the active one, so the option is shown to be turned off in a view that is
  // not active.
  document_->Views().SetActive(document_->GetBaseDraw(0));
  Settle();
  EXPECT_EQ(fine(), 1);

  for (host::BaseObject* projector : projectors) {
    // Set again before each selection, so each one has to turn it off anew. The message is still
    // expected just once.
    other.SetParameter(host::VIEW_FINE_TRANSPARENCY, 1);
    Select(projector);
    EXPECT_EQ(fine(), 0);
  }
  EXPECT_EQ(CountPrinted("Projector: \"High Quality Transparency\" turned off"), 1);
  // The three were selected in order, so the last two keep their lights and the first throws its
  // picture through a tag. Selecting nothing does not change that ranking.
  Select(nullptr);
  EXPECT_EQ(ProjectorsOn(wall), Objects{projectors[0]});
  // The first becomes the latest, which pushes out the second: the keepers are now the third and
  // the first. With a count of 0 no light is kept, and all three need tags.
  Select(projectors[0]);
  EXPECT_EQ(ProjectorsOn(wall), Objects{projectors[1]});
  Prefer(PREFS_LIGHT_KEEPER_COUNT, 0);
  EXPECT_EQ(ProjectorsOn(wall).size(), 3);
}

TEST_F(CameraMappingTest, ProjectorThatDoesNotShineLeavesItsRealLightToTheNext) {
  Prefer(PREFS_LIGHT_KEEPER_COUNT, 1);
  host::BaseObject& earlier = AddProjector();
  host::BaseObject& last = AddProjector();
  Select(&earlier);
  Select(&last);
  // Also checks that exactly one of the two keeps its light, so a moment with none or both fails
  // before the answer is used.
  const auto keeper = [&] {
    Settle();
    EXPECT_NE(Get(earlier.Data(), PROJECTOR_KEEPS_LIGHT), Get(last.Data(), PROJECTOR_KEEPS_LIGHT));
    return Get(last.Data(), PROJECTOR_KEEPS_LIGHT) ? &last : &earlier;
  };
  // Both modes have to change, since a projector that only the editor or only a render shows still
  // shines.
  const auto show = [&](bool on) {
    last.SetEditorMode(on ? host::MODE_ON : host::MODE_OFF);
    last.SetRenderMode(on ? host::MODE_ON : host::MODE_OFF);
  };
  // Each entry makes the last projector shine for true and stop for false. Solo is the other way
  // round: it is set on the earlier projector and so darkens the last one.
  const std::function<void(bool)> switches[] = {[&](bool on) { Edit(last, MANAGER_ACTIVE, on); },
                                                [&](bool on) { Edit(last, MANAGER_LAMP, on); },
                                                [&](bool on) { Edit(earlier, MANAGER_SOLO, !on); },
                                                [&](bool on) { last.SetDeformMode(on); }, show};
  for (const auto& turn : switches) {
    // The loop variable refers to the element itself, so the difference of addresses is its index.
    SCOPED_TRACE(&turn - switches);
    turn(false);
    EXPECT_EQ(keeper(), &earlier);
    turn(true);
    EXPECT_EQ(keeper(), &last);
  }
}

TEST_F(CameraMappingTest, WhatCannotBeMadeIsTriedAgain) {
  const host::BaseObject& projector = AddProjector();
  const struct {
    host::Fault fault;
    std::int32_t type;
  } cases[] = {{host::Fault::kAllocation, host::Ocamera},
               {host::Fault::kAllocation, host::Ttexture},
               {host::Fault::kClone, host::Ttexture},
               {host::Fault::kJob, host::kAnyType}};
  // While the fault lasts, the map camera is removed and a new wall comes into the beam. Once it
  // is over, Settle has to finish the work with no further edit. The next case relies on this, as
  // it takes the new camera from the list.
  for (const auto& [fault, type] : cases) {
    host::MakeFail(fault, type, host::kAlways);
    MapCamerasOf(projector)[0]->Remove();
    const host::BaseObject& wall = AddBox(kInBeam);
    EXPECT_EQ(ProjectorsOn(wall).size(), 0);
    host::MakeNothingFail();
    Settle();
    EXPECT_EQ(ProjectorsOn(wall), Objects{&projector});
  }
}

TEST_F(CameraMappingTest, ComesToRestUnderAParentScaledToNothing) {
  host::BaseObject& parent = *document_->InsertObject(host::BaseObject::Alloc(host::Onull));
  AddCustom(&parent);
  AddBox(kInBeam);
  // All three axes are zero, so the matrix has no inverse and nothing below the parent has a size.
  parent.SetMl({{10, 20, 30}, {}, {}, {}});
  EXPECT_NO_THROW(Settle());
}

TEST_F(CameraMappingTest, CornersKeepTheirOrientationOnlyAroundOneShape) {
  // The middle value, x + y, tells a turned box from an upright one with the same extent. Corners
  // are in metres with z upwards, while the host uses centimetres with y upwards.
  const auto reach = [](const host::BaseObject& object) {
    host::Vector farthest;
    for (const Vector3D& corner : ObjectCorners(object)) {
      farthest = Max(farthest, {corner.x, corner.x + corner.y, corner.z});
    }
    return farthest;
  };
  host::BaseObject& box = AddBox({}, host::Vector(200));
  // A half size of 1 m turned by 45 degrees puts the corners at (1.41, 0) and (0, 1.41) in plan,
  // so x + y reaches the root of 2. An upright box around it would reach twice that, the root of
  // 8.
  box.SetRelRot({std::numbers::pi / 4, 0, 0});
  EXPECT_LT(Length(reach(box) - host::Vector(std::sqrt(2), std::sqrt(2), 1)), 1e-9);

  host::Owned<host::BaseObject> shapes = box.GetCache()->GetClone();
  // A second shape 1 m higher raises the top from 1 to 2. With two shapes the corners are those of
  // an upright box around both, hence the root of 8.
  shapes->InsertLast(box.GetCache()->GetClone())->SetRelPos({0, 100, 0});
  host::BaseObject* input = shapes->InsertLast(box.GetCache()->GetClone());
  input->SetRelPos({0, 900, 0});
  // Marks the shape as a mere input, which must not count. At a height of 9 m it would otherwise
  // raise the top to 10.
  input->SetBit(host::BIT_CONTROLOBJECT);
  box.SetDeformCache(std::move(shapes));
  EXPECT_LT(Length(reach(box) - host::Vector(std::sqrt(2), std::sqrt(8), 2)), 1e-9);

  // A box without size has all its corners at its middle: (3000, 0, 600) in the host becomes (30,
  // 6, 0).
  EXPECT_EQ(ObjectCorners(AddBox(kBesideBeam, {}))[5], (Vector3D{30, 6, 0}));
}

}  // namespace
}  // namespace kavel
