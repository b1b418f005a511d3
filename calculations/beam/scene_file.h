// Scene files that calculations look into. Main thread.
#pragma once

#include <string>
#include <vector>

#include "host/scene/document.h"
#include "plugin/projector/placement/projector_cone.h"

namespace kavel {

// A scene file, evaluated until its projectors are built. It is the host's active document while
// this object lives, because the scene hook applies names and solo states to no other. Afterwards
// the previous document is active again.
class OpenedScene {
 public:
  // Throws std::runtime_error if the file cannot be read.
  explicit OpenedScene(const std::string& path);
  OpenedScene(const OpenedScene&) = delete;
  OpenedScene& operator=(const OpenedScene&) = delete;
  ~OpenedScene();

  const host::BaseDocument* Document() const { return document_; }
  std::vector<host::BaseObject*> TopLevelProjectors() const;

 private:
  host::BaseDocument* active_before_;
  host::BaseDocument* document_;
};

// A world point to probe. `depth` is a fraction of the screen distance; `u` and `v` are fractions
// of the picture's width and height, from its centre.
host::Vector PointInBeam(const ProjectorCone& cone, double depth, double u, double v);

}  // namespace kavel
