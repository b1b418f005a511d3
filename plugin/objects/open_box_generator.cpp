// The beam of a projector as an open box, with the slide near the lens.
#include "engine/geometry/open_box_mesh.h"
#include "plugin/base/host_values.h"
#include "plugin/base/part_objects.h"
#include "plugin/base/scene_objects.h"
#include "plugin/objects/objects.h"
#include "plugin/objects/part_generator.h"

namespace kavel {
namespace {

// The lengths are passed on without conversion, unlike those of the frame and the lens, and the
// mesh is accordingly built with a scale of 1. Changing one of the two without the other would
// resize the beam.
OpenBoxParams ReadParameters(const host::BaseContainer& data) {
  OpenBoxParams box = {.width = Get(data, OPENBOX_WIDTH),
                       .height = Get(data, OPENBOX_HEIGHT),
                       .depth = Get(data, OPENBOX_DEPTH),
                       .shiftX = Get(data, OPENBOX_SHIFT_X),
                       .shiftY = Get(data, OPENBOX_SHIFT_Y),
                       .slide = Get(data, OPENBOX_SLIDE),
                       .cornerScale = Get(data, OPENBOX_CORNER_SCALE)};
  // The corners are four separate parameters, and their order is the order in which the engine
  // receives them.
  for (int i = 0; i < 4; ++i) box.corners[i] = ToVector3D(Get(data, OPENBOX_CORNERS[i]));
  return box;
}

class OpenBoxGenerator : public host::ObjectData {
 public:
  bool Init(host::BaseList2D& node) override {
    // A new box is a cube with sides of 100 host units, unshifted and with its slide.
    for (const Param<double>& size : {OPENBOX_WIDTH, OPENBOX_HEIGHT, OPENBOX_DEPTH}) {
      Set(node, size, 100.0);
    }
    Set(node, OPENBOX_SHIFT_X, 0.0);
    Set(node, OPENBOX_SHIFT_Y, 0.0);
    Set(node, OPENBOX_SLIDE, true);
    return true;
  }

  host::VirtualObjects GetVirtualObjects(host::BaseObject& object,
                                         const host::HierarchyHelp*) override {
    const OpenBoxBuildResult built = BuildOpenBoxGeometry(ReadParameters(object.Data()));
    host::Owned<host::PolygonObject> box = MakePolygonObjectFromMesh(built.mesh, 1);
    if (box == nullptr) return {};
    // A negative index means that the box was built without a slide. Otherwise the selection
    // starts at the slide's face and is also handed the box's UVW tag.
    if (built.slideFace >= 0) {
      AddSelectionFrom(*box, built.slideFace, kSlideSelection, box->GetTag(host::Tuvw));
    }
    box->Message(host::MSG_UPDATE);
    return box;
  }
};

}  // namespace

// Registered through the shared helper, so the box is hidden from the menus like the other parts.
bool RegisterOpenBox() {
  return RegisterPartGenerator<OpenBoxGenerator>(kOpenBoxObject, "OpenBox", "oopenbox");
}

}  // namespace kavel
