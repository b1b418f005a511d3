// The base class of window elements. Gadgets are shared: whoever calls into a module keeps the
// gadget alive, because the module may flush its group or close the window meanwhile. A removed
// gadget has no panel and sends nothing.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "host/dialogs/gadget_options.h"
#include "host/dialogs/look.h"
#include "host/dialogs/messages.h"
#include "host/dialogs/popup_menu.h"
#include "host/system/live.h"

namespace host {

class Panel;

struct GadgetSlot {
  std::int32_t id = 0;
  std::int32_t flags = 0;
  Size size;  // the least that it gets
};

class Gadget : public std::enable_shared_from_this<Gadget> {
 public:
  using List = std::vector<std::shared_ptr<Gadget>>;

  virtual ~Gadget() = default;

  // `parent` is null for the root of a window.
  void Insert(Panel& panel, Gadget* parent, const GadgetSlot& slot);
  // With everything in it.
  virtual void Remove();
  // Puts the gadget after its siblings.
  void MoveLast();
  Panel* GetPanel() const { return panel_; }
  Gadget* Parent() const { return parent_; }
  const List& Children() const { return children_; }
  // This gadget and all below it, parents first.
  List Subtree();

  std::int32_t Id() const { return slot_.id; }
  std::int32_t Flags() const { return slot_.flags; }
  void SetLeastWidth(int width);

  void SetHidden(bool hidden);
  void SetEnabled(bool enabled) { enabled_ = enabled; }
  bool IsHidden() const { return hidden_; }
  // These two take the groups around it into account.
  bool IsShown() const;
  bool IsEnabled() const;

  // Layout has two passes: Measure from the leaves up, then Arrange from the root down.
  void Measure();
  Size MinSize() const { return min_size_; }
  void Arrange(const Rect& place, const Rect& clip);
  void InvalidateLayout();
  // In pixels of the window's picture.
  const Rect& Place() const { return place_; }
  const Rect& Visible() const { return visible_; }
  // Scrolls, or turns to the page, so that `inner`, which lies somewhere in this gadget, is seen.
  virtual void Reveal(const Gadget& /*inner*/) {}
  PixelPoint ToLocal(PixelPoint screen) const;
  PixelPoint ToScreen(PixelPoint local) const;

  // Children are painted afterwards.
  virtual void Paint(Surface& /*surface*/, const Look& /*look*/) {}
  // Returns whether the input was handled.
  virtual bool Input(const InputMessage& /*input*/) { return false; }
  virtual bool TakesFocus() const { return false; }
  virtual void FocusChanged(bool /*focused*/) {}
  bool HasFocus() const;

  virtual GeData Value() const { return {}; }
  // Returns false if the gadget has no such value.
  virtual bool SetValue(const GeData& /*value*/) { return false; }
  // Sets the value from code, which ends a mixed state.
  bool Assign(const GeData& value);
  virtual void SetRange(const NumberRange& /*range*/) {}
  // What the user reads in it.
  virtual String Text() const { return {}; }
  virtual Menu Choices() const { return {}; }
  void SetMixed(bool mixed) { mixed_ = mixed; }
  bool IsMixed() const { return mixed_; }

 protected:
  // The children are measured by then.
  virtual Size ContentSize() = 0;
  virtual void ArrangeContent() {}
  // Tells the dialog that the user operated the gadget.
  void SendCommand(BaseContainer message = BaseContainer());

  List children_;

 private:
  Panel* panel_ = nullptr;
  Gadget* parent_ = nullptr;
  GadgetSlot slot_;
  bool hidden_ = false;
  bool enabled_ = true;
  bool mixed_ = false;
  Size min_size_;
  Rect place_;
  Rect visible_;
  LiveCount live_{"Gadget"};
};

// Follows the held button until it is released, calling `moved` with each screen position.
void FollowPointer(const std::function<void(PixelPoint)>& moved);

}  // namespace host
