// The polygon objects that receive and block light: those that the editor or a render shows,
// generators' caches included. Any thread that may read the scene.
#pragma once

#include <cstdint>
#include <functional>
#include <span>

#include "host/scene/document.h"

namespace kavel {

inline constexpr std::int32_t kSondeObject = 1069767;

// Has at least one polygon. Valid until the scene changes.
struct VisibleMesh {
  const host::PolygonObject* object = nullptr;
  host::Matrix world;
  const host::BaseObject* projector = nullptr;  // the nearest one above it, if any
  std::span<const host::Vector> points;
  std::span<const host::CPolygon> polygons;
};

struct MeshChoice {
  bool in_renders = false;       // go by visibility in renders, not in the editor
  bool skip_projectors = false;  // with everything below them
  // Sondes only measure, so they are otherwise left out with everything below them.
  bool with_sondes = false;
};

// In document order, a generator's cache before its children. A null document has no meshes.
void ForEachVisibleMesh(const host::BaseDocument* document, const MeshChoice& choice,
                        const std::function<void(const VisibleMesh&)>& visit);

// The object of the document that a mesh stands for: itself or, inside a cache, the outermost
// generator.
const host::BaseObject& SourceOf(const host::BaseObject& mesh);

// The faces that are a projector's slide, or null if the object is no gate box.
const host::SelectionTag* FindSlideSelection(const host::BaseObject& object);

}  // namespace kavel
