// The user's side of host/system/prompts.h: answers given in advance, and a log of what was shown.
// Main thread.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "host/system/prompts.h"

namespace host {

// Each call queues the answer to one prompt of its kind; nullopt cancels it. A prompt that finds no
// answer is cancelled too, but also counts as an error of the run: see Session::End.
void AnswerQuestion(bool yes);
void AnswerColour(const std::optional<Vector>& colour);
void AnswerRename(const std::optional<String>& name);
void AnswerFileDialog(const std::optional<Filename>& file);

enum class PromptKind {
  kMessage,
  kQuestion,
  kColour,
  kRename,
  kLoadFile,
  kSaveFile,
  kOpenedFile,
  kStatus,
};

struct Prompt {
  PromptKind kind = PromptKind::kMessage;
  std::string text;  // the message, the proposed name, or the title of a file dialog
  MessageIcon icon = MessageIcon::kNone;
  Filename file;  // proposed or opened
  std::string suffix;

  friend bool operator==(const Prompt&, const Prompt&) = default;
};

// Everything shown since the session started or the log was cleared, in order.
const std::vector<Prompt>& ShownPrompts();
// The texts of one kind, for example those of all message boxes.
std::vector<std::string> ShownTexts(PromptKind kind);
void ClearShownPrompts();

// Counts a prompt for which no answer was queued, and names it on the console.
void ReportUnanswered(const String& prompt);
int UnansweredPrompts();

// Drops the answers, the log, the count of unanswered prompts and the clipboard.
void ResetPrompts();

}  // namespace host
