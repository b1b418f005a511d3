// The throw-ratio gauge and scale as JSON. Main thread.
#pragma once

#include <vector>

#include "engine/base/json.h"
#include "engine/optics/gauge.h"

namespace kavel {

// "None", "One" or "Several".
const char* CoverageText(std::int32_t cover_count);

// [low, high], or null for a window without a positive bound.
Json GaugeBarSpan(const LensThrowWindow& window);
Json GaugeLensPick(const LensThrowWindow& window, std::int32_t current_lens_id, double current_tr);

// Every band shows its window's own range, whatever `request` says about the formula range.
Json BuildTrScale(const std::vector<LensThrowWindow>& windows, GaugeRequest request);
// The scale that the optics update writes for a calculation's context and inputs.
Json RecalcTrScale(const Json& context, const Json& inputs);

// Replays the gauge and the scale for every model of the catalogue. Throws if none is loaded.
Json GaugeDbScan();

}  // namespace kavel
