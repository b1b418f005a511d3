// The object with which a user designs the body and the lens of a projector in the scene.
#include <memory>
#include <numbers>
#include <utility>

#include "engine/presets/custom_projector.h"
#include "host/loop/events.h"
#include "host/plugins/description.h"
#include "host/plugins/registration.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/host_values.h"
#include "plugin/base/icons.h"
#include "plugin/base/scene_objects.h"
#include "plugin/materials/materials.h"
#include "plugin/objects/builder_parameters.h"
#include "plugin/objects/builder_presets.h"
#include "plugin/objects/objects.h"

namespace kavel {
namespace {

// `base` is the centre of the lens face.
host::Owned<host::BaseObject> MakeBody(const CasingParametersCm& design, const LensExitFrame& exit,
                                       const host::Vector& base, host::BaseDocument* document) {
  const host::Vector size = {design.Body.Width, design.Body.Height, design.Body.Depth};
  host::Owned<host::BaseObject> body = MakeProceduralBodyObject(size, base);
  // If the body mesh cannot be made, a plain cube of the same size takes its place. It is returned
  // at once and gets no casing material.
  if (body == nullptr) return MakeBodyCube(size, base);
  ApplyCasingMaterial(body.get(), document, design, exit);
  return body;
}

void InsertPart(host::BaseObject& root, host::Owned<host::BaseObject> part,
                const host::String& name) {
  // The part is moved into the root, so it has to be named through the pointer that InsertFirst
  // returns. Nothing is named if the insertion yields none.
  if (host::BaseObject* inserted = root.InsertFirst(std::move(part))) inserted->SetName(name);
}

class ProjectorBuilder : public host::ObjectData {
 public:
  // Lengths come from the engine's defaults for a custom projector and pass through
  // LengthParameter. The save folder and the two status texts are not set here.
  bool Init(host::BaseList2D& node) override {
    const CustomProjectorFields fields;
    Set(node, BUILDER_PROJECTOR_NAME, "Custom Projector");
    Set(node, BUILDER_BODY_WIDTH, LengthParameter(fields.BodyWidth));
    Set(node, BUILDER_BODY_HEIGHT, LengthParameter(fields.BodyHeight));
    Set(node, BUILDER_BODY_DEPTH, LengthParameter(fields.BodyDepth));
    Set(node, BUILDER_LENS_OFFSET_X, LengthParameter(fields.LensOffsetX));
    Set(node, BUILDER_LENS_OFFSET_Y, LengthParameter(fields.LensOffsetY));
    Set(node, BUILDER_LENS_NAME, "Custom Lens");
    Set(node, BUILDER_LENS_TYPE, LensShape{fields.LensType});
    Set(node, BUILDER_LENS_DIAMETER, LengthParameter(fields.LensDiameter));
    Set(node, BUILDER_LENS_L1, LengthParameter(fields.LensL1));
    Set(node, BUILDER_LENS_L2, LengthParameter(fields.LensL2));
    Set(node, BUILDER_LENS_L3, LengthParameter(fields.LensL3));
    // The engine gives degrees and the parameter holds radians: 90 becomes about 1.571.
    Set(node, BUILDER_LENS_ROTATION, fields.LensRotationDeg * std::numbers::pi / 180);
    return true;
  }

  bool Message(host::BaseList2D& node, std::int32_t type, void* data) override {
    if (type == host::MSG_BUTTON && data != nullptr) {
      // What `data` points to depends on the message: a DescId for a button, the document for
      // MSG_CREATED. It must not be cast before the type is known.
      const std::int32_t button = static_cast<const host::DescId*>(data)->id;
      // A save button is fully handled here, and the base class does not see it. Other buttons go
      // on to the base class below.
      if (button == BUILDER_SAVE_PROJECTOR || button == BUILDER_SAVE_LENS) {
        SaveBuilderPreset(node, button == BUILDER_SAVE_LENS ? ProceduralPreset::kLens
                                                            : ProceduralPreset::kProjector);
        return true;
      }
    }
    // A build on a worker cannot make the material, so it has to be there beforehand.
    if ((type == host::MSG_EDITED || type == host::MSG_CREATED) && host::GeIsMainThread()) {
      // Only MSG_CREATED may bring the document along. In the other cases, or when it brings none,
      // the node is asked for its own document.
      const bool names_document = type == host::MSG_CREATED && data != nullptr;
      const CasingParametersCm design = ReadBuilderFields(node.Data());
      EnsureCasingMaterialFor(
          names_document ? static_cast<host::BaseDocument*>(data) : node.GetDocument(), design,
          ScaledLensExitCm(design));
    }
    return ObjectData::Message(node, type, data);
  }

