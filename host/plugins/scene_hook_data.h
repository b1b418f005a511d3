// The plug-in's side of a scene hook, which takes part in every evaluation of its document and in
// the drawing and pointer input of its views.
#pragma once

#include "host/plugins/object_data.h"
#include "host/scene/scene_hook.h"
#include "host/viewport/editor_window.h"

namespace host {

// Set in the flags of a hook's Draw, never in a tool's.
inline constexpr std::int32_t kDrawNormalPass = 1;

class SceneHookData : public NodeData {
 public:
  // These two run on the evaluating thread. A hook executes only at the priorities that it adds.
  virtual bool AddToExecution(BaseSceneHook& /*hook*/, PriorityList& /*list*/) { return true; }
  virtual void Execute(BaseSceneHook& /*hook*/, BaseDocument& /*document*/,
                       std::int32_t /*priority*/) {}

  // Once for each view and redraw, before the objects.
  virtual bool Draw(BaseSceneHook& /*hook*/, BaseDocument& /*document*/, BaseDraw& /*view*/,
                    const BaseDrawHelp& /*help*/, std::int32_t /*flags*/) {
    return true;
  }
  // A press, described by the BFM_INPUT_ entries of `message`. Returns whether it was used.
  virtual bool MouseInput(BaseSceneHook& /*hook*/, BaseDocument& /*document*/, BaseDraw& /*view*/,
                          EditorWindow& /*window*/, const BaseContainer& /*message*/) {
    return false;
  }
  // Returns true after setting RESULT_CURSOR in `result`.
  virtual bool GetCursorInfo(BaseSceneHook& /*hook*/, BaseDocument& /*document*/,
                             BaseDraw& /*view*/, double /*x*/, double /*y*/,
                             BaseContainer& /*result*/) {
    return false;
  }
};

// Null while the hook's class is not loaded.
inline SceneHookData* SceneHookDataOf(const BaseSceneHook& hook) {
  return static_cast<SceneHookData*>(hook.GetNodeData());
}

}  // namespace host
