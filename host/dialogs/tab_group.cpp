#include "host/dialogs/tab_group.h"

#include <utility>

#include "host/dialogs/groups.h"

namespace host {
namespace {

constexpr int kTabPadding = 9;
constexpr int kTabGap = 2;
constexpr int kBelowTabs = 8;

}  // namespace

void TabGroup::SetTabs(Menu tabs) {
  if (tabs == tabs_) return;
  tabs_ = std::move(tabs);
  for (const std::shared_ptr<Gadget>& page : List(children_)) {
    if (std::ranges::count(tabs_, page->Id(), &MenuItem::id) == 0) page->Remove();
  }
  for (const MenuItem& tab : tabs_) {
    const auto page = std::ranges::find(children_, tab.id, &Gadget::Id);
    if (page != children_.end()) {
      (*page)->MoveLast();
    } else {
      std::make_shared<ScrollGroup>()->Insert(*GetPanel(), this, {tab.id, 0, {}});
    }
  }
  const bool is_still_there = std::ranges::count(tabs_, shown_, &MenuItem::id) > 0;
  ShowPage(is_still_there || tabs_.empty() ? shown_ : tabs_.front().id);
}

void TabGroup::ShowPage(std::int32_t id) {
  shown_ = id;
  for (const std::shared_ptr<Gadget>& page : children_) page->SetHidden(page->Id() != id);
}

void TabGroup::Reveal(const Gadget& inner) {
  const Gadget* page = &inner;
  while (page->Parent() != this) page = page->Parent();
  ShowPage(page->Id());
}

std::vector<Rect> TabGroup::TabRects() const {
  std::vector<Rect> rects;
  if (tabs_.size() < 2) return rects;
  for (const MenuItem& tab : tabs_) {
    rects.push_back({rects.empty() ? 0 : rects.back().Right() + kTabGap, 0,
                     LabelWidth(tab.text) + 2 * kTabPadding, ControlHeight() + 2});
  }
  return rects;
}

int TabGroup::BarHeight() const {
  return tabs_.size() < 2 ? 0 : TabRects().back().height + kBelowTabs;
}

Size TabGroup::ContentSize() {
  const std::vector<Rect> tabs = TabRects();
  Size size = {tabs.empty() ? 0 : tabs.back().Right(), 0};
  for (const std::shared_ptr<Gadget>& page : children_) {
    if (!page->IsHidden()) size = Max(size, page->MinSize());
  }
  return {size.width, size.height + BarHeight()};
}

void TabGroup::ArrangeContent() {
  const Rect below_tabs = Intersection(Place(), Place().Moved(0, BarHeight()));
  for (const std::shared_ptr<Gadget>& page : children_) {
    if (!page->IsHidden()) page->Arrange(below_tabs, Visible());
  }
}

void TabGroup::Paint(Surface& surface, const Look& look) {
  const std::vector<Rect> rects = TabRects();
  for (std::size_t i = 0; i < rects.size(); ++i) {
    const Rect tab = rects[i].Moved(Place().x, Place().y);
    const bool shown = tabs_[i].id == shown_;
    surface.FillRounded(tab, 3, shown ? look.accent : look.heading);
    PaintLabel(surface, tabs_[i].text, tab, shown ? look.on_accent : look.text, Align::kCentre);
  }
}

bool TabGroup::Input(const InputMessage& input) {
  if (!input.IsMouse(BFM_INPUT_MOUSELEFT)) return false;
  const std::vector<Rect> rects = TabRects();
  const PixelPoint at = ToLocal(input.screen);
  const auto hit = std::ranges::find_if(rects, [at](const Rect& tab) { return tab.Contains(at); });
  if (hit != rects.end()) ShowPage(tabs_[hit - rects.begin()].id);
  return hit != rects.end();
}

}  // namespace host
