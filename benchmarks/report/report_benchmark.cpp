// Laying out the table of a large rig, compared with measuring its texts, and writing a PDF with
// pictures, compared with compressing their pixels.
#include <benchmark/benchmark.h>
#include <malloc.h>
#include <zlib.h>

#include <random>

#include "engine/report/page_layout.h"
#include "engine/report/pdf.h"
#include "engine/report/table_layout.h"
#include "tests/support/report_samples.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

constexpr int kImages = 12;
constexpr int kImageWidth = 611;  // of two frames side by side
constexpr int kImageHeight = 382;

ReportTable RigTable() {
  return FillReportTable(TableSource::kPlacement, SampleScene({SampleRig("Rig", 64, 64)}));
}

void LayOutTable(benchmark::State& state) {
  // Or the allocator returns the 4 MB of draw items to the system after every round, and the next
  // round measures page faults.
  mallopt(M_TRIM_THRESHOLD, 64 << 20);
  const ReportTable table = RigTable();
  for (auto _ : state) {
    PageFlow flow(SampleFonts());
    FlowTable(flow, table);
    benchmark::DoNotOptimize(flow.Finish());
  }
  state.counters["allowed"] = 3;
}

void MeasureTexts(benchmark::State& state) {
  const ReportTable table = RigTable();
  const ReportFonts& fonts = SampleFonts();
  for (auto _ : state) {
    double width = 0;
    for (const ReportRow& row : table.rows) {
      for (const ReportCell& cell : row.cells) width += fonts.MeasureText(cell.text, {8});
    }
    benchmark::DoNotOptimize(width);
  }
}

// Gradients with a little noise, which compress like renders.
std::vector<std::vector<std::uint8_t>> Pictures() {
  std::minstd_rand noise;
  std::vector<std::vector<std::uint8_t>> pictures(kImages);
  for (std::vector<std::uint8_t>& bytes : pictures) {
    for (int i = 0; i < 3 * kImageWidth * kImageHeight; ++i) {
      bytes.push_back(static_cast<std::uint8_t>(i % (3 * kImageWidth) / 8 + noise() % 3));
    }
  }
  return pictures;
}

void WritePdf(benchmark::State& state) {
  const auto pictures = Pictures();
  const Report report = ReportOf({BlockKind::kAllViews});
  const std::vector<ReportPage> pages = LayoutReportPages(
      report, SampleScene(std::vector(kImages, SampleProjector("Projector"))), SampleFonts());
  const auto images = [&](const FrameKey& key) {
    return RgbPixels{kImageWidth, kImageHeight, pictures[key.frame].data()};
  };
  const ScratchFolder folder;
  for (auto _ : state) {
    const std::string error =
        WritePdfReport(folder.Path() / "report.pdf", pages, report, images, SampleFonts());
    if (!error.empty()) state.SkipWithError(error.c_str());
  }
  state.counters["allowed"] = 2;
}

void CompressPixels(benchmark::State& state) {
  const auto pictures = Pictures();
  std::vector<Bytef> packed(compressBound(pictures[0].size()));
  for (auto _ : state) {
    for (const std::vector<std::uint8_t>& bytes : pictures) {
      uLongf size = packed.size();
      benchmark::DoNotOptimize(compress(packed.data(), &size, bytes.data(), bytes.size()));
    }
  }
}

BENCHMARK(LayOutTable)->Name("report/table_of_4096");
BENCHMARK(MeasureTexts)->Name("report/table_of_4096/yardstick");
BENCHMARK(WritePdf)->Name("report/pdf_with_12_images");
BENCHMARK(CompressPixels)->Name("report/pdf_with_12_images/yardstick");

}  // namespace
}  // namespace kavel
