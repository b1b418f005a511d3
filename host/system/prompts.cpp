/*
 * Answers dialogs from queues filled in advance and logs each dialog as it is shown. A dialog that
 * returns a choice goes through Ask, which logs the prompt, takes the front answer of its queue
 * and stores it in the caller's variable; the others go straight to Show. Answers in one queue
 * must therefore follow the order of the prompts, while separate queues do not affect each other.
 * All of this state sits in one Prompts object, which ResetPrompts replaces as a whole.
 */
#include "host/system/prompts.h"

#include <algorithm>
#include <cassert>
#include <cctype>
#include <deque>

#include "host/loop/events.h"
#include "host/system/answers.h"
#include "host/system/system.h"

namespace host {
namespace {

template <class T>
using Answers = std::deque<std::optional<T>>;

struct Prompts {
  Answers<bool> questions;
  Answers<Vector> colours;
  Answers<String> names;
  // Load and save dialogs share this queue.
  Answers<Filename> files;
  std::vector<Prompt> shown;
  int unanswered = 0;
  std::optional<String> clipboard;
};

Prompts& ThePrompts() {
  static Prompts prompts;
  return prompts;
}

void Show(Prompt prompt) {
  assert(GeIsMainThread());
  ThePrompts().shown.push_back(std::move(prompt));
}

// Returns false, leaving `value` unchanged, if the prompt is cancelled or has no answer.
template <class T>
bool Ask(const Prompt& prompt, Answers<T>& answers, T& value) {
  // Logged before an answer is looked for, so unanswered prompts appear in the log too.
  Show(prompt);
  if (answers.empty()) {
    ReportUnanswered(prompt.text);
    return false;
  }
  const std::optional<T> answer = std::move(answers.front());
  answers.pop_front();
  // An empty answer is a cancellation made on purpose: it is used up but not counted as
  // unanswered.
  if (answer) value = *answer;
  return answer.has_value();
}

bool HasExtension(const Filename& file, const std::string& extension) {
  // Ignores case. The characters are taken as unsigned because tolower is undefined for negative
  // values other than EOF.
  return std::ranges::equal(
      file.extension().string(), extension,
      [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); });
}

}  // namespace

void MessageDialog(const String& text, MessageIcon icon) {
  Show({.kind = PromptKind::kMessage, .text = text.Utf8(), .icon = icon});
}

bool QuestionDialog(const String& text) {
  bool yes = false;
  // A question without an answer counts as "no".
  return Ask({.kind = PromptKind::kQuestion, .text = text.Utf8()}, ThePrompts().questions, yes) &&
         yes;
}

bool GeChooseColor(Vector& colour) {
  return Ask({.kind = PromptKind::kColour, .text = "Colour"}, ThePrompts().colours, colour);
}

bool RenameDialog(String& name) {
  return Ask({.kind = PromptKind::kRename, .text = name.Utf8()}, ThePrompts().names, name);
}

bool FileSelect(Filename& file, FileSelectMode mode, const String& title,
                const String& forced_suffix) {
  // Built before Ask overwrites `file`, so the log keeps the proposal and not the choice.
  const Prompt prompt{
      .kind = mode == FileSelectMode::kSave ? PromptKind::kSaveFile : PromptKind::kLoadFile,
      .text = title.Utf8(),
      .file = file,
      .suffix = forced_suffix.Utf8()};
  if (!Ask(prompt, ThePrompts().files, file)) return false;
  // Appended, not replaced: the ".2" of "Stage 1.2" is part of the name.
  const std::string extension = "." + prompt.suffix;
  // With the suffix "png", "a.PNG" stays as it is and "Stage 1.2" becomes "Stage 1.2.png".
  if (!prompt.suffix.empty() && !HasExtension(file, extension)) file += extension;
  return true;
}

void GeExecuteFile(const Filename& file) {
  Show({.kind = PromptKind::kOpenedFile, .text = file.string(), .file = file});
}

void StatusSetText(const String& text) {
  Show({.kind = PromptKind::kStatus, .text = text.Utf8()});
}

void CopyStringToClipboard(const String& text) {
  ThePrompts().clipboard = text;
}

std::optional<String> GetStringFromClipboard() {
  return ThePrompts().clipboard;
}

void AnswerQuestion(bool yes) {
  ThePrompts().questions.emplace_back(yes);
}

void AnswerColour(const std::optional<Vector>& colour) {
  ThePrompts().colours.push_back(colour);
}

void AnswerRename(const std::optional<String>& name) {
  ThePrompts().names.push_back(name);
}

void AnswerFileDialog(const std::optional<Filename>& file) {
  ThePrompts().files.push_back(file);
}

const std::vector<Prompt>& ShownPrompts() {
  // This is the live log: later prompts are added to it, and clearing empties it under the caller.
  return ThePrompts().shown;
}

std::vector<std::string> ShownTexts(PromptKind kind) {
  std::vector<std::string> texts;
  for (const Prompt& prompt : ShownPrompts()) {
    if (prompt.kind == kind) texts.push_back(prompt.text);
  }
  return texts;
}

void ClearShownPrompts() {
  // Queued answers and the count of unanswered prompts are kept.
  ThePrompts().shown.clear();
}

void ReportUnanswered(const String& prompt) {
  ++ThePrompts().unanswered;
  ConsoleWarn(FormatText("The prompt \"@\" had no answer and was cancelled.", {prompt}));
}

int UnansweredPrompts() {
  return ThePrompts().unanswered;
}

void ResetPrompts() {
  ThePrompts() = {};
}

}  // namespace host
