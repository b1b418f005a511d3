// The specifications of the current model as labels and values. Both side edges can be dragged to
// change the card's width. Main thread.
#pragma once

#include <optional>

#include "plugin/search/search_area.h"

namespace kavel {

inline constexpr int kMinCardWidth = 120;

class ModelCardArea final : public SearchArea {
 public:
  using SearchArea::SearchArea;

  // Nullopt is automatic. Applies at the next layout.
  void SetPreferredWidth(std::optional<int> width) { preferred_width_ = width; }

  host::Size GetMinSize() override { return {preferred_width_.value_or(Scaled(212)), 200}; }
  bool InputEvent(const host::BaseContainer& message) override;
  bool Message(const host::BaseContainer& message, host::BaseContainer& result) override;

 private:
  void Draw() override;
  void DrawSpecRow(const SpecRow& row, const host::Rect& place);
  void DrawCardGrip(int x);

  std::optional<CardEdge> EdgeAt(host::PixelPoint at);
  void DragCardEdge(CardEdge edge);

  std::optional<int> preferred_width_;
};

}  // namespace kavel
