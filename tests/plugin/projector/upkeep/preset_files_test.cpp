/*
 * Saves custom projectors to preset files and loads them again by pressing the real buttons in the
 * attribute manager. Save and Load clear the earlier prompts, queue the answer for the file dialog
 * and then click, so the tests read the outcome from the messages and status texts that follow.
 * They compare parameters, generated parts, materials and undo steps, and cover refused files,
 * failed reads and writes, and a path taken from the environment.
 */
#include <cstdlib>

#include "host/attributes/attribute_manager.h"
#include "host/driver/window_driver.h"
#include "host/system/faults.h"
#include "plugin/projector/parameters/custom_field_table.h"
#include "plugin/projector/parameters/custom_fields.h"
#include "tests/support/materials.h"
#include "tests/support/projector_scene.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

class PresetFiles : public ProjectorScene {
 protected:
  // The environment belongs to the whole process, so a path left there would reach the tests that
  // run afterwards.
  ~PresetFiles() override { unsetenv("BC_PRESET_FILE"); }

  static void Press(const host::BaseObject& projector, std::int32_t button) {
    host::AttributeManager manager;
    ASSERT_TRUE(manager.ShowNode(projector));
    host::WindowDriver(manager).Click(button);
  }
  void Save(const std::optional<host::Filename>& file) {
    // Clearing first makes Messages and Status speak for this press alone. The answer must be
    // queued before the click, which is what opens the dialog.
    host::ClearShownPrompts();
    host::AnswerFileDialog(file);
    Press(projector_, BUTTON_SAVE_PRESET);
  }
  static void Load(host::BaseObject& projector, const std::optional<host::Filename>& file) {
    host::ClearShownPrompts();
    host::AnswerFileDialog(file);
    Press(projector, BUTTON_LOAD_PRESET);
  }
  static Texts Messages() { return host::ShownTexts(host::PromptKind::kMessage); }
  static Texts Status() { return host::ShownTexts(host::PromptKind::kStatus); }

  // Must stay above file_, whose initialiser uses the folder's path, since members are initialised
  // in the order of their declaration.
  ScratchFolder folder_;
  const std::string file_ = folder_.Path() / "stage.json";
  host::BaseObject& projector_ = AddCustom();
};

TEST_F(PresetFiles, CarryAProjectorIntoAnotherInOneUndoStep) {
  host::BaseObject& other = AddCustom();
  projector_.SetName("Stage A/B: left");
  Set(*projector_.GetDataInstance(), CUSTOM_BODY_WIDTH, 125);
  Set(*projector_.GetDataInstance(), CUSTOM_MATRIX_WIDTH, 4096);
  Save(file_);
  // The suggested name comes from the projector's name, with the slash and the colon each replaced
  // by an underscore.
  EXPECT_EQ(host::ShownPrompts().front().file, "Stage A_B_ left.json");
  EXPECT_EQ(Status(), Texts{"Saved " + file_});
  // With the source gone, the values can come only from the file.
  projector_.Remove();

  Load(other, file_);
  EXPECT_EQ(Status(), Texts{"Loaded " + file_});
  EXPECT_EQ(Get(other, CUSTOM_MATRIX_WIDTH), 4096);
  // The parameters apply at once, but the casing material for width 125 is still absent after 400
  // ms and appears once the delayed work has run.
  host::RunFor(400);
  EXPECT_TRUE(MaterialsNamed(*document_, "Custom Casing 125").empty());
  Settle();
  EXPECT_EQ(MaterialsNamed(*document_, "Custom Casing 125").size(), 1u);
  EXPECT_NEAR(Cone(other).aspect, 1080.0 / 4096, 1e-12);

  EXPECT_EQ(document_->GetUndoSteps(), 1u);
  document_->DoUndo();
  EXPECT_EQ(Get(other, CUSTOM_BODY_WIDTH), 80);
}

TEST_F(PresetFiles, HoldEveryFigure) {
  host::BaseObject& other = AddCustom();
  host::BaseContainer& data = *projector_.GetDataInstance();
  // The other projector keeps its defaults, so a figure that the file leaves out would differ by
  // 0.125, or by 1 for the integers, far more than the tolerance.
  for (const CustomNumber& it : kCustomNumbers) Set(data, it.param, Get(data, it.param) + 0.125);
  for (const CustomInteger& it : kCustomIntegers) Set(data, it.param, Get(data, it.param) + 1);
  Save(file_);
  Load(other, file_);
  for (const CustomNumber& it : kCustomNumbers) {
    EXPECT_NEAR(Get(other.Data(), it.param), Get(data, it.param), 1e-9) << it.key;
  }
  for (const CustomInteger& it : kCustomIntegers) {
    EXPECT_EQ(Get(other.Data(), it.param), Get(data, it.param)) << it.key;
  }
}