  // Adapts the panel to the lens. A straight lens hides L2, L3 and the rotation, a 90 degree bend
  // hides only L3, and a 180 degree bend shows all three. Hidden values stay stored, so they
  // return when the type is switched back.
  bool GetDDescription(host::BaseList2D& node, host::Description& description) override {
    if (!description.LoadDescription(kProjectorBuilderObject)) return false;
    const LensShape shape = Get(node.Data(), BUILDER_LENS_TYPE);
    const std::pair<std::int32_t, bool> hiding[] = {
        {BUILDER_LENS_L2.id, shape == kLensStraight},
        {BUILDER_LENS_L3.id, shape != kLensBent180},
        {BUILDER_LENS_ROTATION.id, shape == kLensStraight}};
    for (const auto& [id, hidden] : hiding) {
      // An id that the loaded description does not contain is skipped.
      if (auto* entry = description.GetParameter(id)) entry->SetData(host::DESC_HIDE, hidden);
    }
    return true;
  }

  host::VirtualObjects GetVirtualObjects(host::BaseObject& object,
                                         const host::HierarchyHelp* help) override {
    // The old result is kept only if the host's cache is still valid and no parameter has changed.
    // Without a HierarchyHelp the cache cannot be checked, so the parts are built anew.
    const bool cached = help != nullptr && !help->CheckCache(object);
    if (cached && !object.IsDirty(host::DIRTYFLAGS_DATA)) return host::VirtualObjects::Keep();
    object.SetDirty(host::DIRTYFLAGS_DESCRIPTION);  // the lens type decides which entries apply

    const host::BaseContainer& data = object.Data();
    host::Owned<host::BaseObject> root = MakeGroupNull(Get(data, BUILDER_PROJECTOR_NAME), {});
    if (root == nullptr) return {};
    const CasingParametersCm design = ReadBuilderFields(data);
    const LensExitFrame exit = ScaledLensExitCm(design);
    // The exit is measured from the base, so placing the base at its negative brings the exit to
    // the origin. With an exit at (10, 5, 60) the base lies at (-10, -5, -60).
    const host::Vector base = -ToHostVector(exit.LensExit);  // the light leaves at the origin
    // Both parts get the same design, exit and base; with different ones the lens would not sit on
    // the body.
    InsertPart(*root, MakeBody(design, exit, base, object.GetDocument()), "Body");
    InsertPart(*root, MakeLensGeneratorObject(design, exit, base), Get(data, BUILDER_LENS_NAME));
    return root;
  }
};

}  // namespace

// The build, the casing material, its name and the saved presets all read the design through here,
// so they agree on the same clamped sizes. The parameters themselves keep what the user typed.
CasingParametersCm ReadBuilderFields(const host::BaseContainer& data) {
  CasingParametersCm design = {
      .Body = {.Width = Get(data, BUILDER_BODY_WIDTH),
               .Height = Get(data, BUILDER_BODY_HEIGHT),
               .Depth = Get(data, BUILDER_BODY_DEPTH),
               .LensOffsetX = Get(data, BUILDER_LENS_OFFSET_X),
               .LensOffsetY = Get(data, BUILDER_LENS_OFFSET_Y)},
      .Lens = {.Type = Get(data, BUILDER_LENS_TYPE),
               .Diameter = Get(data, BUILDER_LENS_DIAMETER),
               .L1 = Get(data, BUILDER_LENS_L1),
               .L2 = Get(data, BUILDER_LENS_L2),
               .L3 = Get(data, BUILDER_LENS_L3),
               .RotationDeg = Get(data, BUILDER_LENS_ROTATION) * 180 / std::numbers::pi}};
  // Clamping comes last, when every field is filled in and in its final unit.
  ClampBodyAndLensCm(design);
  return design;
}

// Derives the name from the design instead of looking at the scene, so it follows each edit of the
// builder that affects the name. The type is tested first because the ids read below have their
// meaning only on a Projector Builder.
std::optional<host::String> BuilderCasingMaterialName(const host::BaseObject& object) {
  if (object.GetType() != kProjectorBuilderObject || object.GetDataInstance() == nullptr) {
    return std::nullopt;
  }
  const CasingParametersCm design = ReadBuilderFields(object.Data());
  return CustomCasingMaterialName(design, ScaledLensExitCm(design));
}

// Registered directly and without PLUGINFLAG_HIDE, since users create this object themselves,
// unlike the parts that it is built from.
bool RegisterProjectorBuilder() {
  const std::unique_ptr<host::BaseBitmap> icon = LoadCommandIcon(CommandIcon::kGenerator);
  return host::RegisterObjectPlugin(
      {.id = kProjectorBuilderObject,
       .name = "Projector Builder",
       .flags = host::OBJECT_GENERATOR,
       .allocate = [] { return std::make_unique<ProjectorBuilder>(); },
       .description = "oprojectorbuilder",
       .icon = icon.get()});
}

}  // namespace kavel
