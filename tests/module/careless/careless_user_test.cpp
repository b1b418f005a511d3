// Whatever a user does, the module keeps its promises. KAVEL_SEED runs one other seed, for longer,
// and prints each action; scripts/soak.sh runs one after the other.
#include "tests/module/careless/careless_user.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "engine/base/build_folders.h"
#include "host/driver/session.h"
#include "host/loop/events.h"
#include "host/system/answers.h"
#include "host/system/console.h"
#include "host/system/faults.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/projector/projector.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

constexpr int kActionsBetweenChecks = 50;
// A run goes on until every action has had an effect.
constexpr int kMostActions = 1000;

const char* ChosenSeed() {
  return std::getenv("KAVEL_SEED");
}

std::vector<std::uint32_t> Seeds() {
  if (ChosenSeed() != nullptr) return {static_cast<std::uint32_t>(std::stoul(ChosenSeed()))};
  return {1, 2, 3};
}

// Every delayed job has had its time by then.
void ExpectRest() {
  host::RunFor(3000);
  const int events = host::GetLoopState().events_raised;
  host::RunFor(1000);
  EXPECT_EQ(host::GetLoopState().events_raised, events) << "the loop does not come to rest";
}

// Empty for a projector without a beam.
std::vector<double> FiguresOf(const host::BaseObject* projector) {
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
  if (!std::isfinite(a) || !std::isfinite(b)) return a == b || (std::isnan(a) && std::isnan(b));
  return std::abs(a - b) <= 1e-4 * std::max({1.0, std::abs(a), std::abs(b)});
}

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
    if (!IsCustom(before[i]->Data()) && GetProjectorDatabase() == nullptr) continue;
    const std::vector<double> saved = FiguresOf(before[i]);
    const std::vector<double> read = FiguresOf(after[i]);
    EXPECT_TRUE(std::ranges::equal(saved, read, Alike)) << "projector " << i << "\n"
                                                        << testing::PrintToString(saved) << "\n"
                                                        << testing::PrintToString(read);
  }
}

void ExpectNoFailedWork() {
  for (const host::ConsoleLine& line : host::ConsoleLines()) {
    EXPECT_EQ(line.text.find("job failed"), std::string::npos) << line.text;
    EXPECT_EQ(line.text.find("background work failed"), std::string::npos) << line.text;
  }
  host::ClearConsole();
}

class Careless : public testing::TestWithParam<std::uint32_t> {
 protected:
  void Play(CarelessUser& user) {
    const int actions = ChosenSeed() != nullptr ? 610 : 160;
    for (int i = 1; (i <= actions || !user.NeverDone().empty()) && !HasFailure(); ++i) {
      ASSERT_LE(i, kMostActions) << "no effect: " << testing::PrintToString(user.NeverDone());
      const std::string step = std::to_string(i) + ": " + std::string(user.Decide());
      SCOPED_TRACE(step);
      if (ChosenSeed() != nullptr) std::fprintf(stderr, "%s\n", step.c_str());
      user.Act();
      EXPECT_TRUE(user.StagesAreIntact());
      if (i % kActionsBetweenChecks != 0) continue;
      host::MakeNothingFail();
      ExpectRest();
      ExpectSameConesAfterLoading(folder_.Path() / "check");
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
  std::filesystem::create_directory_symlink(BuildFolder() / "plugins/kavel/res", module / "res");
  host::Session session;
  ASSERT_EQ(session.LinkModule({PluginStart, PluginEnd, PluginMessage}, module), "");
  CarelessUser user(GetParam(), folder_.Path(), site_);
  Play(user);

  user.LeaveWorkPending();
  EXPECT_EQ(session.End(), (std::map<std::string, int>{}));
}

INSTANTIATE_TEST_SUITE_P(Seeds, Careless, testing::ValuesIn(Seeds()));

}  // namespace
}  // namespace kavel