TEST_F(PresetFiles, AreAskedForOnceForAllSelectedProjectors) {
  host::BaseObject& first = AddCustom();
  host::BaseObject& second = AddCustom();
  Set(*projector_.GetDataInstance(), CUSTOM_LUMENS, 31000);
  Save(file_);
  for (host::BaseObject* selected : {&first, &second}) {
    document_->SetActiveObject(selected, host::SelectionMode::kAdd);
  }
  host::AttributeManager manager;
  ASSERT_TRUE(manager.ShowSelection());
  const auto load = [&](const std::optional<host::Filename>& file) {
    host::ClearShownPrompts();
    host::AnswerFileDialog(file);
    host::WindowDriver(manager).Click(BUTTON_LOAD_PRESET);
    Settle();
    EXPECT_EQ(host::ShownTexts(host::PromptKind::kLoadFile).size(), 1u);
    return std::pair(Get(first, CUSTOM_LUMENS), Get(second, CUSTOM_LUMENS));
  };
  const std::size_t steps = document_->GetUndoSteps();
  // A cancelled dialog and a missing file both leave the two projectors at 5000 and add no undo
  // step. The usable file adds one step for both together, which is why the count below is steps +
  // 1.
  EXPECT_EQ(load(std::nullopt), std::pair(5000.0, 5000.0));
  EXPECT_EQ(load(folder_.Path() / "missing.json"), std::pair(5000.0, 5000.0));
  EXPECT_EQ(Messages().size(), 1u);
  EXPECT_EQ(load(file_), std::pair(31000.0, 31000.0));
  EXPECT_EQ(document_->GetUndoSteps(), steps + 1);
  ASSERT_TRUE(document_->DoUndo());
  EXPECT_EQ(Get(first, CUSTOM_LUMENS), 5000);
  EXPECT_EQ(Get(second, CUSTOM_LUMENS), 5000);
}

TEST_F(PresetFiles, KeepABentLensThatIsTurnedBackwards) {
  host::BaseObject& forwards = AddCustom();
  for (host::BaseObject* projector : {&projector_, &forwards}) {
    Edit(*projector, CUSTOM_LENS_TYPE, kLensBent90);
    // 270 and -90 degrees point the same way. The check compares the positions of the parts, not
    // the angles, so the bodies must match before and after the file is loaded.
    Edit(*projector, CUSTOM_LENS_ROTATION, projector == &forwards ? 270 : -90);
  }
  const auto expect_same_body = [&] {
    const host::BaseObject* part = forwards.GetCache()->GetDown();
    // Walks both part lists in step, which relies on the two projectors generating the same parts
    // in the same order.
    for (const host::BaseObject* other = projector_.GetCache()->GetDown(); other != nullptr;
         other = other->GetNext(), part = part->GetNext()) {
      EXPECT_LT(Length(other->GetMl().off - part->GetMl().off), 1e-6) << other->GetName().Utf8();
    }
  };
  expect_same_body();
  Save(file_);
  Load(projector_, file_);
  Settle();
  expect_same_body();
}

TEST_F(PresetFiles, ThatCannotBeUsedLeaveTheProjectorAsItWas) {
  Save(file_);
  const std::string good = ReadWholeFile(file_);
  // Trailing spaces keep the JSON valid, so size alone decides. 4194304 bytes, which is 4 x 1024 x
  // 1024, still load, and one byte more is refused. The size must not be below that of the good
  // text, or the unsigned subtraction wraps.
  const auto padded = [&](std::size_t size) { return good + std::string(size - good.size(), ' '); };
  const host::BaseContainer before = projector_.Data();
  const auto expect_refusal = [&](const host::Filename& file, const std::string& part) {
    Load(projector_, file);
    ASSERT_EQ(Messages().size(), 1u) << file;
    EXPECT_TRUE(Messages()[0].starts_with("The preset was not loaded: "));
    EXPECT_TRUE(Messages()[0].ends_with(part)) << Messages()[0];
  };
  for (const host::Filename& file :
       {folder_.Path(), folder_.Path() / "missing.json", folder_.Write("empty.json", ""),
        folder_.Write("long.json", padded(4194305))}) {
    expect_refusal(file, "could not be read, or is not a preset.\n\n" + file.string());
  }
  // The first text is cut off in the middle of the JSON, the second is complete JSON of another
  // format.
  for (const std::string& text : {good.substr(0, 99), std::string(R"({"format": "other"})")}) {
    expect_refusal(folder_.Write("foreign.json", text), "\n\nThe projector was left as it was.");
  }
  // The fault is spent on this one read, since longest.json loads below without a reset.
  host::MakeFail(host::Fault::kFileRead);
  expect_refusal(file_, "the file could not be read.\n\n" + file_);
  Load(projector_, std::nullopt);
  EXPECT_TRUE(Messages().empty());
  EXPECT_EQ(projector_.Data(), before);
  EXPECT_EQ(document_->GetUndoSteps(), 0u);

  Load(projector_, folder_.Write("longest.json", padded(4194304)));
  EXPECT_TRUE(Messages().empty());
}

TEST_F(PresetFiles, SurviveAFailedSave) {
  // The earlier content must still be there after the failed write, so a failed save does not cost
  // the user the old preset.
  folder_.Write("stage.json", "earlier");
  host::MakeFail(host::Fault::kFileWrite);
  Save(file_);
  EXPECT_EQ(Messages(),
            Texts{"The preset was not saved: the file could not be written.\n\n" + file_ +
                  "\n\nCheck that you are allowed to write in this folder and that the "
                  "file is not open elsewhere."});
  EXPECT_EQ(ReadWholeFile(file_), "earlier");
  EXPECT_TRUE(Status().empty());
}

TEST_F(PresetFiles, CanBeNamedInTheEnvironment) {
  // No dialog answer is queued here, because both buttons take the path from the variable. Press
  // does not clear the prompts, so both status texts are still there to compare.
  setenv("BC_PRESET_FILE", file_.c_str(), 1);
  Press(projector_, BUTTON_SAVE_PRESET);
  Press(projector_, BUTTON_LOAD_PRESET);
  EXPECT_EQ(Status(), (Texts{"Saved " + file_, "Loaded " + file_}));

  setenv("BC_PRESET_FILE", "", 1);
  Save(std::nullopt);
  EXPECT_EQ(host::ShownTexts(host::PromptKind::kSaveFile), Texts{"Save Custom Projector Preset"});
}

}  // namespace
}  // namespace kavel
