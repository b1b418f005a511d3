/*
 * Paints an illuminance map in false colours over a finished render. Execute reads the settings,
 * gathers the lit projectors and, if shadows are on, updates their shadow masks before MapPainter
 * gets the beams. The painter fixes the lux range first, then goes down the region in bands: it
 * collects the fragments of a band, computes their lux in parallel tasks and blends them into the
 * picture line by line. LumaShadePixel uses the same blending for a single pixel, with the default
 * gradient.
 */
#include "plugin/illuminance/luma_video_post.h"

#include <algorithm>
#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "engine/display/colours.h"
#include "host/loop/parallel.h"
#include "host/plugins/registration.h"
#include "host/plugins/video_post_data.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/illuminance/illuminance.h"
#include "plugin/illuminance/luma_settings.h"

namespace kavel {
namespace {

constexpr int kColourChannels = 3;
constexpr int kBandRows = 16;  // bounds the memory for fragments
// Applies to rows and columns alike, so the search for the peak looks at about one pixel in
// sixteen.
constexpr int kPeakStride = 4;
constexpr int kSamplesPerTask = 256;

// Shared by the render and LumaShadePixel, so that both turn lux into colour by the same rules.
RampBlending BlendingOf(const std::vector<Rgb>& colour_table, const LumaShading& shading) {
  return {.stops = colour_table,
          .lo = shading.range_min,
          .span = shading.span,
          .keep_non_positive = shading.show_unlit,
          .gamma = shading.linear,
          .opacity = shading.opacity};
}

// Paints the map over one finished picture.
class MapPainter {
 public:
  // Keeps references to both arguments, which must outlive the painter. The volume is dereferenced
  // here already, so HasFinishedPicture has to pass first.
  MapPainter(const host::VideoPostStruct& call, const LumaBeamSet& beams)
      : call_(call), beams_(beams), region_(call.volume->GetRegion()) {}

  // A stop leaves the finished bands painted.
  host::RenderResult Paint(const LumaMapSettings& settings) const {
    const int channels = call_.rgba->GetChannels();
    // A picture without three colour channels or an empty region has nothing to paint, which is no
    // reason to fail the render.
    if (channels < kColourChannels || region_.Width() < 1) return host::RenderResult::kOk;
    // A fixed range needs no peak and takes 0, so an empty value here can only mean that the
    // render was asked to stop.
    const std::optional<double> peak = settings.auto_range ? FindPeakLux() : 0;
    if (!peak) return host::RenderResult::kOk;
    const auto [lo, hi] =
        LumaDisplayRange(settings.auto_range, *peak, settings.min_lux, settings.max_lux);
    const RampBlending blending =
        BlendingOf(settings.colour_table, {.show_unlit = settings.show_unlit,
                                           .linear = call_.linear_workflow,
                                           .range_min = lo,
                                           .span = hi - lo,
                                           .opacity = static_cast<float>(settings.opacity)});

    // One buffer serves all lines. It is made before the first band, so running out of memory
    // leaves the picture unchanged.
    std::vector<float> line = call_.rgba->AllocLine(region_.Width());
    if (line.empty()) return host::RenderResult::kOutOfMemory;
    for (int top = region_.top; top <= region_.bottom; top += kBandRows) {
      // The bottom row is inclusive: a region of rows 0 to 39 gives the bands 0 to 15, 16 to 31
      // and 32 to 39.
      if (!PaintBand(top, std::min(top + kBandRows - 1, region_.bottom), blending, line)) break;
    }
    return host::RenderResult::kOk;
  }

 private:
  host::FragmentRow FragmentsOf(int y) const {
    return call_.volume->GetFragments(region_.left, y, region_.Width());
  }

