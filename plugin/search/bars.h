// The small areas of the search window: its header, the chips, the tabs and the bars of the two
// pages. Main thread.
#pragma once

#include <string>
#include <utility>

#include "plugin/search/search_area.h"

namespace kavel {

class SearchHeaderArea final : public SearchArea {
 public:
  using SearchArea::SearchArea;
  host::Size GetMinSize() override { return {320, 44}; }
  void SetVersion(std::string version) { version_ = std::move(version); }

 private:
  void Draw() override;

  std::string version_;  // of the catalogue; may be empty
};

// A bar of pills that end in a mark.
class PillBarArea : public SearchArea {
 public:
  using SearchArea::SearchArea;

 protected:
  int MarkedPillWidth(std::string_view text);
  // Both draw at `x` in the middle of the bar. The first returns the centre of the mark's place.
  host::PixelPoint DrawMarkedPill(int x, std::string_view text, const PillStyle& colours,
                                  SearchAction action, std::int32_t value);
  void DrawRemovablePill(int x, std::string_view text, const PillStyle& colours,
                         SearchAction action, std::int32_t value);
  // Draws the background and the title of a page's bar. Returns where its pills start.
  int BeginPageBar(std::string_view title, unsigned rounded_corners);
};

class FilterChipsArea final : public PillBarArea {
 public:
  using PillBarArea::PillBarArea;
  host::Size GetMinSize() override { return {320, LineHeight() + 12}; }

 private:
  void Draw() override;
};

class GroupByBarArea final : public PillBarArea {
 public:
  using PillBarArea::PillBarArea;
  host::Size GetMinSize() override { return {320, LineHeight() + 14}; }

 private:
  void Draw() override;
  // Returns where they end.
  int DrawLevels(int x);
};

class CompareBarArea final : public PillBarArea {
 public:
  using PillBarArea::PillBarArea;
  host::Size GetMinSize() override { return {320, LineHeight() + 14}; }

 private:
  void Draw() override;
};

class ResultTabsArea final : public SearchArea {
 public:
  using SearchArea::SearchArea;
  host::Size GetMinSize() override { return {480, LineHeight() + 16}; }

 private:
  void Draw() override;
  host::Rect DrawTab(int x, SearchTab tab, std::string_view label, std::size_t count);
};

class SpecTitleArea final : public SearchArea {
 public:
  using SearchArea::SearchArea;
  host::Size GetMinSize() override { return {Scaled(320), LineHeight() + 13}; }

 private:
  void Draw() override;
};

class DividerArea final : public SearchArea {
 public:
  using SearchArea::SearchArea;
  host::Size GetMinSize() override { return {100, 1}; }

 private:
  void Draw() override { Fill(Bounds(), Accents().rule); }
};

}  // namespace kavel
