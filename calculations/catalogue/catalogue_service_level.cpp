// Level L10: the catalogue's state, its updates, and figures that it does not know.
#include <chrono>
#include <stdexcept>
#include <thread>

#include "calculations/calculation.h"
#include "calculations/catalogue/environment_report.h"
#include "calculations/levels.h"
#include "calculations/vector_json.h"
#include "engine/catalogue/projector_spec.h"
#include "engine/geometry/model_mesh.h"
#include "engine/update/feed.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/update/update.h"

namespace kavel {
namespace {

using std::chrono::milliseconds;

// The match is exact and case-sensitive, so "beta" throws just as an unknown name does.
UpdateChannel ChannelFromJson(const Json& input) {
  const std::string name = JsonTextAt(input, "channel");
  if (name == "Beta") return UpdateChannel::kBeta;
  if (name == "Production") return UpdateChannel::kProduction;
  throw std::runtime_error("unknown channel " + name);
}

// Returns the sum of the pauses.
milliseconds WaitForRunningDownload() {
  constexpr milliseconds kPause(100);
  // The steady clock keeps the limit at 120 seconds even if the system time is changed during the
  // wait.
  const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(120);
  milliseconds waited(0);
  // The loop also ends when the limit passes, so a return does not prove that the download has
  // finished.
  while (IsDatabaseDownloadRunning() && std::chrono::steady_clock::now() < limit) {
    std::this_thread::sleep_for(kPause);
    // Counts nominal pauses, not measured time: three rounds give 300 ms even if the thread slept
    // longer.
    waited += kPause;
  }
  return waited;
}

Json Environment(const Json&) {
  return BuildEnvReport();
}

Json ForceUpdate(const Json&) {
  // The wait comes before the sync, so that a download already under way can finish first.
  const milliseconds waited = WaitForRunningDownload();
  std::string version;
  std::string error;
  bool requires_newer_plugin = false;
  const bool ok = RunForcedDatabaseSync(version, error, requires_newer_plugin);
  // Fetched after the sync, so "loaded" and "projectors" describe the state that the sync left
  // behind. The shared pointer keeps the catalogue alive while its projectors are counted.
  const std::shared_ptr<const ProjectorDatabase> database = GetProjectorDatabase();
  return {{"ok", ok},
          {"version", version},
          {"error", error},
          {"waited_ms", waited.count()},
          {"requires_plugin_update", requires_newer_plugin},
          {"on_disk", InstalledDatabaseVersion(GetProjectorDatabasePath())},
          {"loaded", database != nullptr},
          {"projectors", database != nullptr ? database->Projectors().size() : 0}};
}

Json FeedUrl(const Json& input) {
  return {{"value", DatabaseFeedUrl(ChannelFromJson(input))}};
}

Json ChannelPath(const Json& input) {
  return {{"value", DatabaseChannelPath(ChannelFromJson(input))}};
}

// A negative figure counts as unknown, and zero does so only with "zero_too". So -1 gives true,
// and 0 gives true or false depending on the flag.
bool IsUnknownSpec(const Json& input) {
  const double value = JsonNumberAt(input, "value");
  const bool zero_too = JsonFlagAt(input, "zero_too");
  return value < 0 || (zero_too && value == 0);
}

Json IsUnknown(const Json& input) {
  return {{"value", IsUnknownSpec(input)}};
}

// "missing" is read before the choice is made, so it is required even when the value is known.
Json KnownOrMissing(const Json& input) {
  const double value = JsonNumberAt(input, "value");
  const double missing = JsonNumberAt(input, "missing");
  return {{"value", IsUnknownSpec(input) ? missing : value}};
}

Json Extents(const Json& input) {
  ModelMesh mesh;
  for (const Json& vertex : input.at("vertices")) {
    const Vector3D point = ParseVec3Json(vertex);
    mesh.vertices.push_back({point.x, point.y, point.z});
  }
  // Both corners are written whatever `valid` says, so a reader must look at "valid" before using
  // them.
  const auto [valid, low, high] = ComputeModelExtents(mesh);
  return {{"valid", valid},
          {"min", Vec3ToJson({low[0], low[1], low[2]})},
          {"max", Vec3ToJson({high[0], high[1], high[2]})}};
}

}  // namespace

Json ParityLevelL10(const std::string& name, const Json& input) {
  static constexpr Calculation kCalculations[] = {
      {"Env", Environment},
      {"ForceUpdate", ForceUpdate},
      {"DatabaseFeedUrl", FeedUrl},
      {"DatabaseChannelPath", ChannelPath},
      {"IsUnknownSpec", IsUnknown},
      {"SpecValue", KnownOrMissing},
      {"ComputeModelExtents", Extents},
  };
  return Calculate(kCalculations, "no L10 function ", name, input);
}

}  // namespace kavel
