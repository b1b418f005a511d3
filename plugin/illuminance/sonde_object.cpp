// A light meter that stays in the scene and shows the illuminance at its own position.
#include <memory>

#include "engine/geometry/probe_mesh.h"
#include "host/plugins/registration.h"
#include "plugin/base/icons.h"
#include "plugin/base/scene_objects.h"
#include "plugin/illuminance/illuminance.h"
#include "plugin/illuminance/lux_readout.h"

namespace kavel {
namespace {

constexpr double kModelScale = 15;  // cm
constexpr double kPhongDegrees = 40;
constexpr Param<bool> kReadoutSwitches[] = {SONDE_SHOW_LUX, SONDE_SHOW_DISTANCE,
                                            SONDE_SHOW_PIXEL_SIZE};

// Display tag parameters that the host saves with the scene but does not display.
constexpr Param<std::int32_t> DISPLAYTAG_OWN_SHADING{.id = 1007};
constexpr Param<std::int32_t> DISPLAYTAG_SHADING{.id = 1000};
constexpr Param<std::int32_t> DISPLAYTAG_SWITCH{.id = 1013};

// Upright, with the sensor at the origin. Null when allocation fails.
host::Owned<host::PolygonObject> MakeModel() {
  const PolyMesh mesh = MakeProbeMesh(kModelScale);
  MeshArrays arrays;
  // Turns the mesh so that its z axis points up along the host's y: (1, 2, 3) becomes (-2, 3, -1).
  // This is a pure rotation without mirroring, so the faces can be taken over with their winding
  // unchanged.
  for (const auto& [x, y, z] : mesh.points) arrays.Points.push_back({-y, z, -x});
  arrays.Polygons = mesh.faces;
  host::Owned<host::PolygonObject> model = MakePolygonObjectFromArrays(arrays);
  if (model == nullptr) return nullptr;

  AddPhongTag(*model, kPhongDegrees);
  // The body of the meter must not disturb the light it measures, so it neither casts nor receives
  // shadows and rays do not see it. If the tag cannot be made, the model is still returned without
  // it.
  if (host::BaseTag* compositing = model->MakeTag(host::Tcompositing)) {
    for (const std::int32_t id :
         {host::COMPOSITINGTAG_CAST_SHADOW, host::COMPOSITINGTAG_RECEIVE_SHADOW,
          host::COMPOSITINGTAG_SEEN_BY_RAYS}) {
      compositing->SetParameter(id, 0);
    }
  }
  if (host::BaseTag* display = model->MakeTag(host::Tdisplay)) {
    Set(*display, DISPLAYTAG_OWN_SHADING, 1);
    Set(*display, DISPLAYTAG_SHADING, 4);
    Set(*display, DISPLAYTAG_SWITCH, 1);
  }
  return model;
}

// The settings live in the node's container, while each instance keeps its own ray cache and
// formatted text. Drawing measures at the object's position and shows the result, and the model is
// generated separately, so hiding it does not affect the readout.
class SondeObject : public host::ObjectData {
 public:
  bool Init(host::BaseList2D& node) override {
    host::BaseContainer* data = node.GetDataInstance();
    if (data == nullptr) return false;
    for (const auto& param : {SONDE_SHOW_MODEL, SONDE_ALWAYS_SHOW, SONDE_SHOW_LUX,
                              SONDE_SHOW_DISTANCE, SONDE_SHOW_PIXEL_SIZE, SONDE_OCCLUSION}) {
      Set(*data, param, param.fallback);
    }
    return true;
  }

  bool Message(host::BaseList2D& node, std::int32_t type, void* data) override {
    if (type == host::MSG_DOCUMENT_INFO && data != nullptr) {
      const host::DocumentInfoType event = static_cast<const host::DocumentInfo*>(data)->type;
      // Loading and merging are the moments when a container from an older document can turn up.
      // The message goes on to the base class in either case.
      if (event == host::DOCUMENT_INFO_MERGED || event == host::DOCUMENT_INFO_ARRIVED) {
        AddMissingSwitches(node.GetDataInstance());
      }
    }
    return ObjectData::Message(node, type, data);
  }

  host::DrawResult Draw(host::BaseObject& sonde, host::DrawPass pass, host::BaseDraw& view,
                        const host::BaseDrawHelp& help) override {
    // Limited to one pass, so that the measurement and the text are not repeated in the others.
    if (pass == host::DrawPass::kObject && ShowsReading(sonde, view, help.document)) {
      DrawReading(sonde, view, *help.document);
    }
    return ObjectData::Draw(sonde, pass, view, help);
  }

  host::VirtualObjects GetVirtualObjects(host::BaseObject& sonde,
                                         const host::HierarchyHelp*) override {
    // With the model switched off, an empty null object stands in for it. A null pointer is
    // returned only when an allocation fails.
    if (!Get(sonde.Data(), SONDE_SHOW_MODEL)) return host::BaseObject::Alloc(host::Onull);
    return MakeModel();
  }

 private:
  // Older documents lack them, and the attribute manager would show them as off.
  static void AddMissingSwitches(host::BaseContainer* data) {
    for (const Param<bool>& param : kReadoutSwitches) {
      // Only absent values are filled in, so a switch that the user has turned off stays off.
      if (data != nullptr && !Has(*data, param)) Set(*data, param, param.fallback);
    }
  }

  // With several views open, only the active one shows the reading. The test for a container comes
  // first because the switch is read from it, and DrawReading relies on it too.
  static bool ShowsReading(const host::BaseObject& sonde, const host::BaseDraw& view,
                           const host::BaseDocument* document) {
    return sonde.GetDataInstance() != nullptr && document != nullptr &&
           document->GetActiveBaseDraw() == &view &&
           (Get(sonde.Data(), SONDE_ALWAYS_SHOW) || sonde.GetBit(host::BIT_ACTIVE));
  }

  void DrawReading(const host::BaseObject& sonde, host::BaseDraw& view,
                   const host::BaseDocument& document) {
    const host::BaseContainer& data = sonde.Data();
    // The model has its sensor at the origin, so the object's world position is the point to
    // measure.
    const host::Vector point = sonde.GetMg().off;
    // Measures at every draw, so the values follow moved projectors without any change tracking.
    // The text is formatted again only if the result differs.
    measure_.MeasureAt(&document, point, Get(data, SONDE_OCCLUSION));
    readout_.Show(measure_.Reading(), {.show_lux = Get(data, SONDE_SHOW_LUX),
                                       .show_distance = Get(data, SONDE_SHOW_DISTANCE),
                                       .show_mm_per_px = Get(data, SONDE_SHOW_PIXEL_SIZE)});
    // Passing the Sonde as the anchor lets the panel keep clear of the model.
    readout_.Draw(view, point, &sonde);
  }

  LuxMeasure measure_;
  LuxReadout readout_;
};

}  // namespace

// The generator flag makes the host ask GetVirtualObjects for the model. The icon is only lent for
// the call and is freed on return.
bool RegisterSondeObject() {
  const std::unique_ptr<host::BaseBitmap> icon = LoadCommandIcon(CommandIcon::kSonde);
  return host::RegisterObjectPlugin({.id = kSondeObject,
                                     .name = "Sonde",
                                     .flags = host::OBJECT_GENERATOR | host::PLUGINFLAG_HIDE,
                                     .allocate = [] { return std::make_unique<SondeObject>(); },
                                     .description = "osonde",
                                     .icon = icon.get()});
}

}  // namespace kavel
