// The Projector Interaction scene hook. Every document has one, which holds what the plug-in
// remembers about that document. None of it is saved or copied.
#include <memory>
#include <optional>

#include "host/loop/events.h"
#include "host/loop/stop_threads.h"
#include "host/plugins/registration.h"
#include "host/viewport/redraw.h"
#include "plugin/base/main_jobs.h"
#include "plugin/base/projector_link_hook.h"
#include "plugin/interaction/interaction.h"
#include "plugin/interaction/material_passes.h"
#include "plugin/interaction/projector_upkeep.h"
#include "plugin/interaction/render_resolution.h"
#include "plugin/interaction/scene_rebuild.h"
#include "plugin/interaction/viewport_input.h"

namespace kavel {
namespace {

// After the projectors have made their materials, and before they are built.
constexpr std::int32_t kHookPriority = 3000;

class ProjectorInteractionHook final : public ProjectorLinkHook {
 public:
  bool AddToExecution(host::BaseSceneHook& hook, host::PriorityList& list) override {
    list.push_back({&hook, kHookPriority});
    return true;
  }

  void Execute(host::BaseSceneHook& hook, host::BaseDocument& document, std::int32_t) override {
    if (&document != host::GetActiveDocument()) return;
    SyncRenderResolution(synced_resolution_, LinkTable(), document);
    ProjectorUpkeep(seen_slides_, document);
    if (host::GeIsMainThread()) {
      RunMaterialPasses(material_keys_, document);
      if (rebuild_.IsWanted(document)) PostRebuildJob(hook);
    } else if (rebuild_.HasSceneChanged(document)) {
      PostRedrawJob(hook);
    }
  }

  bool Draw(host::BaseSceneHook&, host::BaseDocument& document, host::BaseDraw& view,
            const host::BaseDrawHelp&, std::int32_t flags) override {
    if ((flags & host::kDrawNormalPass) != 0 && &view == document.GetActiveBaseDraw()) {
      luma_map_.Update(&document, &view);
    }
    return true;
  }

  bool MouseInput(host::BaseSceneHook&, host::BaseDocument&, host::BaseDraw& view,
                  host::EditorWindow& window, const host::BaseContainer& message) override {
    return input_.MouseInput(view, window, message);
  }

  bool GetCursorInfo(host::BaseSceneHook&, host::BaseDocument&, host::BaseDraw& view, double x,
                     double y, host::BaseContainer& result) override {
    const std::optional<host::ViewCursor> cursor = input_.CursorAt(view, {x, y});
    if (cursor) result.SetData(host::RESULT_CURSOR, *cursor);
    return cursor.has_value();
  }

 private:
  // By the time a job runs, its document may be closed or behind another one. The link then does
  // not resolve, even if a new document has the old address.
  static ProjectorInteractionHook* InActiveDocument(const host::BaseLink& hook) {
    const host::BaseDocument* document = host::GetActiveDocument();
    const host::BaseList2D* node = document == nullptr ? nullptr : hook.GetLink(document);
    return node == nullptr ? nullptr : static_cast<ProjectorInteractionHook*>(node->GetNodeData());
  }

  void PostRebuildJob(const host::BaseSceneHook& hook) {
    rebuild_job_.Post([link = host::BaseLink(&hook)] {
      if (ProjectorInteractionHook* self = InActiveDocument(link)) {
        self->rebuild_.RunRebuild(*host::GetActiveDocument());
      }
    });
  }

  // The redraw evaluates the document on the main thread, where materials may be changed.
  void PostRedrawJob(const host::BaseSceneHook& hook) {
    redraw_job_.Post([link = host::BaseLink(&hook)] {
      if (InActiveDocument(link) == nullptr) return;
      host::StopAllThreads();
      RedrawActiveView();
    });
  }

  SyncedResolution synced_resolution_;
  SeenSlides seen_slides_;
  MaterialKeys material_keys_;
  SceneRebuild rebuild_;
  LumaMapOverlay luma_map_;
  ViewportInput input_{luma_map_};
  PostOnce rebuild_job_;
  PostOnce redraw_job_;
};

}  // namespace

bool RegisterInteractionSceneHook() {
  return host::RegisterSceneHookPlugin(
      {.id = kInteractionHook,
       .name = "Projector Interaction",
       .allocate = [] { return std::make_unique<ProjectorInteractionHook>(); },
       .description = {},
       .disk_level = 1,
       .priority = kHookPriority});
}

}  // namespace kavel
