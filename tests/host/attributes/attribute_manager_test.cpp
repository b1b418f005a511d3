#include "host/attributes/attribute_manager.h"

#include "host/dialogs/user_area.h"
#include "host/loop/events.h"
#include "host/plugins/registration.h"
#include "host/plugins/tools.h"
#include "host/system/answers.h"
#include "host/values/custom_data.h"
#include "tests/support/window_fixture.h"

namespace host {
namespace {

constexpr std::int32_t kLampType = 5000001;
constexpr std::int32_t kDialGui = 5000002;
constexpr std::int32_t kToolId = 5000004;
constexpr CustomType<int> kDialType{5000003};

enum : std::int32_t {
  kMain = 1,
  kExtras,
  kPower,
  kLocked,
  kOffset,
  kTint,
  kLabel,
  kDial,
  kFlash,
  kBoost
};

std::vector<std::pair<std::int32_t, std::int32_t>> messages;  // type and parameter
std::function<void()> after_drag_step = [] {};

// While it is locked, its power is greyed out and its extras are hidden. A dial of more than 15
// brings the boost.
class Lamp final : public ObjectData {
  bool Init(BaseList2D& node) override {
    node.GetDataInstance()->SetData(kDial, MakeCustomData(kDialType, 0));
    return true;
  }
  bool GetDDescription(BaseList2D& node, Description& description) override {
    const auto add = [&](std::int32_t id, ParameterType type, std::int32_t group,
                         const char* name) {
      description.AddEntry({id, type, group});
      description.GetParameter(id)->SetData(DESC_NAME, name);
      return description.GetParameter(id);
    };
    add(kMain, ParameterType::kGroup, 0, "Lamp");
    add(kLocked, ParameterType::kBool, kMain, "Locked");
    if (*GetCustomData(node.Data(), kDial, kDialType) > 15) {
      add(kBoost, ParameterType::kFloat, kMain, "A boost with a long name");
    }
    BaseContainer* power = add(kPower, ParameterType::kFloat, kMain, "Power");
    power->SetData(DESC_MINIMUM, 0.0);
    power->SetData(DESC_MAXIMUM, 100.0);
    add(kDial, ParameterType::kCustom, kMain, "")->SetData(DESC_CUSTOM_GUI, "DIAL");
    add(kExtras, ParameterType::kGroup, 0, "Extras")
        ->SetData(DESC_HIDE, node.Data().GetBool(kLocked));
    add(kOffset, ParameterType::kVector, kExtras, "Offset");
    add(kTint, ParameterType::kVector, kExtras, "Tint")
        ->SetData(DESC_UNIT, static_cast<std::int32_t>(ParameterUnit::kColour));
    add(kLabel, ParameterType::kString, kExtras, "Label");
    add(kFlash, ParameterType::kButton, kExtras, "Flash");
    return true;
  }
  bool GetDEnabling(const BaseList2D& node, const DescId& id) const override {
    return id.id != kPower || !node.Data().GetBool(kLocked);
  }
  bool Message(BaseList2D& node, std::int32_t type, void* data) override {
    if (type != MSG_EDITED && type != MSG_BUTTON) return true;
    messages.emplace_back(type, static_cast<DescId*>(data)->id);
    if (messages.back().second <= kDial) node.SetDirty(DIRTYFLAGS_DESCRIPTION);
    return true;
  }
};

struct DialType final : RecordDataType<int> {
  DialType() : RecordDataType(kDialType, "DIALTYPE") {}
  int CompareRecords(const int& a, const int& b) const override { return (a > b) - (a < b); }
  bool WriteRecord(const int& value, HyperFile& file) const override {
    return file.WriteInt32(value);
  }
  bool ReadRecord(int& value, HyperFile& file, std::int32_t) const override {
    return file.ReadInt32(value);
  }
};

// Its value is the x of a drag; it is as many pixels higher than 30.
struct Dial final : iCustomGui {
  struct Area final : GeUserArea {
    explicit Area(Dial& owner) : dial(owner) {}
    void DrawMsg() override {
      DrawText(dial.state.mixed ? "mixed" : String::FromInt(dial.Value()), {});
    }
    bool InputEvent(const BaseContainer&) override {
      int x = 0;
      for (auto pointer = ReadPointer(); pointer && pointer->held; pointer = ReadPointer()) {
        dial.SendValue(MakeCustomData(kDialType, x = pointer->at.x), true);
        after_drag_step();
      }
      return dial.SendValue(MakeCustomData(kDialType, x));
    }
    Dial& dial;
  };

