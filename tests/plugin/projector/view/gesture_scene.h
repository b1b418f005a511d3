// Several projectors of every kind, and what a user does to them by pixel and key: in the attribute
// manager, the view, the Projector Manager and the configuration panel.
#pragma once

#include <optional>
#include <span>
#include <sstream>
#include <string>
#include <vector>

#include "host/attributes/attribute_manager.h"
#include "host/driver/window_driver.h"
#include "plugin/manager/manager.h"
#include "tests/plugin/projector/view/typed_figure.h"
#include "tests/plugin/projector/view/view_scene.h"
#include "tests/support/dice.h"

namespace kavel {

using Projectors = std::vector<host::BaseObject*>;

class GestureScene : public ViewScene {
 protected:
  // The projectors that a gesture addresses, none when it asks for nothing. Nullopt when there was
  // nothing to make it on.
  using Addressed = std::optional<Projectors>;
  struct Gesture {
    const char* name;
    Addressed (GestureScene::*make)();
    bool places_parent = false;  // moves or turns the projectors' parent
  };
  static std::span<const Gesture> AllGestures();  // the first one types a figure

  // The host gives a copy another place if it has another parent: `way` leads from there to here.
  struct Copied {
    std::uint64_t original = 0;  // its GUID; it may have been cut out
    host::Matrix way;
    bool from_distorted_parent = false;  // scaled, stretched or mirrored
  };
  struct LastGesture {
    std::optional<TypedFigure> typed;
    std::string typed_text;
    std::optional<host::Matrix> parent_way;  // from where the parent was
    std::optional<Copied> copied;
    bool changed_rig = false;  // stacked, unstacked, or changed the counts or the gap
  };
  LastGesture last_;

  // Adds the projectors and opens the windows.
  void Furnish(std::uint32_t seed);

  // Does not raise any change event of its own.
  Addressed Make(const Gesture& gesture);
  // Into the calculation block of the selected projectors.
  void TypeIntoBlock(const std::string& text);
  static void Rest() { host::RunFor(700); }
  // The projectors, and the gestures so far with what they used. For the text of a failure.
  const std::string& History() const { return history_; }
  template <class... Values>
  void Note(const Values&... values) {
    std::ostringstream text;
    ((text << values << ' '), ...);
    history_ += text.str();
  }

  Projectors All() const { return CollectSceneProjectors(document_); }
  Projectors Selected() const;

  Dice dice_{0};

 private:
  void AddAnyProjector(host::BaseObject* parent);

  // The attribute manager.
  Addressed ClickModeTab();
  Addressed EnterSameValue();
  Addressed TypeValue();
  Addressed DragValue();
  Addressed LeaveValueOpen();
  Addressed EnterSameFigure();
  Addressed TypeFigure();
  Addressed ClickSwitch();
  Addressed ChooseLens();

  // The view.
  Addressed ClickHandle();
  Addressed EscapeDrag();
  Addressed DragHandle();
  Addressed DragShift();
  Addressed DragGauge();

  // The host's coordinates.
  Addressed Move();
  Addressed Turn();
  Addressed MoveParent();
  Addressed TurnParent();
  Addressed ScaleParent();

  // The host's object manager.
  Addressed Copy();
  Addressed Hide();

  // The Projector Manager.
  Addressed ClickRow();
  Addressed ClickCell();
  Addressed DragCell();

  // The configuration panel.
  Addressed ApplyNothing();
  Addressed ChooseModel();
  Addressed ChooseAccessory();
  Addressed TypeCustomFigure();

  host::WindowDriver Form() { return host::WindowDriver(attributes_); }
  bool IsOffered(std::int32_t gadget);
  std::int32_t OpenValue();
  void CloseValue();
  bool LookAtSelected();
  Addressed DragAnywhere(Point2 from, host::DragEnd end = host::DragEnd::kRelease);
  std::optional<Point2> AnyHandle();
  Addressed Place(host::BaseObject* object, bool turn);
  Projectors PlacedWith(const host::BaseObject* object) const;
  host::BaseObject* AnyParent();
  Addressed ParentPlaced(const host::BaseObject* parent, const host::Matrix& before);
  host::WindowDriver Manager() { return host::WindowDriver(kProjectorManagerCommand); }
  std::optional<host::PixelPoint> Cell(const host::BaseObject& projector, const char* column);
  std::optional<host::WindowDriver> OpenPanel();
  void ChooseAny(host::WindowDriver& window, std::int32_t menu);
  Addressed Apply(host::WindowDriver& panel);

  host::AttributeManager attributes_;
  std::string history_;
  int copies_ = 0;
};

}  // namespace kavel
