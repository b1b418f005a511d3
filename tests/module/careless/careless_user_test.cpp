// Whatever a user does, the module keeps its promises. KAVEL_SEED plays other seeds, for longer,
// and prints each action; scripts/soak.sh runs one after the other.
#include "tests/module/careless/careless_user.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <map>

#include "engine/base/build_folders.h"
#include "host/driver/session.h"
#include "host/loop/events.h"
#include "host/system/answers.h"
#include "host/system/console.h"
#include "host/system/faults.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/projector/projector.h"
#include "tests/module/careless/window_reading.h"
#include "tests/support/scratch_folder.h"
#include "tests/support/seeds.h"

namespace kavel {
namespace {

constexpr int kActionsBetweenChecks = 50;
constexpr int kActionsOnAProjector = 10;  // before a check
// A run goes on until every action has had an effect.
constexpr int kMostActions = 1000;

// Only the variable's presence counts, so an empty KAVEL_SEED also asks for the long, printed run.
bool AreSeedsChosen() {
  return std::getenv("KAVEL_SEED") != nullptr;
}

// Every delayed job has had its time by then.
void ExpectRest() {
  // A job that keeps raising events would raise more of them in the second stretch, so equal
  // counts mean that the loop is quiet.
  host::RunFor(3000);
  const int events = host::GetLoopState().events_raised;
  host::RunFor(1000);
  EXPECT_EQ(host::GetLoopState().events_raised, events) << "the loop does not come to rest";
}

// Empty for a projector without a beam.
std::vector<double> FiguresOf(const host::BaseObject* projector) {
  // Seven numbers and then the coordinates of four vectors make 19 figures. If only one of two
  // projectors has a beam, their lists differ in length and compare as unequal.
  const std::optional<ProjectorCone> cone = ReadGeneratorLightSource(projector);
  if (!cone) return {};
  std::vector<double> figures = {cone->sw, cone->aspect, cone->tr,    cone->d_scr,
                                 cone->h,  cone->v,      cone->lumens};
  for (const host::Vector& v : {cone->world.off, cone->world.v1, cone->world.v2, cone->world.v3}) {
    figures.insert(figures.end(), {v.x, v.y, v.z});
  }
  return figures;
}

bool Alike(double a, double b) {
  // Infinity minus itself is not a number and would fail the tolerance below, so values that are
  // not finite must match exactly, and NaN counts as equal to NaN.
  if (!std::isfinite(a) || !std::isfinite(b)) return a == b || (std::isnan(a) && std::isnan(b));
  // The tolerance is relative above 1 and absolute below: 5000 and 5000.4 are alike, with a limit
  // of about 0.5, while 0.2 and 0.2002 are not, with a limit of 0.0001.
  return std::abs(a - b) <= 1e-4 * std::max({1.0, std::abs(a), std::abs(b)});
}

// A failed ASSERT leaves only this function: Play still makes its other checks and stops before
// the next action.
void ExpectSameConesAfterLoading(const std::filesystem::path& file) {
  host::BaseDocument& document = *host::GetActiveDocument();
  ASSERT_TRUE(host::SaveDocument(document, file));
  const host::Owned<host::BaseDocument> loaded = host::LoadDocument(file);
  ASSERT_NE(loaded, nullptr);
  loaded->ExecutePasses();

  const std::vector<host::BaseObject*> before = CollectSceneProjectors(&document);
  const std::vector<host::BaseObject*> after = CollectSceneProjectors(loaded.get());
  ASSERT_EQ(before.size(), after.size());
  for (std::size_t i = 0; i < before.size(); ++i) {
    // Without a catalogue, only custom projectors are compared.
    if (!IsCustom(before[i]->Data()) && GetProjectorDatabase() == nullptr) continue;
    const std::vector<double> saved = FiguresOf(before[i]);
    const std::vector<double> read = FiguresOf(after[i]);
    EXPECT_TRUE(std::ranges::equal(saved, read, Alike)) << "projector " << i << "\n"
                                                        << testing::PrintToString(saved) << "\n"
                                                        << testing::PrintToString(read);
  }
}

// The selected projector's windows say the same about a copy that was never edited.
void ExpectSameWindowsAfterLoading(CarelessUser& user, const std::filesystem::path& file) {
  host::BaseDocument* document = host::GetActiveDocument();
  const std::vector<host::BaseObject*> projectors = CollectSceneProjectors(document);
  const std::vector<host::BaseObject*> selected = document->GetActiveObjects();
  // Goes on only if exactly one object is selected and it is a projector. Its position in the list
  // then finds its counterpart in the copy, where the objects have other addresses.
  const auto shown = std::ranges::find(projectors, selected.empty() ? nullptr : selected.front());
  if (selected.size() != 1 || shown == projectors.end()) return;
  const auto before = user.ReadProjectorWindows();

  host::BaseDocument* copy = host::InsertDocument(host::LoadDocument(file));
  ASSERT_NE(copy, nullptr);
  host::SetActiveDocument(copy);
  copy->SetActiveObject(CollectSceneProjectors(copy)[shown - projectors.begin()]);
  // The windows are opened anew for the copy, and whatever they put off has to settle before they
  // are read.
  user.ReopenProjectorWindows();
  ExpectRest();
  const auto after = user.ReadProjectorWindows();
  for (const auto& [window, lines] : before) {
    EXPECT_EQ(lines.size(), after.at(window).size()) << window;
    // Only the first pair of lines that differs is reported. Surplus lines at the end show in the
    // sizes compared above.
    const auto [line, fresh] = std::ranges::mismatch(lines, after.at(window), ReadAlike);
    if (line != lines.end() && fresh != after.at(window).end()) {
      ADD_FAILURE() << "the " << window << " of " << selected.front()->GetName().Utf8() << " say\n"
                    << *line << "\nand afresh\n"
                    << *fresh;
    }
  }
  host::CloseDocument(copy);
  host::SetActiveDocument(document);
}

// A refresh has nothing to write.
void ExpectCardsUpToDate() {
  host::BaseDocument* document = host::GetActiveDocument();
  const auto count_edits = [document] {
    std::map<std::string, std::uint32_t> edits;
    for (const host::BaseObject* projector : CollectSceneProjectors(document)) {
      const host::BaseShader* card = SlideCardShader(*projector);
      if (card == nullptr) continue;
      // Projectors may share a name, so their counts are added up. A refresh that writes to a card
      // raises the sum.
      edits[projector->GetName().Utf8()] += card->GetDirty(host::DIRTYFLAGS_DATA);
    }
    return edits;
  };
  const auto before = count_edits();
  RefreshAllSlideMaterials(document);
  EXPECT_EQ(count_edits(), before);
}

void ExpectNoFailedWork() {
  for (const host::ConsoleLine& line : host::ConsoleLines()) {
    EXPECT_EQ(line.text.find("job failed"), std::string::npos) << line.text;
    EXPECT_EQ(line.text.find("background work failed"), std::string::npos) << line.text;
  }
  // The next check then sees only lines printed after this one.
  host::ClearConsole();
}

// Each seed gets a fixture of its own, with its own folder and update site. As members they
// outlive the session and the user, which are local to the test body.
class Careless : public testing::TestWithParam<std::uint32_t> {
 protected:
  void Play(CarelessUser& user) {
    const int actions = AreSeedsChosen() ? 610 : 160;
    // Stops at the first failure, so that nothing plays on in a state that is already broken.
    for (int i = 1; (i <= actions || !user.NeverDone().empty()) && !HasFailure(); ++i) {
      ASSERT_LE(i, kMostActions) << "no effect: " << testing::PrintToString(user.NeverDone());
      // The action is named before it is carried out: a failure inside it carries the name, and
      // after a crash it is the last one printed.
      const std::string step = std::to_string(i) + ": " + std::string(user.Decide());
      SCOPED_TRACE(step);
      if (AreSeedsChosen()) std::fprintf(stderr, "%s\n", step.c_str());
      // Kept only to compare addresses, because the action may close this document.
      const host::BaseDocument* document = host::GetActiveDocument();
      user.Act();
      EXPECT_TRUE(user.StagesAreIntact());
      // The preferences for cards may have changed meanwhile.
      if (host::GetActiveDocument() != document) {
        RefreshAllSlideMaterials(host::GetActiveDocument());
      }
      // Counts down to the next check: 10 after action 40, 0 after action 50, 49 after action 51.
      // Runs of 160 or 610 actions thus end ten actions after a check.
      const int actions_left = kActionsBetweenChecks - 1 - (i - 1) % kActionsBetweenChecks;
      if (actions_left == kActionsOnAProjector) user.TurnToAProjector();
      // A window that could not read something would show that until the next change.
      if (actions_left <= kActionsOnAProjector) host::MakeNothingFail();
      if (actions_left > 0) continue;
      // The order matters: fields are left and the loop rests before anything is compared, and the
      // check of the cones saves the file that the check of the windows loads.
      user.LeaveFields();
      ExpectRest();
      ExpectSameConesAfterLoading(folder_.Path() / "check");
      ExpectSameWindowsAfterLoading(user, folder_.Path() / "check");
      ExpectCardsUpToDate();
      ExpectNoFailedWork();
    }
  }

  const UpdateSite site_;
  const ScratchFolder folder_;
};

TEST_P(Careless, BreaksNothing) {
  // Updates write into the module's folder.
  const std::filesystem::path module = folder_.Path() / "kavel";
  std::filesystem::create_directory(module);
  // A link lets the module find its resources in the scratch folder, while what it writes beside
  // them stays out of the build folder.
  std::filesystem::create_directory_symlink(BuildFolder() / "plugins/kavel/res", module / "res");
  host::Session session;
  ASSERT_EQ(session.LinkModule({PluginStart, PluginEnd, PluginMessage}, module), "");
  CarelessUser user(GetParam(), folder_.Path(), site_);
  Play(user);

  // The module has to end with work still under way, and End must even then have nothing to
  // report.
  user.LeaveWorkPending();
  EXPECT_EQ(session.End(), (std::map<std::string, int>{}));
}

INSTANTIATE_TEST_SUITE_P(Seeds, Careless, testing::ValuesIn(SeedsToPlay(3)));

}  // namespace
}  // namespace kavel
