// The generators of projector parts, as a document builds, keeps and copies them.
#include "plugin/base/part_objects.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "engine/base/build_folders.h"
#include "engine/presets/procedural_preset.h"
#include "host/driver/session.h"
#include "host/plugins/description.h"
#include "host/plugins/module.h"
#include "host/scene/document.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

// Gives each test a session with the plugin's three entry points linked in and an empty document.
// Add puts a generator into that document, and Build evaluates it, so a test compares finished
// meshes rather than parameters.
class PartObjectsTest : public ::testing::Test {
 protected:
  PartObjectsTest() {
    EXPECT_EQ(session_.LinkModule({PluginStart, PluginEnd, PluginMessage},
                                  BuildFolder() / "plugins/kavel"),
              "");
    document_ = host::BaseDocument::Alloc();
  }
  ~PartObjectsTest() override {
    // The document must go before End is called, because End is expected to return an empty map.
    // The members themselves are destroyed after this body has run, which would be too late for
    // the check.
    document_.reset();
    EXPECT_EQ(session_.End(), (std::map<std::string, int>{}));
  }

  host::BaseObject* Add(std::int32_t type) {
    return document_->InsertObject(host::BaseObject::Alloc(type));
  }
  // Returns null if the object builds nothing.
  const host::PolygonObject* Build(const host::BaseObject* object) {
    // The passes must run first, since the cache would otherwise show the state before the last
    // edit. The cast is unchecked, so Build suits generators whose cache is a polygon object.
    document_->ExecutePasses();
    return static_cast<const host::PolygonObject*>(object->GetCache());
  }

  host::Session session_;
  host::Owned<host::BaseDocument> document_;
};

struct Size {
  std::int32_t points;
  std::int32_t polygons;
  friend bool operator==(const Size&, const Size&) = default;
};

Size SizeOf(const host::PolygonObject* mesh) {
  // A missing mesh counts as 0 points and 0 polygons. An ASSERT_EQ against a real size therefore
  // also stops the test before a null mesh is dereferenced.
  return mesh == nullptr ? Size{} : Size{mesh->GetPointCount(), mesh->GetPolygonCount()};
}

// The first and the last selected polygon of the first selection.
std::pair<std::int32_t, std::int32_t> Selected(const host::PolygonObject& mesh, const char* name) {
  const auto* tag = static_cast<const host::SelectionTag*>(mesh.GetTag(host::Tpolygonselection));
  if (tag == nullptr || tag->GetName() != name) return {-1, -1};
  std::int32_t first = 0;
  while (first < mesh.GetPolygonCount() && !tag->IsSelected(first)) ++first;
  // The last index is derived from the count, so it is right only for a selection without gaps.
  // For the glass of the lens, a first index of 168 and 48 selected polygons give 168 + 48 - 1 =
  // 215.
  return {first, first + tag->GetCount() - 1};
}

double SmoothedDegrees(const host::PolygonObject& mesh) {
  const host::BaseTag* tag = mesh.GetTag(host::Tphong);
  // A tag whose angle limit is switched off counts as no smoothing, whatever angle it holds. The
  // angle is stored in radians, so 40 degrees is about 0.698 in the tag.
  if (tag == nullptr || !tag->Data().GetBool(host::PHONGTAG_LIMIT)) return 0;
  return tag->Data().GetFloat(host::PHONGTAG_ANGLE) * 180 / std::numbers::pi;
}

TEST_F(PartObjectsTest, BuildTheirDefaults) {
  const host::PolygonObject* frame = Build(Add(kFrameObject));
  ASSERT_EQ(SizeOf(frame), (Size{336, 352}));
  EXPECT_LT(host::Length(frame->GetRad() - host::Vector(100)), 1e-9);
  EXPECT_DOUBLE_EQ(SmoothedDegrees(*frame), 40);

  const host::PolygonObject* lens = Build(Add(kLensObject));
  ASSERT_EQ(SizeOf(lens), (Size{194, 216}));
  EXPECT_EQ(Selected(*lens, "Glass"), std::pair(168, 215));
  EXPECT_DOUBLE_EQ(SmoothedDegrees(*lens), 40);

  const host::PolygonObject* box = Build(Add(kOpenBoxObject));
  ASSERT_NE(box, nullptr);
  const std::int32_t last = box->GetPolygonCount() - 1;
  EXPECT_EQ(Selected(*box, "diapo"), std::pair(last, last));
  EXPECT_EQ(box->GetFirstTag()->GetType(), host::Tuvw) << "before the selection";
}

