/*
 * Loads a scene file as the active document for the lifetime of an object, lists its top-level
 * projectors, and converts beam coordinates to world points.
 */
#include "calculations/beam/scene_file.h"

#include <stdexcept>

#include "plugin/projector/projector.h"

namespace kavel {

// The previously active document is recorded before the new one is inserted; the order of the
// members in the class guarantees this.
OpenedScene::OpenedScene(const std::string& path)
    : active_before_(host::GetActiveDocument()),
      document_(host::InsertDocument(host::LoadDocument(path))) {
  constexpr int kEvaluations = 4;
  // Checked before the active document changes: a constructor that throws never runs the
  // destructor that would restore it.
  if (document_ == nullptr) throw std::runtime_error("cannot load " + path);
  host::SetActiveDocument(document_);
  for (int i = 0; i < kEvaluations; ++i) document_->ExecutePasses();
}

OpenedScene::~OpenedScene() {
  // The previous document becomes active first, so that the one being closed is no longer in use
  // as the active document.
  host::SetActiveDocument(active_before_);
  host::CloseDocument(document_);
}

std::vector<host::BaseObject*> OpenedScene::TopLevelProjectors() const {
  std::vector<host::BaseObject*> projectors;
  // Follows siblings only, so projectors below another object are not found.
  for (host::BaseObject* object = document_->GetFirstObject(); object != nullptr;
       object = object->GetNext()) {
    if (IsProjector(object)) projectors.push_back(object);
  }
  return projectors;
}

host::Vector PointInBeam(const ProjectorCone& cone, double depth, double u, double v) {
  // The beam runs along -z with x mirrored. `v` is scaled by the aspect but cone.v is not, as
  // shifts are in widths: width 400, aspect 0.5, shift 0.1 and v 0.5 give y = 140 at depth 1.
  return cone.world * host::Vector(-depth * cone.sw * (u + cone.h),
                                   depth * cone.sw * (v * cone.aspect + cone.v),
                                   -depth * cone.d_scr);
}

}  // namespace kavel
