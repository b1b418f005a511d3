// Decides when a document's camera mapping must be rebuilt or cleared, and does it.
#pragma once

#include <atomic>
#include <cstdint>
#include <optional>

#include "plugin/interaction/camera_mapping.h"

namespace kavel {

// One for each document.
class SceneRebuild {
 public:
  // Whether RunRebuild may have work to do. Main thread.
  bool IsWanted(const host::BaseDocument& document) const;
  // Whether the scene or the preferences differ from those of the last rebuild that left nothing to
  // do. Any thread that may read the scene.
  bool HasSceneChanged(const host::BaseDocument& document) const;

  // Rebuilds or clears the mapping, as the preferences say, and raises a change event if another
  // evaluation must follow. Main thread, outside any evaluation.
  void RunRebuild(host::BaseDocument& document);

 private:
  CameraMapping mapping_;
  std::optional<bool> mapping_on_;     // the preference at the last rebuild
  std::uint32_t hierarchy_count_ = 0;  // of the document after the last rebuild
  std::atomic<std::uint64_t> state_hash_ = 0;
};

}  // namespace kavel