TEST_F(PartObjectsTest, DescribeTheirParametersAndStayOutOfTheMenus) {
  for (const std::int32_t type : {kFrameObject, kLensObject, kOpenBoxObject}) {
    const host::BaseObject* object = Add(type);
    EXPECT_EQ(object->GetInfo(), 0x20000004);
    host::Description description;
    ASSERT_TRUE(description.LoadDescription(type));
    // The check runs from the stored data to the description. A stored value without a described
    // parameter fails, while a described parameter without a stored value goes unnoticed.
    for (const host::BaseContainer::Entry& entry : object->Data().Entries()) {
      EXPECT_NE(description.GetParameter(entry.id), nullptr) << type << ": " << entry.id;
    }
  }
}

// After an edit of one parameter, the object is rebuilt with the new value or builds nothing.
TEST_F(PartObjectsTest, BuildNothingForDegenerateSizes) {
  // Values in refused must leave the object without a mesh, and values in built must give one. An
  // empty list means that the case has no value of that sort, as for the bar of the frame, which
  // even takes NAN and infinity.
  struct Case {
    std::int32_t type;
    std::int32_t parameter;
    std::vector<double> refused;
    std::vector<double> built;
  };
  const double inf = INFINITY;
  const Case cases[] = {
      {kFrameObject, FRAME_WIDTH.id, {0, -1, NAN, inf}, {0.5}},
      {kFrameObject, FRAME_BAR.id, {}, {0, -1, 1e6, NAN, inf}},
      {kOpenBoxObject, OPENBOX_WIDTH.id, {0, -1, NAN, inf}, {1}},
      {kOpenBoxObject, OPENBOX_DEPTH.id, {0, -1, NAN, inf}, {1}},
      {kOpenBoxObject, OPENBOX_SHIFT_X.id, {NAN, inf}, {-500}},
      {kLensObject, LENS_DIAMETER.id, {0, -1, NAN, inf}, {1}},
      {kLensObject, LENS_L1.id, {0, -1, NAN, inf}, {1}},
      {kLensObject, LENS_SEGMENTS.id, {}, {-5, 0, 1e9}},
      {kLensObject, LENS_TYPE.id, {}, {0, 1, 2}},
  };
  for (const Case& c : cases) {
    host::BaseObject* object = Add(c.type);
    // The refused values come first, so the accepted ones after them also show that the same
    // object recovers once its size is usable again.
    for (const bool shows : {false, true}) {
      for (const double value : shows ? c.built : c.refused) {
        object->SetParameter(c.parameter, value);
        EXPECT_EQ(Build(object) != nullptr, shows)
            << c.type << ", " << c.parameter << ": " << value;
      }
    }
    object->Remove();
  }
}

TEST_F(PartObjectsTest, ReachThePictureWhenAllItsCornersAreGiven) {
  host::BaseObject* object = Add(kOpenBoxObject);
  Set(*object, OPENBOX_WIDTH, 10.0);
  Set(*object, OPENBOX_HEIGHT, 6.0);
  Set(*object, OPENBOX_DEPTH, 15.0);
  // The corners share x = 300 and span y from -80 to 120 and z from -40 to 80.
  const host::Vector corners[] = {{300, -80, -40}, {300, 120, -40}, {300, 120, 80}, {300, -80, 80}};
  for (int i = 0; i < 4; ++i) Set(*object, OPENBOX_CORNERS[i], corners[i]);
  const host::PolygonObject* box = Build(object);
  ASSERT_EQ(SizeOf(box), (Size{12, 9})) << "eight walls and the slide";
  // The beam runs along -z, so that its right is at -x.
  EXPECT_LT(host::Length(box->GetMp() - host::Vector(-20, 20, -157.5)), 1e-9);
  // A corner's -y, z and -x become x, y and z of the mesh. With the near end at -15, the depth,
  // the box spans x -120 to 80, y -40 to 80 and z -300 to -15, which gives the half sizes 100, 60
  // and 142.5.
  EXPECT_LT(host::Length(box->GetRad() - host::Vector(100, 60, 142.5)), 1e-9);

  // Without the slide, four points and one polygon go: 12 - 4 = 8 and 9 - 1 = 8.
  Set(*object, OPENBOX_SLIDE, false);
  EXPECT_EQ(SizeOf(Build(object)), (Size{8, 8}));
  // A corner at the zero vector counts as not given, and one such corner is enough to give up the
  // stretch to the picture.
  Set(*object, OPENBOX_CORNERS[2], host::Vector());
  EXPECT_LT(Build(object)->GetRad().z, 100) << "a shell around the slide";
}

