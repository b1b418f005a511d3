/*
 * Holds the open windows and the scripts for modal dialogs in one shared object. Loops that call
 * into windows run over the copy from OpenWindows, so the list may change meanwhile, and the
 * shared pointers keep a closed window alive until the loop ends.
 */
#include "host/dialogs/desktop.h"

#include <deque>

#include "host/dialogs/menu_answers.h"
#include "host/dialogs/window.h"
#include "host/pictures/image_files.h"
#include "host/system/answers.h"

namespace host {
namespace {

struct Desktop {
  std::vector<std::shared_ptr<Window>> windows;
  std::deque<std::function<void(Window&)>> modal_scripts;
};

// Modules keep dialogs in static objects, so the desktop outlives them all.
Desktop& TheDesktop() {
  static Desktop& desktop = *new Desktop;
  return desktop;
}

}  // namespace

std::vector<std::shared_ptr<Window>> OpenWindows() {
  return TheDesktop().windows;
}

void AddWindow(std::shared_ptr<Window> window) {
  TheDesktop().windows.push_back(std::move(window));
}

void RemoveWindow(const Window& window) {
  std::erase_if(TheDesktop().windows,
                [&window](const auto& open) { return open.get() == &window; });
}

PixelPoint FreeScreenPosition() {
  const auto& windows = TheDesktop().windows;
  if (windows.empty()) return {160, 90};
  // Judged by the newest window alone: the next one starts kLongestSide to its right, at the same
  // height.
  return {windows.back()->Origin().x + kLongestSide, windows.back()->Origin().y};
}

bool RefreshWindows() {
  bool drawn = false;
  // The |= does not short-circuit, so the remaining windows are refreshed even after one has
  // drawn.
  for (const std::shared_ptr<Window>& window : OpenWindows()) drawn |= window->Refresh();
  return drawn;
}

void InvalidateWindows() {
  for (const std::shared_ptr<Window>& window : OpenWindows()) {
    window->InvalidateAreas(window->GetPanel().Root());
  }
}

void BroadcastCoreMessage(std::int32_t id) {
  for (const std::shared_ptr<Window>& window : OpenWindows()) window->SendCoreMessage(id);
}

void QueueModalScript(std::function<void(Window&)> script) {
  TheDesktop().modal_scripts.push_back(std::move(script));
}

void RunModal(Window& window) {
  auto& scripts = TheDesktop().modal_scripts;
  if (!scripts.empty()) {
    // Taken off the queue before it runs, because a script that opens another modal dialog leads
    // back here and needs the next one.
    const std::function<void(Window&)> script = std::move(scripts.front());
    scripts.pop_front();
    script(window);
  }
  if (!window.IsOpen()) return;
  ReportUnanswered(window.Title());
  window.Close();
}

void ResetDesktop() {
  for (const std::shared_ptr<Window>& window : OpenWindows()) window->Close();
  TheDesktop().modal_scripts.clear();
  ResetMenus();
  SetTheme(Theme::Dark());
}

}  // namespace host
