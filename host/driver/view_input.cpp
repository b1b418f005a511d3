/*
 * Passes pointer actions in a view on to the scene hooks, the active tool and the host's own
 * gestures. A press first sets the pointer and queues its later steps, because whoever takes the
 * press pulls them from there while the call runs. It is then offered to one taker after another.
 * Hovering asks for a cursor and updates the highlight, and leaving the view withdraws both.
 */
#include "host/driver/view_input.h"

#include <cassert>

#include "host/driver/view_drags.h"
#include "host/plugins/guard.h"
#include "host/plugins/scene_hook_data.h"
#include "host/plugins/tools.h"
#include "host/scene/document.h"
#include "host/viewport/redraw.h"
#include "host/viewport/view_list.h"

namespace host {
namespace {

// The qualifier bit that accompanies the second press of a double click.
constexpr std::int32_t kDoubleClickBit = 1 << 15;

// A double click shows up twice, as its own entry and as a bit in the qualifier: a qualifier of 1
// then becomes 1 + 32768 = 32769.
BaseContainer MessageOf(const ViewPress& press) {
  BaseContainer message;
  message.SetData(BFM_INPUT_DEVICE, BFM_INPUT_MOUSE);
  message.SetData(BFM_INPUT_CHANNEL, press.button);
  message.SetData(BFM_INPUT_VALUE, 1);
  message.SetData(BFM_INPUT_QUALIFIER,
                  press.qualifier | (press.double_click ? kDoubleClickBit : 0));
  message.SetData(BFM_INPUT_X, press.x);
  message.SetData(BFM_INPUT_Y, press.y);
  message.SetData(BFM_INPUT_DOUBLECLICK, press.double_click);
  return message;
}

// Calls `offer(plugin, hook)` for each hook until it returns true.
template <class Offer>
bool OfferToHooks(BaseDocument& document, const char* callback, const Offer& offer) {
  for (BaseSceneHook* hook = document.GetFirstSceneHook(); hook; hook = hook->GetNext()) {
    SceneHookData* plugin = SceneHookDataOf(*hook);
    // Hooks without plugin data are passed over. The first hook that returns true ends the round,
    // so those after it are not asked.
    if (plugin != nullptr && CallModule(callback, [&] { return offer(*plugin, *hook); })) {
      return true;
    }
  }
  return false;
}

bool OfferToPlugins(BaseDraw& view, const BaseContainer& message) {
  BaseDocument& document = view.GetDocument();
  EditorWindow window;
  const auto to_hook = [&](SceneHookData& plugin, BaseSceneHook& hook) {
    return plugin.MouseInput(hook, document, view, window, message);
  };
  if (OfferToHooks(document, "SceneHookData::MouseInput", to_hook)) return true;
  // Reached when no hook took the press. Without a tool the press counts as unused, which lets the
  // host's own gestures have it.
  Tool* tool = FindTool(document.GetActiveTool());
  return tool != nullptr && CallModule("DescriptionToolData::MouseInput", [&] {
           return tool->data->MouseInput(document, tool->settings, view, window, message);
         });
}

// With a null view the tool hears that the pointer has left.
void HoverWithTool(BaseDocument& document, BaseDraw* view, BaseContainer& result) {
  Tool* tool = FindTool(document.GetActiveTool());
  if (tool == nullptr) return;
  CallModule("DescriptionToolData::GetCursorInfo", [&] {
    // The document goes null together with the view.
    return tool->data->GetCursorInfo(view != nullptr ? &document : nullptr, tool->settings, view,
                                     GetPointer().x, GetPointer().y, result);
  });
}

void Highlight(BaseDraw& view, const BaseObject* object) {
  // Hovering calls this for each pointer move, so an unchanged highlight must not cost a redraw.
  if (view.GetHighlighted() == object) return;
  view.SetHighlighted(object);
  RedrawView(view);
}

}  // namespace

std::int32_t HoverInView(BaseDraw& view, double x, double y, std::int32_t qualifier) {
  BaseDocument& document = view.GetDocument();
  SetPointer({.x = x, .y = y, .qualifier = qualifier});
  BaseContainer of_hook;
  const bool by_hook = OfferToHooks(
      document, "SceneHookData::GetCursorInfo", [&](SceneHookData& plugin, BaseSceneHook& hook) {
        return plugin.GetCursorInfo(hook, document, view, x, y, of_hook);
      });
  // The tool is asked even if a hook has answered. Its own container keeps entries from hooks that
  // declined out of its answer.
  BaseContainer of_tool;
  HoverWithTool(document, &view, of_tool);
  Highlight(view, FindHandleOwner(view));
  // An answer that names no cursor gives the normal one.
  return (by_hook ? of_hook : of_tool).GetInt32(RESULT_CURSOR, CURSOR_NORMAL);
}

void LeaveView(BaseDraw& view) {
  BaseContainer ignored;
  HoverWithTool(view.GetDocument(), nullptr, ignored);
  Highlight(view, nullptr);
}

void PressInView(BaseDraw& view, const ViewPress& press) {
  assert(IsOpenDocument(&view.GetDocument()));
  // Done before anybody is offered the press, so that their code already finds this view active.
  view.GetDocument().Views().SetActive(&view);
  SetPointer({press.x, press.y, press.button, press.qualifier});
  QueuePointerSteps(press.steps, press.end);
  if (!OfferToPlugins(view, MessageOf(press)) && press.button == BFM_INPUT_MOUSELEFT) {
    if (BaseObject* owner = FindHandleOwner(view)) {
      DragHandle(view, *owner);
    } else {
      SelectAndMove(view);
    }
  }
  // Ends the capture that the host's gestures begin. It uses neither the view nor the document,
  // because a job may have closed the document during a drag.
  ReleasePointer();
}

}  // namespace host
