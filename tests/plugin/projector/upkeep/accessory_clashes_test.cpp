/*
 * Checks what happens to a projector's frame and rain hood when a new throw ratio brings a lens
 * that collides with one of them. The fixture equips projectors with both, and Watch runs the
 * clash check after a change. The removal waits for the pointer to be released and for pending
 * work to run, so the tests change ratios, call Settle, then compare accessories, messages and
 * undo steps.
 */
#include "engine/placement/choice_ids.h"
#include "host/system/pointer.h"
#include "plugin/projector/optics/record_cache.h"
#include "tests/support/materials.h"
#include "tests/support/projector_scene.h"

namespace kavel {
namespace {

// On this model the event frame collides with lens FO-065, and the rain hood with FO-340.
class AccessoryClashes : public ProjectorScene {
 protected:
  // An unknown label gives 0, which FrameAndHood reads as no accessory.
  static std::int32_t Choice(std::string_view label) {
    for (const AccessoryRow& row : GetProjectorDatabase()->Accessories()) {
      if (row.Label == label) return ChoiceIdFromDatabaseId(row.IdAccessory);
    }
    return 0;
  }
  host::BaseObject& AddEquipped(const char* name) {
    host::BaseObject& projector = AddModel("O11", "FO-135");
    projector.SetName(name);
    Edit(projector, PROJECTOR_FRAME_CHOICE, Choice("Event frame O4"));
    Edit(projector, PROJECTOR_ACCESSORY_CHOICE, Choice("Rain hood O4"));
    Watch(projector);
    return projector;
  }
  // As a redraw does.
  static void Watch(host::BaseObject& projector) {
    ProjectorRecords& records = *RecordsOf(&projector);
    ProjectorRecordForObject(records.cache, projector.Data());
    WatchAccessoryClashes(projector, records.cache, records.upkeep);
  }
  void SetRatio(host::BaseObject& projector, double ratio) {
    host::EditParameter(*document_, projector, PROJECTOR_THROW_RATIO.id, ratio);
    Watch(projector);
  }
  static std::pair<bool, bool> FrameAndHood(const host::BaseObject& projector) {
    return {Get(projector, PROJECTOR_FRAME_CHOICE) != 0,
            Get(projector, PROJECTOR_ACCESSORY_CHOICE) != 0};
  }
  static Texts Messages() { return host::ShownTexts(host::PromptKind::kMessage); }
};

TEST_F(AccessoryClashes, GoWithOneMessageAfterTheDragAndComeBackWithOneUndo) {
  host::BaseObject& far = AddEquipped("Far");
  host::BaseObject& near = AddEquipped("Near");
  // While the button is held, a full second passes without a message or a removal, although the
  // lens on the far projector already collides.
  host::SetPointer({.button = host::BFM_INPUT_MOUSELEFT});
  SetRatio(far, 4);
  SetRatio(near, 0.7);
  ASSERT_EQ(Get(far, PROJECTOR_LENS), LensId("FO-340"));
  host::RunFor(1000);
  EXPECT_TRUE(Messages().empty());
  EXPECT_EQ(FrameAndHood(far), std::pair(true, true));

  host::ReleasePointer();
  // Taken before Settle removes the frame, so the comparison below shows that the removal does not
  // move the light cone.
  const std::array corners = Corners(Cone(near));
  Settle();
  const std::string closing = "\n\nThese accessories were removed (Ctrl+Z to put them back).";
  EXPECT_EQ(Messages(),
            Texts{"The lens now on " + far.GetName().Utf8() + " collides with:\n\n- Rain hood O4" +
                  closing + "\n\nThe lens now on " + near.GetName().Utf8() +
                  " collides with:\n\n- Frame Event frame O4" + closing});
  EXPECT_EQ(FrameAndHood(far), std::pair(true, false));
  EXPECT_EQ(FrameAndHood(near), std::pair(false, true));
  EXPECT_NEAR(host::Length(Corners(Cone(near))[0] - corners[0]), 0, 1e-6);

  ASSERT_TRUE(document_->DoUndo());
  Watch(far);
  Watch(near);
  Settle();
  EXPECT_EQ(FrameAndHood(far), std::pair(true, true));
  EXPECT_EQ(FrameAndHood(near), std::pair(true, true));
  // Nothing clears the shown messages in this test, so a count of 1 means that the undo added
  // none.
  EXPECT_EQ(Messages().size(), 1u);
}

TEST_F(AccessoryClashes, StayOnceAnUndoBroughtThemBack) {
  host::BaseObject& projector = AddEquipped("Near");
  Edit(projector, PROJECTOR_THROW_RATIO, 0.7);
  EXPECT_EQ(FrameAndHood(projector), std::pair(false, true));
  ASSERT_TRUE(document_->DoUndo());
  Settle();
  // Leaves the colliding lens and returns to it by undo. The clash is not acted on a second time.
  Edit(projector, PROJECTOR_THROW_RATIO, 1.5);
  ASSERT_NE(Get(projector, PROJECTOR_LENS), LensId("FO-065"));
  ASSERT_TRUE(document_->DoUndo());
  Settle();
  EXPECT_EQ(Get(projector, PROJECTOR_LENS), LensId("FO-065"));
  EXPECT_EQ(FrameAndHood(projector), std::pair(true, true));
  EXPECT_EQ(Messages().size(), 1u);

  // Reaching the same lens through new edits counts as a new clash, so the frame goes again.
  Edit(projector, PROJECTOR_THROW_RATIO, 1.5);
  Edit(projector, PROJECTOR_THROW_RATIO, 0.7);
  EXPECT_EQ(FrameAndHood(projector), std::pair(false, true));
}

TEST_F(AccessoryClashes, AreLeftAloneWhenTheUserWasFaster) {
  host::BaseObject& changed = AddEquipped("Changed");
  host::BaseObject& deleted = AddEquipped("Deleted");
  SetRatio(changed, 4);
  SetRatio(deleted, 4);
  // Both changes overtake the pending removals. The step count is taken after them, so a late
  // removal would show as an extra undo step.
  host::EditParameter(*document_, changed, PROJECTOR_ACCESSORY_CHOICE.id, 0);
  deleted.Remove();
  const std::size_t steps = document_->GetUndoSteps();
  Settle();
  EXPECT_TRUE(Messages().empty());
  EXPECT_EQ(document_->GetUndoSteps(), steps);
}

}  // namespace
}  // namespace kavel
