/*
 * Edits a gradient through a bar of handles and a set of fields for the selected knot. Bar and gui
 * share one GradientEdit: the bar changes the knots or the selection directly and then sends a
 * command, while GradientGui::Command applies what the other gadgets enter. Command then refreshes
 * the fields and sends the gradient on if it differs from the last known state or if a drag has
 * ended. Without a gradient from SetData, presses and commands are refused.
 */
#include "host/attributes/gradient_gui.h"

#include <cmath>
#include <utility>

#include "host/dialogs/controls.h"
#include "host/dialogs/panel.h"
#include "host/pictures/gradient.h"

namespace host {
namespace {

// The figures take consecutive ids from kFirstFigure on, 13 to 15 in the order of kFigures, so
// kFirstFigure must stay last.
enum GadgetId : std::int32_t { kBar = 10, kColour, kRemove, kFirstFigure };

struct Figure {
  const char* label;
  double GradientKnot::* member;
};
constexpr Figure kFigures[] = {{"Position", &GradientKnot::position},
                               {"Value", &GradientKnot::brightness},
                               {"Bias", &GradientKnot::bias}};

constexpr NumberRange kFraction = {0, 1, 0.01, NumberFormat::kPercent};
constexpr std::size_t kFewestKnots = 2;
// In pixels: the radius of a handle, how far from it a press still takes it, and the margin that
// keeps handles at both ends of the band inside the gadget.
constexpr int kHandleReach = 5;

// The gui owns this and the bar refers to it. Selected needs a gradient and an index within range;
// ShowSelected brings the index back into range after a change.
struct GradientEdit {
  GradientKnot& Selected() { return gradient->knots[selected]; }

  std::unique_ptr<Gradient> gradient;  // null, or with at least one knot
  std::size_t selected = 0;
};

// Sends a command for every change of the knots or the selection.
class GradientBar final : public Gadget {
 public:
  explicit GradientBar(GradientEdit& edit) : edit_(edit) {}

  void Paint(Surface& surface, const Look& look) override {
    const Rect band = Band();
    PaintBox(surface, band.Inset(-2, -2), look.field, look.edge);
    if (edit_.gradient == nullptr || !edit_.gradient->InitRender(nullptr)) return;
    const auto shown = [&](const Vector& colour) {
      return Mix(ToRgb8(colour), look.background, IsEnabled() ? 0 : 0.7);
    };
    for (int x = band.x; x < band.Right(); ++x) {
      surface.Fill({x, band.y, 1, band.height}, shown(edit_.gradient->ColourAt(PositionAt(x))));
    }
    for (const GradientKnot& knot : edit_.gradient->knots) {
      const Rgb8 rim = &knot == &edit_.Selected() ? look.accent : look.faint_text;
      const FinePoint centre = {double(XOf(knot)), band.Bottom() + 2.0 + kHandleReach + 1};
      surface.Fill({XOf(knot), band.Bottom(), 1, kHandleReach}, rim);
      surface.FillCircle(centre, kHandleReach, rim);
      surface.FillCircle(centre, kHandleReach - 1.7, shown(knot.colour * knot.brightness));
    }
  }

  bool Input(const InputMessage& input) override {
    if (!input.IsMouse(BFM_INPUT_MOUSELEFT) || edit_.gradient == nullptr) return false;
    const auto x_of = [this](PixelPoint screen) { return Place().x + ToLocal(screen).x; };
    SelectOrAdd(x_of(input.screen));
    BaseContainer in_drag;
    in_drag.SetData(BFM_ACTION_INDRAG, true);
    // The steps are marked as part of a drag. The unmarked command that follows tells Command that
    // the drag is over.
    FollowPointer([&](PixelPoint screen) {
      edit_.Selected().position = PositionAt(x_of(screen));
      SendCommand(in_drag);
    });
    SendCommand();
    return true;
  }

 private:
  Size ContentSize() override {
    // The handles end 15 pixels below the control height: 2 above the band, 8 down to their centre
    // and 5 of radius. That leaves 2 to spare.
    return {4 * ControlHeight(), ControlHeight() + 3 * kHandleReach + 2};
  }

