// Which objects a projector builds, and when it builds them again.
#include <algorithm>
#include <cmath>

#include "engine/placement/choice_ids.h"
#include "host/system/faults.h"
#include "plugin/base/node_bits.h"
#include "plugin/base/part_objects.h"
#include "tests/plugin/projector/scene/built_scene.h"

namespace kavel {
namespace {

// Parts are compared by name and order, because other tests and the projector's own structure
// reach some of them by position.
class Hierarchy : public BuiltScene {
 protected:
  // The materials of the object's texture tags, each as "material" or "material@selection".
  static Names MaterialsOf(const host::BaseObject* object) {
    Names names;
    for (host::BaseTag* tag = object->GetFirstTag(); tag != nullptr; tag = tag->GetNext()) {
      if (tag->GetType() != host::Ttexture) continue;
      const std::string selection = tag->Data().GetString(host::TEXTURETAG_RESTRICTION).Utf8();
      names.push_back(static_cast<host::TextureTag*>(tag)->GetMaterial()->GetName().Utf8() +
                      (selection.empty() ? "" : "@" + selection));
    }
    return names;
  }

  // Frames and accessories come from the same table, and parameters hold choice ids, not database
  // ids. An unknown label throws, so a changed catalogue stops the test instead of quietly
  // building without the part.
  static std::int32_t Accessory(std::string_view label) {
    for (const AccessoryRow& row : GetProjectorDatabase()->Accessories()) {
      if (row.Label == label) return ChoiceIdFromDatabaseId(row.IdAccessory);
    }
    throw std::invalid_argument("no such accessory");
  }