TEST_F(PartObjectsTest, GiveABentLensTheLengthsThatItsBendsNeed) {
  struct Case {
    LensShape type;
    double diameter, l1, l2;
    double edited_l1, edited_l2;
  };
  // With a diameter of 10, the 180° bend raises an L2 of 8 to 11 but leaves 12, and the 90° bend
  // raises an L1 of 3 to 5 but leaves 5. The straight lens keeps both lengths.
  const Case cases[] = {
      {kLensBent180, 10, 20, 8, 20, 11}, {kLensBent180, 10, 3, 12, 3, 12},
      {kLensBent90, 10, 3, 8, 5, 8},     {kLensBent90, 10, 5, 8, 5, 8},
      {kLensStraight, 10, 3, 8, 3, 8},
  };
  host::BaseObject* lens = Add(kLensObject);
  const host::BaseContainer& data = lens->Data();
  // The cases share one lens, so each sets the shape and the three sizes again and overwrites what
  // the last correction left.
  for (const Case& c : cases) {
    Set(*lens, LENS_TYPE, c.type);
    Set(*lens, LENS_DIAMETER, c.diameter);
    Set(*lens, LENS_L1, c.l1);
    Set(*lens, LENS_L2, c.l2);
    EXPECT_TRUE(lens->Message(host::MSG_UPDATE));
    EXPECT_EQ(Get(data, LENS_L2), c.l2) << "only the user's edits are corrected";
    EXPECT_TRUE(lens->Message(host::MSG_EDITED));
    EXPECT_DOUBLE_EQ(Get(data, LENS_L1), c.edited_l1);
    EXPECT_DOUBLE_EQ(Get(data, LENS_L2), c.edited_l2);
  }
}

TEST_F(PartObjectsTest, AreSavedCopiedAndUndone) {
  const std::pair<std::int32_t, std::int32_t> cases[] = {{kFrameObject, FRAME_WIDTH.id},
                                                         {kOpenBoxObject, OPENBOX_WIDTH.id},
                                                         {kLensObject, LENS_DIAMETER.id}};
  for (const auto& [type, size] : cases) {
    host::BaseObject* object = Add(type);
    // The size is copied out, because the mesh belongs to the cache and later builds of the object
    // may replace it.
    const host::Vector before = Build(object)->GetRad();
    document_->StartUndo();
    // The undo entry has to be added before the parameter changes, as it must hold the old state.
    document_->AddUndo(host::UndoKind::kChange, object);
    object->SetParameter(size, 17.0);
    document_->EndUndo();
    const host::Vector changed = Build(object)->GetRad();
    EXPECT_NE(changed, before);

    const ScratchFolder folder;
    ASSERT_TRUE(host::SaveDocument(*document_, folder.Path() / "scene"));
    for (const host::Owned<host::BaseDocument>& copy :
         {host::LoadDocument(folder.Path() / "scene"), document_->GetClone()}) {
      ASSERT_NE(copy, nullptr);
      copy->ExecutePasses();
      // Objects of earlier rounds stay in the document, so this relies on InsertObject putting the
      // newest one first.
      EXPECT_EQ(copy->GetFirstObject()->GetCache()->GetRad(), changed);
    }
    EXPECT_EQ(Build(document_->InsertObject(object->GetClone()))->GetRad(), changed);

    EXPECT_TRUE(document_->DoUndo());
    EXPECT_EQ(Build(object)->GetRad(), before);
  }
}

}  // namespace
}  // namespace kavel