  // Nullopt when the render is asked to stop.
  std::optional<std::vector<ValueSample>> ComputeSampleLux(
      std::span<const host::Fragment> fragments) const {
    const auto count = static_cast<int>(fragments.size());
    std::vector<ValueSample> samples(count);
    // The division rounds up so that a last, shorter task takes the rest: 600 fragments make three
    // tasks, of 256, 256 and 88. Each task writes only its own samples, so they need no lock.
    host::ForEachIndex((count + kSamplesPerTask - 1) / kSamplesPerTask, [&](int task) {
      for (int i = task * kSamplesPerTask; i < std::min(count, (task + 1) * kSamplesPerTask); ++i) {
        const auto& [position, weight] = fragments[i];
        samples[i].weight = weight;
        // Without coverage the beams are not evaluated and the value stays as it was initialised.
        if (weight > 0) samples[i].value = LumaLuxAtPoint(beams_, ToDreulPoint(position));
      }
    });
    if (host::AsksToStop(call_.thread)) return std::nullopt;
    return samples;
  }

  // From a coarse grid of pixels. Nullopt when the render is asked to stop.
  std::optional<double> FindPeakLux() const {
    std::vector<host::Fragment> fragments;
    for (int y = region_.top; y <= region_.bottom; y += kPeakStride) {
      const host::FragmentRow row = FragmentsOf(y);
      for (int x = 0; x < region_.Width(); x += kPeakStride) {
        // Only the first fragment of a pixel counts. Its weight is set to 1, whatever its
        // coverage, because ComputeSampleLux skips fragments of weight 0.
        if (!row.At(x).empty()) fragments.push_back({row.At(x).front().position, 1});
      }
    }
    const auto samples = ComputeSampleLux(fragments);
    if (!samples) return std::nullopt;
    // Starting at 0 gives a region without surfaces a peak of 0, which Paint can tell from a stop.
    double peak = 0;
    for (const ValueSample& sample : *samples) peak = std::max(peak, sample.value);
    return peak;
  }

  // Returns false, painting nothing, when the render is asked to stop.
  bool PaintBand(int top, int bottom, const RampBlending& blending, std::span<float> line) const {
    std::vector<host::Fragment> fragments;
    std::vector<std::size_t> starts;  // of each pixel's fragments, and the end of the last
    for (int y = top; y <= bottom; ++y) {
      const host::FragmentRow row = FragmentsOf(y);
      for (int x = 0; x < region_.Width(); ++x) {
        // Pixels with 2, 0 and 1 fragments give the starts 0, 2, 2 and, from the push after the
        // loops, 3. An empty pixel thus has the same start as the next one.
        starts.push_back(fragments.size());
        const std::span<const host::Fragment> of_pixel = row.At(x);
        fragments.insert(fragments.end(), of_pixel.begin(), of_pixel.end());
      }
    }
    starts.push_back(fragments.size());
    const auto samples = ComputeSampleLux(fragments);
    // The lux of the whole band is known before its first line is written, so a stop never leaves
    // a band half painted.
    if (!samples) return false;
    for (int y = top; y <= bottom; ++y) {
      if (!call_.rgba->GetLine(region_.left, y, line)) continue;
      // With a width of 100, the second row of the band begins at starts[100]. The span is not cut
      // to the width, since the last pixel also needs the entry after its own.
      BlendRow(line, *samples, std::span(starts).subspan((y - top) * region_.Width()), blending);
      // A line that could be read fits.
      static_cast<void>(call_.rgba->SetLine(region_.left, y, line));
    }
    return true;
  }

  void BlendRow(std::span<float> line, std::span<const ValueSample> samples,
                std::span<const std::size_t> starts, const RampBlending& blending) const {
    for (int x = 0; x < region_.Width(); ++x) {
      // Steps by the real channel count but changes only the first three, so further channels are
      // written back as they were read.
      const std::span<float> rgb = line.subspan(x * call_.rgba->GetChannels());
      FloatPixel pixel = {rgb[0], rgb[1], rgb[2]};
      BlendRampSamples(pixel, samples.subspan(starts[x], starts[x + 1] - starts[x]), blending);
      std::ranges::copy(std::array{pixel.r, pixel.g, pixel.b}, rgb.begin());
    }
  }

