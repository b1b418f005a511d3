/*
 * Builds the open box before the lens in two stages. MakeGateBox sizes it for the fixed
 * kGateBoxClearance and gives it the slide's texture; FitGateBox then turns it and adapts it to
 * the clearance of the scene. The second stage writes absolute values, so repeating it does not
 * add up.
 */
#include "plugin/projector/scene/gate_box.h"

#include "engine/beam/projection_light.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/part_objects.h"
#include "plugin/materials/materials.h"
#include "plugin/projector/parameters/values.h"

namespace kavel {
namespace {

// The box has its own display style in the views.
constexpr Param<std::int32_t> DISPLAYTAG_OVERRIDE_STYLE{.id = 1008};
constexpr Param<std::int32_t> DISPLAYTAG_STYLE{.id = 1001};

}  // namespace

void ProjectionGateBox(host::BaseObject& box, const ProjectionParams& picture, bool slide) {
  const GateBoxExtents extents = OpenBoxCacheExtents(picture, kGateBoxClearance);
  Set(box, OPENBOX_WIDTH, extents.width);
  Set(box, OPENBOX_HEIGHT, extents.height);
  Set(box, OPENBOX_DEPTH, extents.depth);
  Set(box, OPENBOX_SHIFT_X, extents.offset_right);
  Set(box, OPENBOX_SHIFT_Y, extents.offset_up);
  Set(box, OPENBOX_SLIDE, slide);
  if (host::BaseTag* display = box.MakeTag(host::Tdisplay)) {
    Set(*display, DISPLAYTAG_OVERRIDE_STYLE, 1);
    Set(*display, DISPLAYTAG_STYLE, 1);
  }
}

host::Owned<host::BaseObject> MakeGateBox(host::BaseObject& projector,
                                          const ProjectionParams& picture) {
  host::Owned<host::BaseObject> box = host::BaseObject::Alloc(kOpenBoxObject);
  if (box == nullptr) return nullptr;
  box->SetName(IsCustom(projector.Data()) ? "Custom_OpenBox" : "Projection");
  const bool slide = Get(projector.Data(), DISPLAY_SLIDE);
  ProjectionGateBox(*box, picture, slide);
  // Without a slide or a document the box is complete as it is, without a material.
  if (!slide || projector.GetDocument() == nullptr) return box;
  const host::BaseMaterial* material =
      EnsureSlideMaterial(projector, PROJECTOR_SLIDE_MATERIAL, projector.GetDocument());
  if (material != nullptr) CreateUvwTextureTag(*box, material, kSlideSelection);
  return box;
}

void FitGateBox(host::BaseObject& box, const BeamFrame& beam, const ProjectionParams& picture,
                double clearance) {
  box.SetRelRot(MatrixToHPB(BeamFrameToHostMatrix(beam)));
  const CollarCornerSet collar = CollarCorners(picture, clearance);
  // Without a valid collar the box keeps the corners and the scale it had; only its rotation is
  // new.
  if (!collar.valid) return;
  for (std::size_t i = 0; i < collar.corners.size(); ++i) {
    const Vector3D& corner = collar.corners[i];
    // Changes the order of the axes: the corner (1, 2, 30) is stored as (-30, 1, 2).
    Set(box, OPENBOX_CORNERS[i], {-corner.z, corner.x, corner.y});
  }
  // Relative to the size as built, so the factor is 1 when both scales are equal.
  Set(box, OPENBOX_CORNER_SCALE,
      ProjectionGateScale(picture, clearance) /
          OpenBoxCacheScale(picture.throw_ratio, kGateBoxClearance));
}

}  // namespace kavel