  host::BaseObject& AddFramedModel() {
    host::BaseObject& projector = AddModel("H20", "NG-14");
    Edit(projector, PROJECTOR_FRAME_CHOICE, Accessory("Hall frame A6"));
    Edit(projector, PROJECTOR_ACCESSORY_CHOICE, Accessory("Dust filter A6"));
    return projector;
  }
};

TEST_F(Hierarchy, ACustomProjectorHasItsLensExitAtTheOrigin) {
  host::BaseObject& projector = AddCustom();
  // Under camera mapping there is neither gate nor light, just the camera and the machine itself.
  EXPECT_EQ(ChildrenOf(projector.GetCache()), (Names{"ProjectorCamera", "Lens", "Body (Custom)"}));

  KeepLightsOf(projector);
  Store(projector, PROJECTOR_FRAME_CHOICE, kCustomFrameChoice);
  Store(projector, CUSTOM_FRAME_WIDTH, 120);
  // A height of 0 is not usable and is replaced when the frame is built, here by 48, while the
  // stored width of 120 is kept.
  Store(projector, CUSTOM_FRAME_HEIGHT, 0);
  Store(projector, CUSTOM_LENS_OFFSET_X, 20);
  Settle();
  EXPECT_EQ(ChildrenOf(projector.GetCache()),
            (Names{"ProjectorCamera", "Custom_OpenBox", "ProjectionLight", "Chassis (Custom)",
                   "Lens", "Body (Custom)"}));
  // The lens protrudes by 15 cm from a body that is 110 cm deep.
  EXPECT_LT(Length(Part(projector, "Body (Custom)")->GetMl().off - host::Vector(-20, 0, 15)), 1e-9);
  const host::BaseObject* frame = Part(projector, "Chassis (Custom)");
  // The frame is centred on the body's depth: 15 + 110 / 2 = 70. Both parts move by -20, so the
  // lens exit stays at the origin although the lens sits 20 off the middle.
  EXPECT_LT(Length(frame->GetMl().off - host::Vector(-20, 0, 70)), 1e-9);
  EXPECT_EQ(Get(*frame, FRAME_WIDTH), 120);
  EXPECT_DOUBLE_EQ(Get(*frame, FRAME_HEIGHT), 48);
}

TEST_F(Hierarchy, ACatalogueProjectorHasItsFrameAndAccessories) {
  UseLights();
  host::BaseObject& projector = AddFramedModel();
  EXPECT_EQ(ChildrenOf(projector.GetCache()),
            (Names{"ProjectorCamera", "Projection", "ProjectionLight", "Lens", "Body", "Chassis",
                   "Accessories"}));
  EXPECT_EQ(ChildrenOf(Part(projector, "Accessories")), Names{"Dust filter A6"});
  for (const char* name : {"Body", "Chassis", "Dust filter A6"}) {
    EXPECT_EQ(MaterialsOf(Part(projector, name)).size(), 1u) << name;
  }
  // The slide's material is limited to the selection "diapo", so the rest of the gate does not
  // show the picture.
  EXPECT_EQ(MaterialsOf(Part(projector, "Projection")),
            Names{"Diapositive_" + projector.GetName().Utf8() + "@diapo"});
  for (const char* name : {"ProjectorCamera", "ProjectionLight"}) {
    EXPECT_TRUE(Part(projector, name)->GetNBit(NBIT_EDITOR_HIDE)) << name;
  }
}

TEST_F(Hierarchy, AStackCopiesEveryPartAndLightsNoneOfItsBodies) {
  UseLights();
  host::BaseObject& projector = AddFramedModel();
  // A single projector has one marked null, a stack one for each unit.
  EXPECT_EQ(CountMarkedNulls(&projector), 1);
  Edit(projector, STACK_ENABLED, true);

  EXPECT_EQ(CountMarkedNulls(&projector), 2);
  EXPECT_EQ(ChildrenOf(projector.GetCache()),
            (Names{"ProjectorCamera", "Stack Unit 0.0", "Stack Unit 1.0"}));
  const host::BaseObject* upper = Part(projector, "Stack Unit 1.0");
  EXPECT_EQ(ChildrenOf(upper),
            (Names{"Projection", "ProjectionLight", "Stack Body 1.0", "Stack Lens 1.0",
                   "Stack Chassis 1.0", "Stack Accessories 1.0"}));
  // The catalogue frame sets the distance from one unit to the next, 37 here.
  EXPECT_NEAR(upper->GetMg().off.y - Part(projector, "Stack Unit 0.0")->GetMg().off.y, 37, 1e-6);

  // The light is the second child, after the gate. Its list names the bodies and lenses of both
  // units, since a machine's beam starts right beside its neighbour.
  const host::InExcludeData unlit(
      upper->GetDown()->GetNext()->Data().GetData(host::LIGHT_EXCLUSION_LIST));
  Names excluded;
  for (int i = 0; i < unlit.GetObjectCount(); ++i) {
    excluded.push_back(unlit.GetObject(i)->GetName().Utf8());
  }
  EXPECT_EQ(excluded,
            (Names{"Stack Body 0.0", "Stack Lens 0.0", "Stack Body 1.0", "Stack Lens 1.0"}));
}

TEST_F(Hierarchy, TheGlassGlowsInTheProjectorsOwnMaterialWhileTheLampIsOn) {
  UseLights();
  for (host::BaseObject* projector : {&AddCustom(), &AddModel("H20", "NG-14")}) {
    // The trailing "@" matches the whole material name and demands a selection, so a material with
    // a longer name does not count.
    const std::string own =
        Get(projector->Data(), PROJECTOR_LENS_ON_MATERIAL).Target()->GetName().Utf8() + "@";
    // Looks the lens up anew at each call, because a build may have replaced the object.
    const auto glows = [&] {
      return std::ranges::any_of(MaterialsOf(Part(*projector, "Lens")),
                                 [&](const std::string& name) { return name.starts_with(own); });
    };
    EXPECT_TRUE(glows());
    const std::size_t tags = MaterialsOf(Part(*projector, "Lens")).size();

    SetProjectorFlag(projector, MANAGER_LAMP, false);
    Settle();
    EXPECT_FALSE(glows());
    // The same number of tags shows that the glowing material is exchanged for another, so the
    // glass is never left without one.
    EXPECT_EQ(MaterialsOf(Part(*projector, "Lens")).size(), tags);
    EXPECT_EQ(Part(*projector, "ProjectionLight"), nullptr);
  }
}

TEST_F(Hierarchy, ACasingShowsItsPlainColourUntilItsMaterialFollows) {
  host::BaseObject& projector = AddCustom();
  const Names before = MaterialsOf(Part(projector, "Body (Custom)"));
  ASSERT_EQ(before.size(), 1u);

  // The host's edit is called directly, so the test can look at the state before the scene has
  // settled.
  host::EditParameter(*document_, projector, CUSTOM_BODY_WIDTH.id, 55.0);
  host::RunUntilIdle();
  // The body already has its new width but no material. Settling then brings one, and it is a
  // different one from that of the old size.
  EXPECT_EQ(MaterialsOf(Part(projector, "Body (Custom)")), Names{});
  Settle();
  EXPECT_EQ(MaterialsOf(Part(projector, "Body (Custom)")).size(), 1u);
  EXPECT_NE(MaterialsOf(Part(projector, "Body (Custom)")), before);
}

TEST_F(Hierarchy, AnInactiveProjectorKeepsOnlyItsNullsAndCamera) {
  UseLights();
  host::BaseObject& projector = AddFramedModel();
  SetProjectorFlag(&projector, MANAGER_ACTIVE, false);
  Settle();
  EXPECT_EQ(ChildrenOf(projector.GetCache()), Names{"ProjectorCamera"});
  EXPECT_TRUE(projector.GetCache()->GetNBit(NBIT_EDITOR_HIDE));

  // The units of an inactive stack are still built as nulls, with nothing in them.
  Edit(projector, STACK_ENABLED, true);
  EXPECT_EQ(ChildrenOf(Part(projector, "Stack Unit 1.0")), Names{});
}

TEST_F(Hierarchy, AModelThatTheCatalogueLacksGetsAPlainBodyAndLens) {
  host::BaseObject& projector = AddModel("H20");
  // Store() goes around the rules of an edit, so the build itself has to cope with a model that is
  // not found and with sizes that cannot be used.
  Store(projector, PROJECTOR_MODEL, 999999);
  Store(projector, PROJECTOR_LENS_LOCKED, true);
  Store(projector, CUSTOM_BODY_WIDTH, 0);
  Store(projector, CUSTOM_LENS_DIAMETER, 0);
  Store(projector, CUSTOM_LENS_L1, -1);
  Settle();
  // The radius is half the size, so the plain body measures 80 x 40 x 110 in spite of the stored
  // width of 0.
  EXPECT_LT(Length(Part(projector, "Body")->GetRad() - host::Vector(40, 20, 55)), 1e-9);
  EXPECT_EQ(MaterialsOf(Part(projector, "Body")), Names{});
  // A diameter of 0 falls back to 10, while a negative length is raised to 0.001.
  EXPECT_EQ(Get(*Part(projector, "Lens"), LENS_DIAMETER), 10);
  EXPECT_EQ(Get(*Part(projector, "Lens"), LENS_L1), 0.001);
}

TEST_F(Hierarchy, EveryModelOfTheCatalogueBuildsBehindItsLens) {
  host::BaseObject& projector = AddModel("H20");
  host::BaseContainer& data = *projector.GetDataInstance();
  for (const ProjectorRow& model : GetProjectorDatabase()->Projectors()) {
    SCOPED_TRACE(model.Label);
    // The message needs the data as it was before the change, so the copy is made before the new
    // model is written.
    host::BaseContainer before = data;
    Set(data, PROJECTOR_MODEL, model.IdProjector);
    // The former model's lens may not fit the next one, so the choice is cleared.
    Set(data, PROJECTOR_LENS, 0);
    projector.Message(MSG_PROJECTOR_RECONFIGURED, &before);
    host::RunUntilIdle();

    const host::BaseObject* body = Part(projector, "Body");
    ASSERT_NE(body, nullptr);
    ASSERT_NE(Part(projector, "Lens"), nullptr);
    // A lens that is bent back shines past the body, but the light never starts inside it.
    const host::Vector lamp = Inverse(body->GetMg()) * Cone(projector).world.off - body->GetMp();
    const host::Vector size = body->GetRad();
    // One axis outside the body is enough. Along the depth a lens may be set back by a tenth of
    // the half-depth, so 49.5 passes for a body of 110.
    EXPECT_TRUE(std::abs(lamp.x) >= size.x || std::abs(lamp.y) >= size.y ||
                std::abs(lamp.z) >= size.z * 0.9);
    // The upper limit catches a lens that was placed far away from its body.
    EXPECT_LT(Length(lamp), 200);
  }
}

TEST_F(Hierarchy, APartThatCannotBeAllocatedIsLeftOut) {
  UseLights();
  host::BaseObject& projector = AddFramedModel();
  // Builds the projector once while objects of one type cannot be made. The fault ends before the
  // names are read, so it cannot reach into the next check. Without a cache the list is empty.
  const auto built_without = [&](std::int32_t type) {
    host::MakeFail(host::Fault::kAllocation, type, host::kAlways);
    projector.SetDirty(host::DIRTYFLAGS_DATA);
    Settle();
    host::MakeNothingFail();
    return projector.GetCache() != nullptr ? ChildrenOf(projector.GetCache()) : Names{};
  };
  // Lens, frame and accessories are meshes and drop out, while the body falls back to a plain
  // cube.
  EXPECT_EQ(built_without(host::Opolygon),
            (Names{"ProjectorCamera", "Projection", "ProjectionLight", "Body"}));
  EXPECT_EQ(Part(projector, "Body")->GetType(), host::Ocube);
  // The null carries all other parts, so without it nothing is built.
  EXPECT_EQ(built_without(host::Onull), Names{});
  // With one part missing the others move up: the gate comes first without a camera, the light
  // second without a gate, and the lens third without a light.
  EXPECT_EQ(built_without(host::Ocamera).front(), "Projection");
  EXPECT_EQ(built_without(kOpenBoxObject)[1], "ProjectionLight");
  EXPECT_EQ(built_without(host::Olight)[2], "Lens");
}

TEST_F(Hierarchy, OnlyAChangedProjectorIsBuiltAgain) {
  host::BaseObject& parent = *document_->InsertObject(host::BaseObject::Alloc(host::Onull));
  host::BaseObject& edited = AddModel("H20");
  host::BaseObject& carried = AddCustom(&parent);
  // The address is compared after the next build, as the camera object has to survive it for
  // whatever refers to it.
  const host::BaseObject* camera = Part(edited, "ProjectorCamera");
  const int edited_builds = Builds(edited);
  const int carried_builds = Builds(carried);

  Edit(edited, PROJECTOR_BANK, 0.3);
  EXPECT_EQ(Builds(edited), edited_builds + 1);
  EXPECT_EQ(Builds(carried), carried_builds);
  EXPECT_EQ(Part(edited, "ProjectorCamera"), camera);

  // Moving the parent changes the world position of the carried projector alone, so the other one
  // must not be built again.
  parent.SetRelPos({0, 50, 0});
  Settle();
  EXPECT_EQ(Builds(edited), edited_builds + 1);
  EXPECT_EQ(Builds(carried), carried_builds + 1);
}

TEST_F(Hierarchy, SurvivesNumbersThatMakeNoSense) {
  UseLights();
  // The wall gives the gate's clearance something to measure, so the odd numbers reach that
  // calculation as well.
  AddWall(500);
  for (const double value : {std::nan(""), 1e300, -1e300, 0.0}) {
    for (const Param<double>& param :
         {PROJECTOR_THROW_RATIO, PROJECTOR_SHIFT_H, PROJECTOR_BANK, PROJECTOR_WIDTH,
          CUSTOM_BODY_DEPTH, CUSTOM_LENS_L1, CUSTOM_CENTER_LENS_X, COMPUTED_GATE_CLEARANCE}) {
      host::BaseObject& projector = AddCustom();
      // Stored without the rules of an edit, the number reaches the build as it is.
      Store(projector, param, value);
      Settle();
      EXPECT_NE(Part(projector, "ProjectorCamera"), nullptr) << param.id << " = " << value;
      // Removed at once, so the next number meets a fresh projector and not one left over from
      // this round.
      projector.Remove();
    }
  }
}

}  // namespace
}  // namespace kavel
