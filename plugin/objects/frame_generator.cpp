// The cage of bars around a projector.
#include "engine/geometry/frame_mesh.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/part_objects.h"
#include "plugin/base/scene_objects.h"
#include "plugin/objects/objects.h"
#include "plugin/objects/part_generator.h"

namespace kavel {
namespace {

// A Phong tag parameter that the host saves with the scene but does not display.
constexpr Param<bool> PHONGTAG_SWITCH{.id = 1003};

// Parameters are held in host units and the engine works in metres. Init converts the defaults one
// way, and GetVirtualObjects converts the values back before building.
class FrameGenerator : public host::ObjectData {
 public:
  bool Init(host::BaseList2D& node) override {
    // The defaults come from the engine, so a new frame object starts with the engine's own
    // default sizes.
    const FrameGeometry frame = DefaultFrameGeometry();
    Set(node, FRAME_WIDTH, LengthParameter(frame.width));
    Set(node, FRAME_HEIGHT, LengthParameter(frame.height));
    Set(node, FRAME_DEPTH, LengthParameter(frame.depth));
    Set(node, FRAME_BAR, LengthParameter(frame.tube));
    return true;
  }

  host::VirtualObjects GetVirtualObjects(host::BaseObject& object,
                                         const host::HierarchyHelp*) override {
    const host::BaseContainer& data = object.Data();
    const FrameBuildResult built = BuildFrameGeometry({.width = MetresOf(data, FRAME_WIDTH),
                                                       .height = MetresOf(data, FRAME_HEIGHT),
                                                       .depth = MetresOf(data, FRAME_DEPTH),
                                                       .tube = MetresOf(data, FRAME_BAR)});
    // Sizes that the engine cannot build give an empty result instead of a partial frame.
    if (!built.ok) return {};
    // The mesh is in metres and is scaled to host units here; the result is null if no object
    // could be made.
    host::Owned<host::PolygonObject> frame =
        MakePolygonObjectFromMesh(built.mesh, kHostUnitsPerMetre);
    if (frame == nullptr) return {};
    // The tag can be missing, in which case the frame is still returned, without smoothing.
    if (host::BaseTag* phong = AddPhongTag(*frame, built.phongAngleDeg)) {
      Set(*phong, PHONGTAG_SWITCH, true);
    }
    frame->Message(host::MSG_UPDATE);
    return frame;
  }
};

}  // namespace

// The arguments after the id are the name of the object and the name of its description.
bool RegisterFrameObject() {
  return RegisterPartGenerator<FrameGenerator>(kFrameObject, "Frame", "frame");
}

}  // namespace kavel
