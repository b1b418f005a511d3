/*
 * Makes camera ids and labels, and looks up cameras and projectors by id in a scene's snapshot.
 * Lookups search linearly and return a pointer into the scene's own vectors, which holds until
 * those change.
 */
#include "engine/report/report_scene.h"

#include <algorithm>
#include <cinttypes>
#include <cstdio>
#include <unordered_map>

namespace kavel {
namespace {

template <class Item>
const Item* FindById(const std::vector<Item>& items, std::string_view id) {
  const auto found = std::ranges::find(items, id, &Item::id);
  return found == items.end() ? nullptr : &*found;
}

}  // namespace

std::string MakeCameraId(std::string_view prefix, std::uint64_t identity) {
  // Sixteen digits and the terminating zero. Leading zeros are kept: 255 with "cam:" gives
  // "cam:00000000000000ff".
  char digits[17];
  std::snprintf(digits, sizeof digits, "%016" PRIx64, identity);
  return std::string(prefix) + digits;
}

std::string ProjectorNumberText(std::size_t index) {
  return std::to_string(index + 1);
}

const CameraChoice* ReportScene::FindCamera(std::string_view id) const {
  return FindById(cameras, id);
}

const ReportProjector* ReportScene::FindProjector(std::string_view id) const {
  return FindById(projectors, id);
}

std::string ReportScene::CameraLabel(std::string_view id) const {
  const CameraChoice* camera = FindCamera(id);
  return camera != nullptr ? camera->label : "Camera: missing";
}

std::string ReportScene::DocumentStem() const {
  // Without a dot, rfind gives npos and substr keeps the whole name; a name whose sole dot comes
  // first also stays whole.
  const std::size_t dot = document_name.rfind('.');
  return dot == 0 ? document_name : document_name.substr(0, dot);
}

std::vector<CameraChoice> ListCameraChoices(const std::vector<ReportProjector>& projectors,
                                            const std::vector<CameraChoice>& user_cameras) {
  std::vector<CameraChoice> choices = {{kTopCameraId, "Top view"}, {kViewCameraId, "Current view"}};
  const std::size_t first_projector = choices.size();
  for (const ReportProjector& projector : projectors) {
    choices.push_back({projector.id, projector.name});
  }
  choices.insert(choices.end(), user_cameras.begin(), user_cameras.end());

  std::unordered_map<std::string, int> uses;
  // Counted before a label changes, and over the fixed views and user cameras too: two projectors
  // named Left become "1. Left" and "2. Left", and one named "Top view" is numbered as well.
  for (const CameraChoice& choice : choices) ++uses[choice.label];
  for (std::size_t i = 0; i < projectors.size(); ++i) {
    if (uses[projectors[i].name] < 2) continue;
    choices[first_projector + i].label.insert(0, ProjectorNumberText(i) + ". ");
  }
  return choices;
}

}  // namespace kavel
