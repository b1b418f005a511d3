/*
 * Times the drawing and text handling of list areas in a real dialog, in three pairs: a long list
 * against a short one, shortening a text against measuring it, and a large area full of text
 * against filling as many pixels. Stage opens the session and a window around an area it refers to
 * but does not own, so the area is created first and must outlive it. The text benchmarks never
 * redraw, but still keep a Stage alive while they measure, for its font.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <string>
#include <vector>

#include "engine/base/build_folders.h"
#include "host/dialogs/dialog.h"
#include "host/driver/session.h"
#include "plugin/interface/list_area.h"

namespace kavel {
namespace {

// A session with the font, and a window that shows one area.
class Stage : public host::GeDialog {
 public:
  Stage(host::GeUserArea& area, host::Size size) : area_(area) {
    const auto yes = [](auto...) { return true; };
    // Stubs stand in for the plugin's start, end and message functions, so its own start-up does
    // not run.
    session_.LinkModule({yes, [] {}, yes}, BuildFolder() / "plugins/kavel");
    Open({.size = size});
    host::RunUntilIdle();
  }

  bool CreateLayout() override {
    return AddUserArea(0, host::BFH_SCALEFIT | host::BFV_SCALEFIT, area_);
  }

  void TimeRedraws(benchmark::State& state) {
    for (auto _ : state) {
      // The request and one turn of the host's loop are timed together, so the painting counts
      // whichever of them does it.
      area_.Redraw();
      host::RunTurn();
    }
  }

 private:
  host::Session session_;
  host::GeUserArea& area_;
};

class ModelList final : public ListUserArea {
 public:
  explicit ModelList(int count) {
    for (int i = 0; i < count; ++i) names_.push_back("Norvessa NV-" + std::to_string(10000 + i));
    // Row 8000 of 10,000 or row 40 of 50, so neither list is timed at its top.
    SetPendingRow(count * 4 / 5);
  }

 private:
  void Draw() override {
    DrawRows(static_cast<int>(names_.size()), [this](int index, const host::Rect& row) {
      DrawRow(row, index, names_[index], "12", false);
      AddHit(BelowHeader(row), 1, index);
    });
    // Drawn after the rows, so that it covers one scrolled partly beneath it.
    DrawHeader("MODEL", "");
  }

  std::vector<std::string> names_;
};

void RedrawList(benchmark::State& state, int rows) {
  ModelList list(rows);
  // The height fits 30 rows for either list, so a difference in time comes from the rows out of
  // view.
  Stage(list, {380, list.HeaderHeight() + 30 * list.RowHeight()}).TimeRedraws(state);
}

void LongList(benchmark::State& state) {
  RedrawList(state, 10'000);
  state.counters["allowed"] = 1.2;
}
BENCHMARK(LongList)->Name("interface/list_of_10000_rows");

void ShortList(benchmark::State& state) {
  RedrawList(state, 50);
}
BENCHMARK(ShortList)->Name("interface/list_of_10000_rows/yardstick");

std::string TextOfLength(int characters) {
  std::string text;
  // The piece has 25 characters, so 200 gives eight copies. The division drops a remainder, and
  // fewer than 25 gives an empty text.
  for (int i = 0; i < characters / 25; ++i) text += "Façade nord, 21000 lm 4K ";
  return text;
}

void Shorten(benchmark::State& state) {
  host::GeUserArea area;
  const Stage stage(area, {});
  const std::string text = TextOfLength(200);
  const int quarter = UserAreaTextWidth(area, text) / 4;
  for (auto _ : state) benchmark::DoNotOptimize(FitTextToWidth(area, text, quarter));
  // About 50 of the 200 characters fit. Dropping one at a time and measuring again would take some
  // 150 measurements, far beyond this limit.
  state.counters["allowed"] = 6;
}
BENCHMARK(Shorten)->Name("interface/shorten_200_characters");

void Measure(benchmark::State& state) {
  host::GeUserArea area;
  const Stage stage(area, {});
  const std::string text = TextOfLength(200);
  for (auto _ : state) benchmark::DoNotOptimize(UserAreaTextWidth(area, text));
}
BENCHMARK(Measure)->Name("interface/shorten_200_characters/yardstick");

constexpr host::Size kLargeArea = {1240, 860};

// 30 rows of 4 cells of 25 characters.
class Table final : public ListUserArea {
  void Draw() override {
    for (int cell = 0; cell < 120; ++cell) {
      // Cell 5 lands at (310, 38), and the last one, 119, at (910, 822), inside the large area.
      UserAreaDrawText(*this, {10 + cell % 4 * 300, 10 + cell / 4 * 28}, text_,
                       {Colours().text_normal, Colours().background});
    }
  }

  std::string text_ = TextOfLength(25);
};

void LargeArea(benchmark::State& state) {
  Table table;
  Stage(table, kLargeArea).TimeRedraws(state);
  state.counters["allowed"] = 10;
}
BENCHMARK(LargeArea)->Name("interface/area_with_3000_characters");

void FillPixels(benchmark::State& state) {
  std::vector<std::uint32_t> pixels(kLargeArea.width * kLargeArea.height);
  for (auto _ : state) {
    std::ranges::fill(pixels, 0x2B2B2B);
    // Together these make the compiler treat the pixels as read, so it cannot drop the fill.
    benchmark::DoNotOptimize(pixels.data());
    benchmark::ClobberMemory();
  }
}
BENCHMARK(FillPixels)->Name("interface/area_with_3000_characters/yardstick");

}  // namespace
}  // namespace kavel
