// All open windows, as the main loop and the driver see them. Main thread.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "host/pictures/clip_map.h"

namespace host {

class Window;

// In the order of their opening.
std::vector<std::shared_ptr<Window>> OpenWindows();
void AddWindow(std::shared_ptr<Window> window);
void RemoveWindow(const Window& window);
// A place where a new window covers no other.
PixelPoint FreeScreenPosition();

// Serves the requested layouts and redraws. Returns whether an area was drawn.
bool RefreshWindows();
// Everything is laid out and drawn again at the next refresh.
void InvalidateWindows();
void BroadcastCoreMessage(std::int32_t id);

// A modal dialog blocks its caller, so what the user does in it is scripted beforehand, one script
// per dialog. A dialog that is still open after its script, or finds none, is closed and counts as
// an unanswered prompt.
void QueueModalScript(std::function<void(Window&)> script);
void RunModal(Window& window);

// Closes every window, drops the scripts and the menus' answers, and restores the default theme.
void ResetDesktop();

}  // namespace host
