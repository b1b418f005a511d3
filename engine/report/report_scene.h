// What the report knows about a scene: a snapshot of its projectors and cameras. Plain values.
// Lengths are centimetres in scene coordinates (Y up), angles degrees, and shifts percentages of
// half the picture. An empty text or optional is unknown.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/vector3d.h"

namespace kavel {

// Camera ids are one of the first two, or a prefix followed by 16 hexadecimal digits.
inline constexpr char kTopCameraId[] = "top";
inline constexpr char kViewCameraId[] = "view";
inline constexpr char kSceneCameraPrefix[] = "cam:";
inline constexpr char kProjectorCameraPrefix[] = "proj:";

std::string MakeCameraId(std::string_view prefix, std::uint64_t identity);
inline bool IsProjectorCameraId(std::string_view id) {
  return id.starts_with(kProjectorCameraPrefix);
}

struct ReportMachine {
  std::int32_t row = 0;              // 0 at the bottom
  std::int32_t column = 0;           // 0 on the right, seen from behind
  std::optional<Vector3D> position;  // of the lens
  std::optional<double> shift_h = 0;
  std::optional<double> shift_v = 0;
  // Whether the lens runs out of shift on that axis, and how far the picture then misses.
  bool residual_h = false;
  bool residual_v = false;
  double miss_distance = 0;
};

struct ReportRig {
  std::int32_t rows = 1;
  std::int32_t columns = 1;
  std::optional<double> vertical_pitch;
  std::optional<double> horizontal_pitch;
  bool fits = true;  // every machine reaches the common picture
};

struct ReportAngles {
  double heading = 0;
  double pitch = 0;
  double bank = 0;
};

struct ReportResolution {
  std::int32_t width = 1;
  std::int32_t height = 1;
};

struct ReportBeam {
  double distance = 0;
  double width = 0;
  std::optional<double> height;
  double throw_ratio = 0;
  std::optional<double> lumens;  // reaching the picture, from all machines
};

struct ReportProjector {
  std::string id;  // of its camera
  std::string name;
  std::string model;  // with the brand; empty if the catalogue lacks it
  std::string lens;
  std::optional<ReportResolution> resolution;
  // These three are for one machine.
  std::optional<double> rated_lumens;
  std::optional<double> power_w;
  std::optional<double> weight_kg;
  bool lit = true;
  bool shift_checked = false;  // the lens's shift range is known
  // Where an off-centre lens puts the picture without any shift.
  double lens_offset_h = 0;
  double lens_offset_v = 0;
  ReportAngles angles;
  std::optional<ReportBeam> beam;
  std::optional<ReportRig> rig;
  std::vector<ReportMachine> machines;  // at least one
};

// The number that the tables print for the projector, from its index in the scene.
std::string ProjectorNumberText(std::size_t index);

struct CameraChoice {
  std::string id;
  std::string label;
};

struct ReportScene {
  std::string document_name;
  std::string database_version;
  std::vector<ReportProjector> projectors;  // in scene order
  std::vector<CameraChoice> cameras;        // in menu order
  // Identifies the plan that rendered views belong to.
  std::uint64_t plan = 0;

  // Both return null for an unknown id.
  const CameraChoice* FindCamera(std::string_view id) const;
  const ReportProjector* FindProjector(std::string_view id) const;
  // "Camera: missing" for an unknown id.
  std::string CameraLabel(std::string_view id) const;
  // The document's name without its extension.
  std::string DocumentStem() const;
};

// The top view, the current view, the projectors, then `user_cameras`. A projector that shares its
// name begins with its number.
std::vector<CameraChoice> ListCameraChoices(const std::vector<ReportProjector>& projectors,
                                            const std::vector<CameraChoice>& user_cameras);

}  // namespace kavel
