#include "plugin/report/view_render.h"

#include <algorithm>
#include <cmath>

#include "engine/report/tables.h"
#include "host/loop/events.h"
#include "host/loop/thread.h"
#include "host/render/render.h"
#include "host/scene/light.h"
#include "host/viewport/view.h"
#include "plugin/base/luma_map_switch.h"
#include "plugin/base/scene_walk.h"
#include "plugin/projector/projector.h"
#include "plugin/report/scene_capture.h"
#include "plugin/report/top_view.h"

namespace kavel {
namespace {

constexpr char kOutOfMemory[] = "Out of memory.";
// Values of RDATA_SIZE_PRESET and RDATA_FRAME_RANGE.
constexpr std::int32_t kCustomSize = 0;
constexpr std::int32_t kCurrentFrame = 1;
// A projection type of a view.
constexpr std::int32_t kPerspective = 0;

// Never started: the renderer only polls its break test.
class ReportRenderThread final : public host::BaseThread {
 public:
  explicit ReportRenderThread(double limit_seconds) : limit_ms_(limit_seconds * 1000) {}

  bool TestBreak() override {
    return limit_ms_ > 0 && host::GeGetMilliSeconds() - start_ms_ > limit_ms_;
  }
  host::String GetThreadName() const override { return "Installation report render"; }