  Rect Band() const {
    return {Place().x + kHandleReach, Place().y + 2, Place().width - 2 * kHandleReach,
            ControlHeight()};
  }
  double PositionAt(int x) const {
    // Dividing by the width less one makes the last pixel exactly 1: in a band 101 wide, offset 25
    // is 0.25 and offset 100 is 1. The clamp holds a pointer that is dragged past the ends.
    return std::clamp(double(x - Band().x) / (Band().width - 1), 0.0, 1.0);
  }
  int XOf(const GradientKnot& knot) const {
    // fmax and fmin ignore a NaN, so such a position is drawn at 0 and does not reach lround.
    const double position = std::fmin(std::fmax(knot.position, 0), 1);
    return Band().x + static_cast<int>(std::lround(position * (Band().width - 1)));
  }

  // A new knot starts as a copy of the nearest one.
  void SelectOrAdd(int x) {
    std::vector<GradientKnot>& knots = edit_.gradient->knots;
    const auto distance = [&](const GradientKnot& knot) { return std::abs(XOf(knot) - x); };
    edit_.selected = std::ranges::min_element(knots, {}, distance) - knots.begin();
    // Measured along x alone: a press 5 pixels from a handle selects it, one 6 pixels away adds a
    // knot.
    if (distance(edit_.Selected()) <= kHandleReach) return;
    // The new knot goes last whatever its position, so the indices of the others stay as they are.
    knots.push_back(GradientKnot(edit_.Selected()));
    knots.back().position = PositionAt(x);
    edit_.selected = knots.size() - 1;
  }

  GradientEdit& edit_;
};

class GradientGui final : public iCustomGui {
 public:
  bool CreateLayout() override {
    Panel& panel = *Panel::Of(*this);
    panel.Add({kBar, BFH_SCALEFIT, {}}, std::make_shared<GradientBar>(edit_));
    GroupBegin(0, BFH_SCALEFIT, {.columns = 4});
    std::int32_t id = kFirstFigure;
    for (const Figure& figure : kFigures) {
      AddStaticText(0, BFH_LEFT, figure.label);
      AddEditNumberArrows(id++, BFH_SCALEFIT, 72);
    }
    panel.Add({kColour, BFH_FIT, {}}, std::make_shared<ColourField>());
    AddButton(kRemove, BFH_FIT, "Remove");
    return GroupEnd();
  }

  bool SetData(const TriState& state) override {
    state_ = state;
    edit_.gradient = Gradient::FromData(state.value);
    // Selected cannot do without a knot, so a gradient that has none counts as no gradient.
    if (edit_.gradient != nullptr && edit_.gradient->knots.empty()) edit_.gradient.reset();
    ShowSelected();
    return true;
  }

  TriState GetData() override { return state_; }

  bool Command(std::int32_t id, const BaseContainer& message) override {
    if (edit_.gradient == nullptr) return false;
    const GeData value = message.GetData(BFM_ACTION_VALUE);
    std::vector<GradientKnot>& knots = edit_.gradient->knots;
    if (id == kColour) edit_.Selected().colour = value.GetVector();
    // The button is disabled at two knots, so some remain. ShowSelected then corrects the index:
    // from 2 to 1 when the last of three goes.
    if (id == kRemove) knots.erase(knots.begin() + edit_.selected);
    if (id >= kFirstFigure) edit_.Selected().*kFigures[id - kFirstFigure].member = value.GetFloat();
    ShowSelected();

    // Selecting a knot is no edit.
    const bool in_drag = message.GetBool(BFM_ACTION_INDRAG);
    const GeData edited = edit_.gradient->ToData();
    // At the end of a drag the gradient may equal the last step sent, yet it must go out once more
    // with in_drag false.
    const bool ends_drag = std::exchange(dragging_, in_drag) && !in_drag;
    if (edited == state_.value && !ends_drag) return true;
    state_ = {edited};
    return SendValue(edited, in_drag);
  }

 private:
  void ShowSelected() {
    if (edit_.gradient == nullptr) return;
    const std::size_t count = edit_.gradient->knots.size();
    edit_.selected = std::min(edit_.selected, count - 1);
    std::int32_t id = kFirstFigure;
    for (const Figure& figure : kFigures) {
      SetFloat(id++, edit_.Selected().*figure.member, kFraction);
    }
    Panel::Of(*this)->Find(kColour)->Assign(edit_.Selected().colour);
    Enable(kColour, edit_.gradient->mode == GradientMode::kColour);
    Enable(kRemove, count > kFewestKnots);
  }

  TriState state_;
  GradientEdit edit_;
  bool dragging_ = false;
};

}  // namespace

std::unique_ptr<iCustomGui> MakeGradientGui() {
  return std::make_unique<GradientGui>();
}

}  // namespace host
