/*
 * Puts work on the host's main thread, at once or after a delay, and merges repeated requests.
 * Jobs are wrapped by Guarded before the host gets them, so a std::exception ends as a console
 * warning. PostOnce protects a submission with a shared flag that a Ticket clears; the message box
 * and the view redraw each rely on a static PostOnce.
 */
#include "plugin/base/main_jobs.h"

#include <exception>
#include <optional>
#include <utility>

#include "host/loop/events.h"
#include "host/system/input.h"
#include "host/system/prompts.h"
#include "host/system/system.h"
#include "host/viewport/redraw.h"

namespace kavel {
namespace {

constexpr double kMessagePollSeconds = 0.12;

// Main thread.
std::optional<host::String> waiting_message;
int message_boxes = 0;

Job Guarded(Job job) {
  return [job = std::move(job)] {
    try {
      job();
    } catch (const std::exception& error) {
      host::ConsoleWarn(host::FormatText("[Projector] job failed: @", {error.what()}));
    }
  };
}

// A state that cannot be read counts as released.
bool IsLeftButtonHeld() {
  host::BaseContainer state;
  return host::GetInputState(host::BFM_INPUT_MOUSE, host::BFM_INPUT_MOUSELEFT, state) &&
         state.GetInt32(host::BFM_INPUT_VALUE) != 0;
}

bool PollUntilMouseUp(double seconds, Job job) {
  // Each tick either starts a new timer or runs the job, so the job waits at least one interval
  // even if the button is already up.
  return StartMainThreadTimer(seconds, [seconds, job = std::move(job)] {
    if (IsLeftButtonHeld()) {
      PollUntilMouseUp(seconds, job);
    } else {
      job();
    }
  });
}

// Clears a PostOnce's flag exactly once: when its job starts, or when the last copy of it goes.
class Ticket {
 public:
  explicit Ticket(std::shared_ptr<std::atomic<bool>> pending) : pending_(std::move(pending)) {}
  ~Ticket() { Return(); }
  Ticket(const Ticket&) = delete;
  Ticket& operator=(const Ticket&) = delete;

  void Return() {
    // The exchange empties pending_, so the destructor does nothing after an explicit Return.
    // Otherwise it would clear the flag of a newer request.
    if (const auto pending = std::exchange(pending_, nullptr)) *pending = false;
  }

 private:
  std::shared_ptr<std::atomic<bool>> pending_;
};

}  // namespace

bool PostMainThreadJob(Job job) {
  return host::PostMainJob(Guarded(std::move(job)));
}

bool StartMainThreadTimer(double seconds, Job job) {
  return host::StartTimer(seconds, Guarded(std::move(job)));
}

bool PostOnce::Post(Job job) {
  return Submit(std::move(job), PostMainThreadJob);
}

bool PostOnce::PostAfter(double seconds, Job job) {
  return Submit(std::move(job), std::bind_front(StartMainThreadTimer, seconds));
}

bool PostOnce::PostWhenMouseUp(double seconds, Job job) {
  return Submit(std::move(job), std::bind_front(PollUntilMouseUp, seconds));
}

bool PostOnce::Submit(Job job, const std::function<bool(Job)>& submit) {
  // Setting and reading the flag in one step lets only one of two competing threads submit. True
  // here means that an earlier job is still pending and this one is dropped.
  if (pending_->exchange(true)) return true;
  // The ticket is shared because std::function copies its target. If the submission fails or the
  // job is discarded, the last copy still clears the flag.
  return submit([ticket = std::make_shared<Ticket>(pending_), job = std::move(job)] {
    // Cleared before the job runs, so that a request made during the job is submitted and not
    // swallowed.
    ticket->Return();
    job();
  });
}

void ShowMessageWhenMouseUp(const host::String& text) {
  static PostOnce poll;
  if (!host::GeIsMainThread()) return;
  // Set even while a poll is pending: the job reads the variable when it runs, so the latest text
  // wins.
  waiting_message = text;
  poll.PostWhenMouseUp(kMessagePollSeconds, [] {
    ++message_boxes;
    // Emptied before the dialog opens, so a message set meanwhile is kept for the next poll. After
    // DropWaitingMessage there is nothing to show.
    if (const auto message = std::exchange(waiting_message, std::nullopt)) {
      host::MessageDialog(*message, host::MessageIcon::kWarning);
    }
  });
}

int MessageBoxNumber() {
  return message_boxes;
}

void DropWaitingMessage() {
  waiting_message.reset();
  ++message_boxes;
}

void RedrawActiveView() {
  host::DrawViews(host::kDrawActiveView);
  host::GeUpdateUI();
}

void RequestActiveViewRedraw() {
  // Shared by all callers, so ten requests before the job starts cause one redraw.
  static PostOnce redraw;
  redraw.Post(RedrawActiveView);
}

}  // namespace kavel