 private:
  double limit_ms_;
  double start_ms_ = host::GeGetMilliSeconds();
};

struct SourceCamera {
  const host::BaseObject* object = nullptr;
  const char* error = "The camera of this frame is no longer in the scene.";  // without an object
};

const host::BaseObject* FindObjectByGuidText(const host::BaseDocument& document,
                                             const std::string& id) {
  for (const host::BaseObject& object : SceneWalk(document)) {
    if (SceneCameraId(object) == id) return &object;
  }
  return nullptr;
}

SourceCamera FindSourceCamera(const host::BaseDocument& document, const std::string& id) {
  if (id == kViewCameraId) {
    const host::BaseDraw* view = document.GetActiveBaseDraw();
    return {view == nullptr ? nullptr : &view->GetUsedCamera()};
  }
  if (id.starts_with(kSceneCameraPrefix)) return {FindObjectByGuidText(document, id)};
  for (const host::BaseObject* projector : CollectSceneProjectors(&document)) {
    if (ProjectorCameraId(*projector) != id) continue;
    return {FindProjectorCamera(projector->GetCache()),
            "This projector has no camera yet: select it once so it is built."};
  }
  return {};
}

// The width over the height of the projector's picture that the camera sees; nullopt for a camera
// of another kind.
std::optional<double> PictureAspect(const host::BaseDocument& document,
                                    const host::BaseObject& camera) {
  for (const host::BaseObject* projector : CollectSceneProjectors(&document)) {
    if (FindProjectorCamera(projector->GetCache()) != &camera) continue;
    const std::optional<ProjectorCone> cone = ReadGeneratorLightSource(projector);
    return cone ? std::optional(1 / cone->aspect) : std::nullopt;
  }
  return std::nullopt;
}

// A camera sees the same width in every frame, and its vertical offset is in heights of the frame.
// So a wider frame would cut the top and the bottom off a projector's picture, and a higher one
// would move a shifted picture, even out of the frame.
void ShowWholePicture(host::BaseObject& camera, double picture_aspect, double frame_aspect) {
  constexpr double kWholePixels = 0.01;
  const double wider = frame_aspect / picture_aspect;
  if (std::abs(wider - 1) <= kWholePixels) return;
  const auto scale = [&](std::int32_t parameter, double factor) {
    camera.SetParameter(parameter, camera.Data().GetFloat(parameter) * factor);
  };
  if (wider > 1) {
    scale(host::CAMERA_APERTURE, wider);
    scale(host::CAMERA_FILM_OFFSET_X, 1 / wider);
  } else {
    scale(host::CAMERA_FILM_OFFSET_Y, wider);
  }
}

struct FrameCamera {
  host::Owned<host::BaseObject> object;  // placed in world coordinates
  const char* error = kOutOfMemory;      // without an object
};

FrameCamera MakeFrameCamera(const host::BaseDocument& document, const ViewRequest& request) {
  const double aspect = static_cast<double>(request.width) / request.height;
  if (request.camera_id == kTopCameraId) {
    host::Owned<host::BaseObject> camera = host::BaseObject::Alloc(host::Ocamera);
    if (camera) FrameTopView(document, aspect, *camera);
    return {std::move(camera)};
  }
  const SourceCamera source = FindSourceCamera(document, request.camera_id);
  if (source.object == nullptr) return {.error = source.error};
  host::Owned<host::BaseObject> camera = source.object->GetClone();
  if (!camera) return {};
  // Tags could move the copy, and its children would be in the scene twice.
  while (host::BaseTag* tag = camera->GetFirstTag()) camera->RemoveTag(tag);
  while (host::BaseObject* child = camera->GetDown()) child->Remove();
  camera->SetMg(source.object->GetMg());
  if (const std::optional<double> picture = PictureAspect(document, *source.object)) {
    ShowWholePicture(*camera, *picture, aspect);
  }
  return {std::move(camera)};
}

// Mapped onto the scene, the picture would hide the surfaces. The machines of a rig share the
// light, or the sum of their pictures would be white; the user may have dimmed them already.
void UseRealLight(host::BaseObject& projector, std::int32_t machines) {
  SetProjectorFlag(&projector, PROJECTOR_KEEPS_LIGHT, true);
  host::BaseContainer& data = *projector.GetDataInstance();
  Set(data, PROJECTOR_FRAME_LIGHT, std::min(SlideStrength(data), 1.0 / machines));
}

void ShowTestPattern(host::BaseObject& projector, std::int32_t machines) {
  SetProjectorFlag(&projector, DISPLAY_SLIDE, true);
  SetProjectorFlag(&projector, MANAGER_SLIDE, true);
  if (host::BaseContainer* data = projector.GetDataInstance()) {
    Set(*data, PROJECTOR_SLIDE_IMAGE, {});
    UseRealLight(projector, machines);
  }
  SyncSlideMaterialState(&projector);
}

// A picture or a colour that the user chose stays.
void ReplaceTestPatternByWhite(host::BaseObject& projector, std::int32_t machines) {
  const host::BaseContainer* data = projector.GetDataInstance();
  if (data == nullptr) return;
  const bool has_slide = Get(*data, DISPLAY_SLIDE);
  if (has_slide && Get(*data, MANAGER_SLIDE) && !Get(*data, PROJECTOR_SLIDE_IMAGE).empty()) return;
  if (!has_slide || Get(*data, MANAGER_SLIDE)) {
    SetProjectorColour(&projector, {1, 1, 1});
    SetProjectorFlag(&projector, DISPLAY_SLIDE, true);
    SetProjectorFlag(&projector, MANAGER_SLIDE, false);
  }
  UseRealLight(projector, machines);
  SyncSlideMaterialState(&projector);
}

// Removes the camera-mapped pictures of projectors that are now off or have a real light.
void RemoveStaleMapping(host::BaseDocument& clone) {
  const auto is_stale = [&](const host::BaseTag& tag) {
    if (tag.GetType() != host::Ttexture || Get(tag.Data(), MAPPING_CAMERA_MARK) != 1) return false;
    const auto* camera = static_cast<const host::BaseObject*>(
        tag.Data().GetLink(host::TEXTURETAG_CAMERA, &clone, host::Obase));
    const host::BaseObject* projector = camera != nullptr ? camera->GetUp() : nullptr;
    return IsProjector(projector) &&
           !(IsProjectorActive(projector) && ProjectionBoxSuppressed(projector));
  };
  for (host::BaseObject& object : SceneWalk(clone)) {
    for (host::BaseTag *tag = object.GetFirstTag(), *next = nullptr; tag != nullptr; tag = next) {
      next = tag->GetNext();
      if (is_stale(*tag)) object.RemoveTag(tag);
    }
  }
}

void ApplyProjectorStates(const host::BaseDocument& live, host::BaseDocument& clone,
                          const ProjectorStates& states) {
  const std::vector<host::BaseObject*> originals = CollectSceneProjectors(&live);
  const std::vector<host::BaseObject*> copies = CollectSceneProjectors(&clone);
  for (std::size_t i = 0; i < std::min(originals.size(), copies.size()); ++i) {
    const std::string id = ProjectorCameraId(*originals[i]);
    const std::int32_t machines = CountMarkedNulls(originals[i]);  // the copy is not built yet
    if (!states.solo_id.empty() && id != states.solo_id) {
      SetProjectorFlag(copies[i], MANAGER_ACTIVE, false);
    } else if (std::ranges::count(states.test_pattern_ids, id) > 0) {
      ShowTestPattern(*copies[i], machines);
    } else if (std::ranges::count(states.lit_ids, id) > 0) {
      ReplaceTestPatternByWhite(*copies[i], machines);
    }
  }
  RemoveStaleMapping(clone);
}

// From above, the projectors alone would leave the scene dark.
void AddOverheadLight(host::BaseDocument& clone) {
  host::BaseObject* light = clone.InsertObject(host::BaseObject::Alloc(host::Olight));
  if (light == nullptr) return;
  light->SetParameter(host::LIGHT_TYPE, std::int32_t{host::LIGHT_TYPE_DISTANT});
  light->SetParameter(host::LIGHT_BRIGHTNESS, 1.0);
  light->SetParameter(host::LIGHT_COLOR, host::Vector(1, 1, 1));
  light->SetParameter(host::LIGHT_SHADOWTYPE, std::int32_t{host::LIGHT_SHADOW_NONE});
  light->SetMg(LookingDown());
}

// A luma map that colours them, too, would paint them all alike and so hide the plan.
void ShowUnlitSurfaces(host::BaseDocument& clone) {
  host::BaseVideoPost* map = FindLumaMapVideoPost(&clone);
  if (map != nullptr) Set(*map, LUMA_SHOW_UNLIT, false);
}

host::BaseContainer RenderSettings(const host::BaseDocument& clone, const ViewRequest& request) {
  const host::RenderData* active = clone.GetActiveRenderData();
  host::BaseContainer settings = active != nullptr ? active->Data() : host::BaseContainer();
  if (request.engine_override) {
    settings.SetData(host::RDATA_RENDERENGINE, *request.engine_override);
  } else if (request.look == RenderLook::kViewport) {
    settings.SetData(host::RDATA_RENDERENGINE, std::int32_t{host::RENDERENGINE_STANDARD});
    settings.SetData(host::RDATA_ANTIALIASING, std::int32_t{host::ANTIALIASING_GEOMETRY});
  }
  settings.SetData(host::RDATA_XRES, request.width);
  settings.SetData(host::RDATA_YRES, request.height);
  settings.SetData(host::RDATA_FILM_ASPECT, static_cast<double>(request.width) / request.height);
  settings.SetData(host::RDATA_PIXEL_ASPECT, 1.0);
  settings.SetData(host::RDATA_SIZE_PRESET, kCustomSize);
  settings.SetData(host::RDATA_FRAME_RANGE, kCurrentFrame);
  for (const std::int32_t saving : {host::RDATA_SAVE_ANYTHING, host::RDATA_SAVE_IMAGE,
                                    host::RDATA_SAVE_ALPHA, host::RDATA_SAVE_LAYERS}) {
    settings.SetData(saving, false);
  }
  return settings;
}

// The projectors ask their document for the engine, and switch the lights off that it does not use.
void TakeRenderEngine(host::BaseDocument& clone, const host::BaseContainer& settings) {
  if (host::RenderData* active = clone.GetActiveRenderData()) {
    active->GetDataInstance()->SetData(host::RDATA_RENDERENGINE,
                                       settings.GetData(host::RDATA_RENDERENGINE));
  }
}

RenderedView RenderClone(host::BaseDocument& clone, const ViewRequest& request,
                         std::unique_ptr<host::BaseBitmap> bitmap) {
  ReportRenderThread thread(request.time_limit_seconds);
  const host::BaseContainer settings = RenderSettings(clone, request);
  TakeRenderEngine(clone, settings);
  const host::RenderResult result =
      host::RenderDocument(clone, settings, *bitmap, {.thread = &thread});
  if (result == host::RenderResult::kOk) return {std::move(bitmap)};
  if (thread.TestBreak()) {
    return {.error = "The render took longer than " + RbFixed(request.time_limit_seconds, 0) +
                     " s and was stopped."};
  }
  if (result == host::RenderResult::kUserBreak) {
    return {.error = "Render cancelled.", .cancelled = true};
  }
  return {.error = "The render failed (code " + std::to_string(static_cast<int>(result)) + ")."};
}

}  // namespace

RenderedView RenderView(const host::BaseDocument* document, const ViewRequest& request) {
  if (document == nullptr || request.width <= 0 || request.height <= 0 || !host::GeIsMainThread()) {
    return {.error = "Nothing to render."};
  }
  FrameCamera camera = MakeFrameCamera(*document, request);
  if (!camera.object) return {.error = camera.error};
  const host::Owned<host::BaseDocument> clone = document->GetClone();
  std::unique_ptr<host::BaseBitmap> bitmap = host::BaseBitmap::Alloc(request.width, request.height);
  if (!clone || !bitmap) return {.error = kOutOfMemory};

  ApplyProjectorStates(*document, *clone, request.projectors);
  const host::BaseObject* inserted = clone->InsertObject(std::move(camera.object));
  if (host::BaseDraw* view = clone->GetRenderBaseDraw()) {
    view->SetSceneCamera(inserted);
    if (request.camera_id != kViewCameraId) view->SetProjectionType(kPerspective);
  }
  if (request.camera_id == kTopCameraId) {
    AddOverheadLight(*clone);
    ShowUnlitSurfaces(*clone);
  }

  return RenderClone(*clone, request, std::move(bitmap));
}

}  // namespace kavel
