/*
 * Keeps the tree of gadgets and the state that they share: panel, parent, slot, visibility and
 * place. Changes that affect sizes invalidate the window's layout; a later pass calls Measure and
 * then Arrange, which leave the sizes and places that painting and pointer handling use. User
 * actions go out through SendCommand to the panel.
 */
#include "host/dialogs/gadget.h"

#include <algorithm>
#include <utility>

#include "host/dialogs/window.h"
#include "host/system/pointer.h"

namespace host {

void Gadget::Insert(Panel& panel, Gadget* parent, const GadgetSlot& slot) {
  panel_ = &panel;
  parent_ = parent;
  slot_ = slot;
  if (parent != nullptr) parent->children_.push_back(shared_from_this());
  InvalidateLayout();
}

void Gadget::Remove() {
  // Erasing the gadget from its parent may drop the last other reference while this method still
  // runs.
  const std::shared_ptr<Gadget> alive = shared_from_this();
  // Must come before panel_ is cleared, since without a panel it does nothing.
  InvalidateLayout();
  // The list is emptied first, so a child that erases itself from its parent does not disturb this
  // loop.
  for (const std::shared_ptr<Gadget>& child : std::exchange(children_, {})) child->Remove();
  if (parent_ != nullptr) std::erase(parent_->children_, alive);
  panel_ = nullptr;
  parent_ = nullptr;
}

void Gadget::MoveLast() {
  List& siblings = parent_->children_;
  const auto self = std::ranges::find(siblings, shared_from_this());
  // Moving B in A B C D gives A C D B; the others keep their order.
  std::rotate(self, self + 1, siblings.end());
  InvalidateLayout();
}

void Gadget::SetLeastWidth(int width) {
  if (std::exchange(slot_.size.width, width) != width) InvalidateLayout();
}

Gadget::List Gadget::Subtree() {
  List all;
  List pending = {shared_from_this()};
  while (!pending.empty()) {
    all.push_back(std::move(pending.back()));
    pending.pop_back();
    // Children are pushed in reverse because the last one pending is taken first. A root with A,
    // holding A1, and B gives root, A, A1, B.
    pending.insert(pending.end(), all.back()->children_.rbegin(), all.back()->children_.rend());
  }
  return all;
}

void Gadget::SetHidden(bool hidden) {
  if (std::exchange(hidden_, hidden) != hidden) InvalidateLayout();
}

bool Gadget::IsShown() const {
  return panel_ != nullptr && !hidden_ && (parent_ == nullptr || parent_->IsShown());
}

bool Gadget::IsEnabled() const {
  return enabled_ && (parent_ == nullptr || parent_->IsEnabled());
}

void Gadget::Measure() {
  for (const std::shared_ptr<Gadget>& child : List(children_)) {
    if (!child->hidden_) child->Measure();
  }
  // Follows the loop because a group adds up the minimum sizes of its children.
  min_size_ = Max(slot_.size, ContentSize());
}

void Gadget::Arrange(const Rect& place, const Rect& clip) {
  place_ = place;
  visible_ = Intersection(place, clip);
  ArrangeContent();
}

void Gadget::InvalidateLayout() {
  if (panel_ != nullptr) panel_->GetWindow().InvalidateLayout();
}

PixelPoint Gadget::ToScreen(PixelPoint local) const {
  const PixelPoint window = panel_ == nullptr ? PixelPoint() : panel_->GetWindow().Origin();
  return {window.x + place_.x + local.x, window.y + place_.y + local.y};
}

PixelPoint Gadget::ToLocal(PixelPoint screen) const {
  const PixelPoint corner = ToScreen({});
  return {screen.x - corner.x, screen.y - corner.y};
}

bool Gadget::HasFocus() const {
  return panel_ != nullptr && panel_->GetWindow().Focus().get() == this;
}

bool Gadget::Assign(const GeData& value) {
  // The mixed state ends even if SetValue refuses the value.
  mixed_ = false;
  return SetValue(value);
}

void Gadget::SendCommand(BaseContainer message) {
  if (panel_ == nullptr) return;
  mixed_ = false;
  message.SetId(BFM_ACTION);
  message.SetData(BFM_ACTION_ID, Id());
  message.SetData(BFM_ACTION_VALUE, Value());
  panel_->SendMessage(message);
}

void FollowPointer(const std::function<void(PixelPoint)>& moved) {
  CapturePointer();
  while (AdvancePointer() == PointerProgress::kMoved) {
    moved({static_cast<int>(GetPointer().x), static_cast<int>(GetPointer().y)});
  }
}

}  // namespace host
