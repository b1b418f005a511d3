// The host's ready-made ways of talking to the user: message boxes, questions, choosers, the status
// bar and the clipboard. Main thread. In a headless run they are answered and read through
// host/system/answers.h.
#pragma once

#include <optional>

#include "host/values/container.h"

namespace host {

enum class MessageIcon { kNone, kWarning };

// `text` may contain line breaks.
void MessageDialog(const String& text, MessageIcon icon = MessageIcon::kNone);
// Returns true for "yes".
[[nodiscard]] bool QuestionDialog(const String& text);

// These return false, leaving the argument unchanged, if the user cancels.
[[nodiscard]] bool GeChooseColor(Vector& colour);
[[nodiscard]] bool RenameDialog(String& name);

enum class FileSelectMode { kLoad, kSave };
// `file` is the proposal on entry and the choice on return. A `forced_suffix` (without the dot)
// is appended to a choice that does not end in it.
[[nodiscard]] bool FileSelect(Filename& file, FileSelectMode mode, const String& title,
                              const String& forced_suffix = {});

// Opens the file in the application that the system has for it.
void GeExecuteFile(const Filename& file);

void StatusSetText(const String& text);

void CopyStringToClipboard(const String& text);
// Returns nullopt if the clipboard holds no text.
std::optional<String> GetStringFromClipboard();

}  // namespace host
