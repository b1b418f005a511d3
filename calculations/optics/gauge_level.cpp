// Level L14: the throw-ratio gauge of the viewport and the scale of the attribute manager.
#include <stdexcept>
#include <string>

#include "calculations/calculation.h"
#include "calculations/levels.h"
#include "calculations/optics/gauge_json.h"
#include "calculations/optics/lens_window_json.h"
#include "plugin/projector/optics/viewport_gauge.h"
#include "plugin/projector/parameters/parameters.h"

namespace kavel {
namespace {

// Holds nothing but the mode, because ViewportTrEditable and GaugeTrChangeApplies take a parameter
// container and not a bare mode. An unknown mode text throws in ParseCalcMode.
host::BaseContainer ReadModeParameter(const Json& input) {
  host::BaseContainer data;
  Set(data, PROJECTOR_CALC_MODE, ParseCalcMode(input.at("mode")));
  return data;
}

Json Scan(const Json&) {
  return GaugeDbScan();
}

Json Coverage(const Json& input) {
  return CoverageText(JsonIntegerAt(input, "cover_count"));
}

Json Mounted(const Json& input) {
  const bool locked = JsonFlagAt(input, "lens_locked");
  return LensMounted(locked, JsonIntegerAt(input, "cover_count"));
}

Json Editable(const Json& input) {
  const std::string surface = JsonTextAt(input, "surface");
  const host::BaseContainer data = ReadModeParameter(input);
  if (surface == "ViewportGauge") return ViewportTrEditable(data);
  // The viewport gauge has returned by now, so any other name is rejected here and does not fall
  // through to the scale's rule. The mode was parsed before this test, so a request with both a
  // bad mode and a bad surface reports the mode.
  if (surface != "AttributeScale") throw std::runtime_error("unknown surface: " + surface);
  return TrEditable(ModeIndex(Get(data, PROJECTOR_CALC_MODE)), kAttributeScale);
}

Json BarOrder(const Json& input) {
  return GaugeBarOrder(LensWindowsFromJson(input.at("windows")));
}

Json BarSpan(const Json& input) {
  return GaugeBarSpan(LensWindowFromJson(input.at("window")));
}

Json ChangeApplies(const Json& input) {
  host::BaseContainer data = ReadModeParameter(input);
  // GaugeTrChangeApplies gets the current ratio through the container and only the new one as an
  // argument, so this must be set before the call.
  Set(data, PROJECTOR_THROW_RATIO, JsonNumberAt(input, "current_tr"));
  return GaugeTrChangeApplies(data, JsonNumberAt(input, "new_tr"));
}

Json LensPick(const Json& input) {
  const LensThrowWindow window = LensWindowFromJson(input.at("window"));
  const double tr = JsonNumberAt(input, "current_tr");
  return GaugeLensPick(window, JsonIntegerAt(input, "current_lens_id"), tr);
}

Json Scale(const Json& input) {
  const std::vector<LensThrowWindow> windows = LensWindowsFromJson(input.at("windows"));
  GaugeRequest request;
  request.active_lens_id = JsonIntegerAt(input, "active_lens_id");
  request.tr = JsonNumberAt(input, "tr");
  request.lens_locked = JsonFlagAt(input, "lens_locked");
  request.custom_bounds = JsonFlagAt(input, "custom_bounds");
  request.fallback_lo = JsonNumberAt(input, "fallback_lo");
  request.fallback_hi = JsonNumberAt(input, "fallback_hi");
  // The one optional member: without "max_bands" the request carries 0. The key differs from the
  // field that it fills.
  request.max_entries = JsonIntegerOr(input, "max_bands", 0);
  return BuildTrScale(windows, request);
}

}  // namespace

// The keys are the names that callers send, and several differ from the functions they reach, as
// "CoverageState" does from Coverage. Renaming a key changes the interface; renaming a function
// does not.
Json GeneratorHookL14(const std::string& name, const Json& input) {
  static constexpr Calculation kCalculations[] = {
      {"DbScan", Scan},
      {"CoverageState", Coverage},
      {"LensMounted", Mounted},
      {"TrEditable", Editable},
      {"GaugeBarOrder", BarOrder},
      {"GaugeBarSpan", BarSpan},
      {"GaugeTrChangeApplies", ChangeApplies},
      {"GaugeLensPick", LensPick},
      {"BuildTrScale", Scale},
  };
  return Calculate(kCalculations, "generator: no L14 function ", name, input);
}

}  // namespace kavel