  int Value() const { return state.value.IsNil() ? 0 : *GetCustomData(state.value, kDialType); }
  bool CreateLayout() override { return AddUserArea(kPower, kScaleBoth, area); }  // its own ids
  int CustomGuiHeight() override { return 30 + Value(); }
  bool SetData(const TriState& shown) override {
    state = shown;
    area.Redraw();
    return SendLayoutChanged();
  }
  TriState GetData() override { return state; }

  TriState state;
  Area area{*this};
};

struct DialMaker final : CustomGuiData {
  std::int32_t GetId() const override { return kDialGui; }
  const char* GetResourceSym() const override { return "DIAL"; }
  std::int32_t GetResourceDataType() const override { return kDialType.id; }
  std::unique_ptr<iCustomGui> Alloc(const BaseContainer&) const override {
    return std::make_unique<Dial>();
  }
};

class Attributes : public WindowTest {
 protected:
  Attributes() {
    messages.clear();
    EXPECT_FALSE(RegisterCustomGuiPlugin("Dial", std::make_unique<DialMaker>())) << "no library";
    EXPECT_TRUE(InstallCustomGuiLibrary(kDialGui) &&
                RegisterCustomDataTypePlugin({.instance = std::make_unique<DialType>()}) &&
                RegisterCustomGuiPlugin("Dial", std::make_unique<DialMaker>()) &&
                RegisterObjectPlugin({.id = kLampType, .name = "Lamp", .allocate = [] {
                                        return std::make_unique<Lamp>();
                                      }}));
    SetActiveDocument(document_);
    for (BaseObject*& lamp : lamps_) {
      lamp = document_->InsertObject(BaseObject::Alloc(kLampType));
      document_->SetActiveObject(lamp, SelectionMode::kAdd);
    }
  }

  WindowDriver Open() {
    EXPECT_TRUE(manager_.ShowSelection());
    return WindowDriver(manager_);
  }