  const host::VideoPostStruct& call_;
  const LumaBeamSet& beams_;
  host::PixelRegion region_;
};

// Lets through only the closing call of the render step, and only if it ended without an error or
// a stop. The pointer tests are what allows MapPainter to dereference both.
bool HasFinishedPicture(const host::VideoPostStruct& call) {
  return call.call == host::VideoPostCall::kRender && !call.open &&
         call.error == host::RenderResult::kOk && !host::AsksToStop(call.thread) &&
         call.rgba != nullptr && call.volume != nullptr;
}

class LumaMapVideoPost : public host::VideoPostData {
 public:
  bool Init(host::BaseList2D& node) override {
    host::BaseContainer* data = node.GetDataInstance();
    if (data == nullptr) return false;
    const auto set_defaults = [data](const auto&... param) {
      (Set(*data, param, param.fallback), ...);
    };
    Set(*data, LUMA_OPACITY, 1.0);
    set_defaults(LUMA_SHOW_UNLIT, LUMA_SHOW_LEGEND, LUMA_AUTO_RANGE, LUMA_MIN_LUX, LUMA_MAX_LUX,
                 LUMA_CELL_SIZE, LUMA_EDGE_REFINEMENT, LUMA_SHADOWS);
    const host::GeData gradient = MakeDefaultLumaGradient();
    // Without a gradient the post could not be mapped to colours, so its creation fails instead.
    if (gradient.IsNil()) return false;
    data->SetData(LUMA_GRADIENT, gradient);
    return true;
  }

  // The upper limit is greyed out while the range is automatic; the lower one stays editable.
  bool GetDEnabling(const host::BaseList2D& node, const host::DescId& id) const override {
    return id.id != LUMA_MAX_LUX.id || !GetOr(node.Data(), LUMA_AUTO_RANGE, false);
  }

  // The painter reads positions and coverage from the fragments after the render, so the renderer
  // must not discard them.
  std::int32_t GetRenderInfo(const host::BaseVideoPost&) const override {
    return host::kKeepFragments;
  }

  bool RenderEngineCheck(const host::BaseVideoPost&, std::int32_t engine) const override {
    return engine != host::RENDERENGINE_PREVIEW;
  }

  // Whatever leaves nothing to map, such as unusable settings or no lit projector, returns kOk, so
  // that the render itself goes on.
  host::RenderResult Execute(host::BaseVideoPost& node,
                             const host::VideoPostStruct& call) override {
    if (!HasFinishedPicture(call)) return host::RenderResult::kOk;
    const std::optional<LumaMapSettings> settings = ReadLumaMapSettings(&node, call.document);
    if (!settings) return host::RenderResult::kOk;
    LitProjectors projectors = CollectLitProjectorSources(call.document);
    if (projectors.objects.empty()) return host::RenderResult::kOk;

    LumaScene scene(LumaScene::Use::kRender);
    // The masks must be in place before painting, because the painter only reads the beams.
    if (settings->shadows) {
      scene.Refresh(call.document);
      scene.UpdateShadowMasks(projectors.beam_set, projectors.objects);
    }
    return MapPainter(call, projectors.beam_set).Paint(*settings);
  }
};

}  // namespace

// Makes and samples the default gradient anew at each call. If that fails, the pixel is not
// touched.
bool LumaShadePixel(FloatPixel& pixel, std::span<const ValueSample> fragments,
                    const LumaShading& shading) {
  const auto table = SampleLumaGradient(MakeDefaultLumaGradient(), host::GetActiveDocument());
  return table && BlendRampSamples(pixel, fragments, BlendingOf(*table, shading));
}

bool RegisterLumaMapVideoPost() {
  return host::RegisterVideoPostPlugin(
      {.id = kLumaMapVideoPost,
       .name = "Luma Map",
       .allocate = [] { return std::make_unique<LumaMapVideoPost>(); },
       .description = "vplumamap",
       .priority = 500});
}

}  // namespace kavel
