#include "host/dialogs/user_area.h"

#include <utility>

#include "host/dialogs/area_gadget.h"
#include "host/dialogs/desktop.h"
#include "host/dialogs/window.h"
#include "host/system/pointer.h"

namespace host {
namespace {

FinePoint Fine(PixelPoint point) {
  return {double(point.x), double(point.y)};
}

}  // namespace

GeUserArea::~GeUserArea() {
  if (gadget_ != nullptr) gadget_->Release();
}

Rect GeUserArea::Bounds() const {
  return gadget_ == nullptr ? Rect() : gadget_->Canvas().Bounds();
}

Rect GeUserArea::GetVisibleRect() const {
  if (gadget_ == nullptr || !gadget_->IsShown()) return {};
  return gadget_->Visible().Moved(-gadget_->Place().x, -gadget_->Place().y);
}

GeDialog* GeUserArea::GetDialog() const {
  return gadget_ == nullptr ? nullptr : gadget_->GetPanel()->Dialog();
}

std::optional<std::int32_t> GeUserArea::GetId() const {
  return gadget_ == nullptr ? std::nullopt : std::optional(gadget_->Id());
}

PixelPoint GeUserArea::Global2Local(PixelPoint screen) const {
  return gadget_ == nullptr ? screen : gadget_->ToLocal(screen);
}

void GeUserArea::Redraw() {
  if (gadget_ != nullptr) gadget_->Invalidate();
}

void GeUserArea::LayoutChanged() {
  if (gadget_ != nullptr) gadget_->InvalidateLayout();
}

bool GeUserArea::HasFocus() const {
  return gadget_ != nullptr && gadget_->HasFocus();
}

void GeUserArea::TakeFocus() {
  if (gadget_ != nullptr) gadget_->GetPanel()->GetWindow().SetFocus(gadget_);
}

void GeUserArea::SetTimer(int milliseconds) {
  if (gadget_ != nullptr) gadget_->SetTimer(milliseconds);
}

bool GeUserArea::SendParentMessage(const BaseContainer& message) {
  return gadget_ != nullptr && gadget_->GetPanel()->SendMessage(message);
}

std::optional<MouseDragStep> GeUserArea::MouseDrag() {
  CapturePointer();
  RefreshWindows();
  const PointerState before = GetPointer();
  const PointerProgress progress = AdvancePointer();
  drag_escaped_ = progress == PointerProgress::kEscaped;
  if (progress != PointerProgress::kMoved) return {};
  const PointerState& now = GetPointer();
  return MouseDragStep{before.x - now.x, before.y - now.y, now.qualifier};
}

bool GeUserArea::MouseDragEnd() {
  ReleasePointer();
  return !std::exchange(drag_escaped_, false);
}

std::optional<AreaPointer> GeUserArea::ReadPointer() {
  RefreshWindows();
  BaseContainer state;
  if (!GetInputState(BFM_INPUT_MOUSE, BFM_INPUT_MOUSELEFT, state)) return {};
  return AreaPointer{Global2Local({state.GetInt32(BFM_INPUT_X), state.GetInt32(BFM_INPUT_Y)}),
                     state.GetBool(BFM_INPUT_VALUE), state.GetInt32(BFM_INPUT_QUALIFIER)};
}

void GeUserArea::SetClippingRegion(const Rect& clip) {
  if (gadget_ != nullptr) gadget_->Canvas().SetClip(clip);
}

void GeUserArea::DrawSetPen(const Vector& colour) {
  pen_ = ToRgb8(colour);
}

void GeUserArea::DrawRectangle(const PixelBox& box) {
  if (gadget_ == nullptr) return;
  gadget_->Canvas().Fill({box.x1, box.y1, box.x2 - box.x1 + 1, box.y2 - box.y1 + 1}, pen_);
}

void GeUserArea::DrawLine(PixelPoint from, PixelPoint to) {
  if (gadget_ != nullptr) gadget_->Canvas().Line(from, to, pen_);
}

void GeUserArea::DrawCircleFill(PixelPoint centre, double radius) {
  if (gadget_ != nullptr) gadget_->Canvas().FillCircle(Fine(centre), radius, pen_);
}

void GeUserArea::DrawCircleLine(PixelPoint centre, double radius) {
  if (gadget_ != nullptr) gadget_->Canvas().OutlineCircle(Fine(centre), radius, pen_);
}

void GeUserArea::DrawBitmap(const BaseBitmap& bitmap, const Rect& target, const Rect& source) {
  if (gadget_ != nullptr) gadget_->Canvas().Bitmap(bitmap, source, target, pen_);
}

void GeUserArea::DrawSetTextCol(const Vector& text, const std::optional<Vector>& background) {
  text_colour_ = ToRgb8(text);
  text_background_ = background ? std::optional(ToRgb8(*background)) : std::nullopt;
}

int GeUserArea::DrawText(const String& text, PixelPoint top_left) {
  Font& font = GetInterfaceFont(font_);
  const Rect box = {top_left.x, top_left.y, font.Width(text), DrawGetFontHeight()};
  if (gadget_ == nullptr) return box.width;
  Surface& canvas = gadget_->Canvas();
  if (text_background_) canvas.Fill(box, *text_background_);
  canvas.Text(text, {box.x, box.y + InterfaceBaseline()}, font, text_colour_);
  gadget_->NoteText(text, Intersection(box, canvas.Clip()));
  return box.width;
}

int GeUserArea::DrawGetTextWidth(const String& text) const {
  return GetInterfaceFont(font_).Width(text);
}

}  // namespace host