  BaseDocument* document_ = InsertDocument(BaseDocument::Alloc());
  BaseObject* lamps_[2] = {};
  AttributeManager manager_;
};

TEST_F(Attributes, AnEditReachesEverySelectedObjectAsOneUndoStep) {
  lamps_[0]->SetParameter(kOffset, Vector(1, 2, 3));
  WindowDriver window = Open();
  EXPECT_EQ(window.State(kAttributeHeading).text, "2 objects");
  EXPECT_TRUE(window.State(kOffset).mixed);
  EXPECT_FALSE(window.State(kOffset).visible) << "on the second tab";

  window.Enter(GadgetIdOf(kOffset, ParameterPart::kY), "7");
  window.Enter(kLabel, "Stage left");
  AnswerColour(Vector(1, 0.5, 0));
  window.Click(kTint);
  window.Click(kFlash);
  EXPECT_EQ(lamps_[0]->Data().GetVector(kOffset), Vector(1, 7, 3));
  EXPECT_EQ(lamps_[1]->Data().GetVector(kOffset), Vector(0, 7, 0));
  EXPECT_EQ(lamps_[1]->Data().GetVector(kTint), Vector(1, 0.5, 0));
  EXPECT_EQ(document_->GetUndoSteps(), 3u);
  ASSERT_EQ(messages.size(), 8u);
  EXPECT_EQ(messages[2], std::pair(std::int32_t{MSG_EDITED}, std::int32_t{kLabel}));
  EXPECT_EQ(messages[7], std::pair(std::int32_t{MSG_BUTTON}, std::int32_t{kFlash}));

  document_->DoUndo();
  RunUntilIdle();
  EXPECT_EQ(window.State(kTint).value, GeData(Vector()));
  EXPECT_EQ(window.State(kLabel).text, "Stage left");
}

TEST_F(Attributes, ADragIsOneUndoStepAlsoInACustomGui) {
  lamps_[1]->SetParameter(kDial, MakeCustomData(kDialType, 4));
  WindowDriver window = Open();
  EXPECT_EQ(window.DrawnTexts(kDial), std::vector<std::string>{"mixed"});

  int steps_with_boost = 0;
  after_drag_step = [&] { steps_with_boost += manager_.GetFloat(kBoost).has_value(); };
  window.Drag(kDial, {{0, 5}, {10, 5}, {20, 5}, {30, 5}, {20, 5}});
  after_drag_step = [] {};
  EXPECT_EQ(steps_with_boost, 3) << "the form follows the drag";
  window.Drag(GadgetIdOf(kPower, ParameterPart::kSlider), {{10, 10}, {30, 10}, {900, 10}});
  RunUntilIdle();
  EXPECT_EQ(window.DrawnTexts(kDial), std::vector<std::string>{"20"});
  EXPECT_EQ(window.State(kDial).place.height, 50);
  EXPECT_EQ(window.State(kPower).text, "100");
  ASSERT_EQ(document_->GetUndoSteps(), 2u);
  document_->DoUndo();
  document_->DoUndo();
  EXPECT_EQ(*GetCustomData(lamps_[1]->Data(), kDial, kDialType), 4);
}

TEST_F(Attributes, SurvivesClosingTheDocumentOfAnUnfinishedDrag) {
  WindowDriver window = Open();
  BaseContainer step(BFM_ACTION);
  step.SetData(BFM_ACTION_VALUE, 5.0);
  step.SetData(BFM_ACTION_INDRAG, true);
  ASSERT_TRUE(manager_.Command(kPower, step));
  CloseDocument(document_);
  RunUntilIdle();
  EXPECT_EQ(window.State(kAttributeHeading).text, "Nothing selected");
}

TEST_F(Attributes, FollowsTheDescriptionTheSelectionAndUndo) {
  WindowDriver window = Open();
  window.Click(kAttributeTabs, PixelPoint{70, 10});
  EXPECT_TRUE(window.State(kFlash).visible);

  window.Click(kLocked);
  RunUntilIdle();
  EXPECT_FALSE(window.Has(kFlash));
  EXPECT_FALSE(window.State(kPower).enabled);

  document_->DoUndo();
  EventAdd();
  RunUntilIdle();
  EXPECT_TRUE(window.Has(kFlash) && window.State(kPower).enabled);

  document_->SetActiveObject(document_->InsertObject(BaseObject::Alloc(Onull)),
                             SelectionMode::kAdd);
  EventAdd();
  RunUntilIdle();
  EXPECT_FALSE(window.Has(kPower)) << "not common to all";

  document_->SetActiveObject(lamps_[0]);
  EventAdd();
  RunUntilIdle();
  document_->SetActiveObject(nullptr);
  EventAdd();
  RunUntilIdle();
  EXPECT_TRUE(window.State(kAttributeTabs).choices.empty());
}

TEST_F(Attributes, ATypedTextStaysWithItsEntryAndItsObject) {
  document_->SetActiveObject(lamps_[0]);
  WindowDriver window = Open();
  window.Click(kPower);
  window.Type("42");
  const int top = window.State(kPower).place.y;
  lamps_[0]->SetParameter(kDial, MakeCustomData(kDialType, 20));
  lamps_[0]->SetDirty(DIRTYFLAGS_DESCRIPTION);
  EventAdd();
  RunUntilIdle();
  EXPECT_TRUE(window.Has(kBoost));
  EXPECT_GT(window.State(kPower).place.y, top) << "the boost stands above it";
  window.Key(KEY_ENTER);
  EXPECT_EQ(lamps_[0]->Data().GetFloat(kPower), 42);

  window.Type("7");
  document_->SetActiveObject(lamps_[1]);
  EventAdd();
  RunUntilIdle();
  window.Key(KEY_ENTER);
  EXPECT_EQ(lamps_[1]->Data().GetFloat(kPower), 0);
}

TEST_F(Attributes, EditsTheSettingsOfAToolWithoutUndo) {
  // Any registered description serves.
  struct Tool final : DescriptionToolData {
    std::int32_t GetToolPluginId() const override { return kToolId; }
    String GetResourceSymbol() const override { return "frame"; }
  };
  ASSERT_TRUE(GeResource::Init());
  ASSERT_TRUE(
      RegisterToolPlugin({.id = kToolId, .name = "Ruler", .tool = std::make_unique<Tool>()}));
  ASSERT_TRUE(manager_.ShowTool(kToolId));
  Description description;
  ASSERT_TRUE(description.LoadDescription(kToolId));
  const std::int32_t length = description.Entries().back().id.id;

  WindowDriver window(manager_);
  window.Enter(length, "2.5");
  RunUntilIdle();
  EXPECT_EQ(FindTool(kToolId)->settings.GetFloat(length), 2.5);
  EXPECT_EQ(window.State(length).text, "2.5 cm");
  EXPECT_EQ(document_->GetUndoSteps(), 0u);
}

TEST_F(Attributes, ANodeThatIsGoneTakesNoEdit) {
  ASSERT_TRUE(manager_.ShowNode(*lamps_[0]));
  WindowDriver window(manager_);
  CloseDocument(document_);
  window.Click(kLocked);
  EXPECT_TRUE(messages.empty());
  EventAdd();
  RunUntilIdle();
  EXPECT_EQ(window.State(kAttributeHeading).text, "Nothing selected");
}

}  // namespace
}  // namespace host
