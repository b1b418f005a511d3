// The start-up check, the command and their calculations, in a module with a folder of its own.
#include "plugin/update/update.h"

#include <gtest/gtest.h>

#include <thread>

#include "calculations/levels.h"
#include "engine/base/build_folders.h"
#include "engine/catalogue/database_service.h"
#include "host/driver/session.h"
#include "host/loop/background_work.h"
#include "host/loop/events.h"
#include "host/plugins/commands.h"
#include "host/system/answers.h"
#include "host/system/console.h"
#include "host/system/faults.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/preference_store.h"
#include "plugin/base/root_path.h"
#include "plugin/projector/projector.h"
#include "tests/support/servers/update_site.h"

namespace kavel {
namespace {

namespace fs = std::filesystem;
using Texts = std::vector<std::string>;

// Boxes are compared with this text as a whole, and both the start-up check and the command must
// show it, so a change of wording in the plugin needs the same change here.
const std::string kNewerPlugin =
    "A newer projector database is available, but it requires a newer version of the Kavel Engine "
    "plugin.\n\nYour current database keeps working. Update the plugin to receive the latest "
    "projector data.";
const std::string kRefusal = "The server answered HTTP 403. Ask your administrator.";

// Each test gets its own plugin root in a scratch folder, an update site that offers version 1
// with the brand "First", and a host session with the module linked in. Tests change what the site
// publishes or what the deployment file says, run the check or the command, and compare console
// lines and message boxes.
class UpdateTest : public testing::Test {
 protected:
  void SetUp() override {
    fs::create_directories(root_);
    // The root is an empty scratch folder, so the link gives the module its built resources
    // without a copy.
    fs::create_directory_symlink(BuildFolder() / "plugins/kavel/res", root_ / "res");
    ASSERT_EQ(session_.LinkModule({PluginStart, PluginEnd, PluginMessage}, root_), "");
    site_.Publish({"1", CatalogueWithBrand("First")});
  }
  // The session must end with an empty map of counts. A test may have ended it already, and this
  // second call then expects an empty map too.
  void TearDown() override { EXPECT_EQ(session_.End(), (std::map<std::string, int>{})); }

  static Texts Console() {
    Texts lines;
    for (const host::ConsoleLine& line : host::ConsoleLines()) lines.push_back(line.text);
    return lines;
  }
  static Texts Boxes() { return host::ShownTexts(host::PromptKind::kMessage); }

  // Returns what the start-up check printed.
  Texts StartUp() {
    // Old lines go first, so the result holds the lines of this run alone. The wait below matters
    // as much: the check works in the background and would otherwise still be printing.
    host::ClearConsole();
    session_.SendAllStarted();
    host::RunUntilWorkIsDone();
    return Console();
  }

  void Refuse() { site_.Deploy("server_url", site_.server.Url() + "/403"); }
  void PublishNewerFormat() {
    // The declared schema has to stop the update before the catalogue is used, since its content
    // is only a word and no database.
    site_.Publish({.version = "9", .catalogue = "unknown", .overrides = "schema=2.0\n"});
  }
  // The download takes many minutes.
  void SlowDown() {
    site_.Deploy("server_url", site_.server.Url() + "/slow");
    site_.Publish({"1", std::string(1000000, 'x')});
  }

  // The order of these members counts: root_ is built from folder_ and feed_ from site_, and
  // session_, declared last, is destroyed before the folder and the site that it works with.
  UpdateSite site_;
  const ScratchFolder folder_;
  const fs::path root_ = folder_.Path() / "plugins/kavel";
  // The channel's folder is appended to this: "prod" for the normal channel and "test" for beta.
  const std::string feed_ = site_.server.Url() + "/api/downloads/db/";
  host::Session session_;
};

TEST_F(UpdateTest, StartUpDownloadsAMissingCatalogueEvenWhenSwitchedOff) {
  const auto switch_check = [](bool on) {
    EditPreferences([on](host::BaseContainer& data) { data.SetData(PREFS_CHECK_FOR_UPDATES, on); });
  };
  const std::string root = "[Projector] db sync -- plugin root: " + root_.string();
  const std::string channel = "[Projector] db sync -- env: prod (" + feed_ + "prod)";
  const std::string ready = "[Projector] database ready (1, 0 change(s))";
  // With the check switched off but no database on disk, the download must still happen, because
  // there is nothing to work with yet.
  switch_check(false);
  EXPECT_EQ(
      StartUp(),
      (Texts{root, channel,
             "[Projector] first run: no database yet, downloading from " + feed_ + "prod", ready}));
  EXPECT_EQ(GetProjectorDatabase()->Brands().at(0).Label, "First");

  switch_check(true);
  // The second start finds version 1 already installed, so the "first run" line is absent and the
  // database is ready without a download.
  EXPECT_EQ(StartUp(), (Texts{root, channel, ready}));
  Refuse();
  EXPECT_EQ(StartUp().back(), "[Projector] db sync failed: " + kRefusal);
  site_.Deploy("server_url", nullptr);
  EXPECT_EQ(StartUp(), Texts{"[Projector] update check skipped: no update server is configured"});
  site_.WriteDeploymentFile("{");
  EXPECT_TRUE(StartUp().back().ends_with("is ignored: it is not a valid JSON object."));
  // The deployment file is still broken here, yet the preference is the one thing reported, so the
  // switch must be consulted before the file.
  switch_check(false);
  EXPECT_EQ(StartUp(), Texts{"[Projector] update check skipped: switched off in the preferences"});
  // A database was installed before the failures above, so they are printed and no box interrupts
  // the user.
  EXPECT_EQ(Boxes(), Texts{});
}

// Counts how often a projector is built: one more time for an installed catalogue, and not at all
// for a check that installs nothing.
TEST_F(UpdateTest, ANewCatalogueRebuildsTheScenesProjectors) {
  host::BaseDocument* document = host::InsertDocument(host::BaseDocument::Alloc());
  host::SetActiveDocument(document);
  const host::BaseObject* projector =
      document->InsertObject(host::BaseObject::Alloc(kProjectorObject));
  // Asks for an evaluation and lets the host run for a while, so that pending rebuilds are
  // included in the count.
  const auto builds_at_rest = [&] {
    host::EventAdd();
    host::RunFor(1000);
    return projector->GetEvaluationLog().builds;
  };
  const int before = builds_at_rest();
  StartUp();
  EXPECT_EQ(builds_at_rest(), before + 1);
  StartUp();
  EXPECT_EQ(builds_at_rest(), before + 1) << "nothing new was installed";

  // An empty document becomes the active one while version 2 is installed. The projector's
  // document must catch up with exactly one build once it is active again.
  host::SetActiveDocument(host::InsertDocument(host::BaseDocument::Alloc()));
  site_.Publish({"2", CatalogueWithBrand("Second")});
  StartUp();
  host::SetActiveDocument(document);
  EXPECT_EQ(builds_at_rest(), before + 2) << "its document was in the background";
}

TEST_F(UpdateTest, StartUpShowsWhyTheFirstDownloadFailed) {
  // Nothing answers at this address, so the download fails at the proxy. The name and password in
  // the preference must appear as *** in the box.
  const ReservedPort closed;
  EditPreferences([&](host::BaseContainer& data) {
    data.SetData(PREFS_PROXY, host::String("crew:secret@" + closed.Address()));
  });
  // The start with the failing job shows no box, and it must not use up the message either: the
  // next start still has to show it.
  host::MakeFail(host::Fault::kJob);
  StartUp();
  EXPECT_EQ(Boxes(), Texts{});
  StartUp();
  EXPECT_EQ(
      Boxes(),
      Texts{"Kavel Engine could not download the projector database.\n\n***@" + closed.Address() +
            " could not be reached. Check your network, firewall and proxy.\n\nCheck your "
            "connection, then use Extensions > Force Database Update."});
}

TEST_F(UpdateTest, EndingTheHostStopsTheDownloadWithoutABox) {
  SlowDown();
  session_.SendAllStarted();
  while (!IsDatabaseDownloadRunning()) std::this_thread::yield();
  host::ClearConsole();
  RunStartupUpdateCheck(true);  // a second check finds the first one running, and is silent
  EXPECT_EQ(Console(), Texts{});

  // The download must have stopped by the time this message returns, long before the slow server
  // could finish.
  session_.SendMessage(host::kMessageEndActivity);
  EXPECT_FALSE(IsDatabaseDownloadRunning());
  // Lets queued work run, so that a box shown late by the stopped download would be noticed.
  host::RunUntilIdle();
  EXPECT_EQ(Boxes(), Texts{});
}

// With the library, whose once-only flag starts afresh however often this test is repeated.
TEST_F(UpdateTest, StartUpAsksForANewerPluginOnce) {
  PublishNewerFormat();
  // Ends the session with the linked module before the library is loaded into a session of its
  // own. TearDown ends this one again.
  session_.End();
  fs::copy_file(BuildFolder() / "plugins/kavel/kavel.so", root_ / "kavel.so");
  host::Session session;
  ASSERT_EQ(session.LoadModule(root_ / "kavel.so"), "");
  // Both starts print the reason, but the box may appear just once.
  for (int run = 0; run < 2; ++run) {
    session.SendAllStarted();
    host::RunUntilWorkIsDone();
    EXPECT_EQ(Console().back(),
              "[Projector] db sync skipped: server schema requires a newer plugin");
  }
  EXPECT_EQ(Boxes(), Texts{kNewerPlugin});
}

TEST_F(UpdateTest, TheHostProgramWaitsForTheCheckAndKnowsTheBetaChannel) {
  // The normal channel still offers "First", so finding "Beta" on disk proves which channel was
  // read.
  site_.Publish({.version = "2", .catalogue = CatalogueWithBrand("Beta"), .folder = "test"});
  // The program is placed above plugins/kavel and started from there, so it runs with the scratch
  // plugin and its root.
  fs::copy_file(BuildFolder() / "kavel-host", folder_.Path() / "kavel-host");
  fs::copy_file(BuildFolder() / "plugins/kavel/kavel.so", root_ / "kavel.so");
  ChildProcess({"./kavel-host", "-g_kavel_beta_database"}, folder_.Path()).WaitForExit();
  const std::string output = ReadWholeFile(folder_.Path() / "output");
  EXPECT_NE(output.find("env: beta (" + feed_ + "test)"), std::string::npos) << output;
  // Read after the program has exited: the brand is there only if the program waited for the
  // download to be installed.
  EXPECT_EQ(BrandsIn(GetDatabaseDirectory().database), "Beta");
}

// The command reports the opposite way to the start-up check: each call gives one box, and the
// console stays empty. The four calls cover success, a newer format, a refusal and a missing root.
TEST_F(UpdateTest, TheCommandShowsOneBoxAndPrintsNothing) {
  const host::Command* command = host::FindCommand(kForceDatabaseUpdateCommand);
  ASSERT_NE(command, nullptr);
  EXPECT_NE(command->icon, nullptr);
  host::ClearConsole();
  EXPECT_TRUE(host::CallCommand(kForceDatabaseUpdateCommand));
  // The version is read straight after the call, with no wait, so the command must have finished
  // the update when it returns.
  EXPECT_EQ(GetProjectorDatabase()->Manifest().version, "1");
  PublishNewerFormat();
  host::CallCommand(kForceDatabaseUpdateCommand);
  Refuse();
  host::CallCommand(kForceDatabaseUpdateCommand);
  // This comes last because no update can work after it without a root.
  SetPluginRootPath("");
  host::CallCommand(kForceDatabaseUpdateCommand);

  const std::string failed = "Kavel Engine could not update the projector database.\n\n";
  EXPECT_EQ(Boxes(), (Texts{"Projector database ready (version 1).", kNewerPlugin,
                            failed + kRefusal, failed + "Plugin root path is not set."}));
  // The stored error is the bare reason, without the sentence that the box puts before it.
  EXPECT_EQ(QueryDatabaseUpdateState().error, "Plugin root path is not set.");
  EXPECT_EQ(Console(), Texts{});
}

TEST_F(UpdateTest, CalculationsReportTheStateBeforeAndAfterAnUpdate) {
  const std::string path = GetDatabaseDirectory().database;
  // The service is pointed at the file before it exists, so the first report describes a missing
  // database and the later one the same path once installed.
  DatabaseService::Instance().SetCandidatePaths({path});
  // The identifiers run against the labels, projector 1 being "B" and 2 being "A", so a list
  // sorted by identifier can be told from one sorted by label.
  site_.Publish({"3", CatalogueWithBrand("Zenit", R"(
      DELETE FROM Projectors;
      INSERT INTO Brands VALUES (2, 'Acme');
      INSERT INTO Projectors (IdProjector, IdBrand, Label, Ref) VALUES (1, 1, 'B', 'a'), (2, 2, 'A', 'b');
      INSERT INTO Lenses (IdLens, Label) VALUES (5, 'Wide');
      INSERT INTO Relations (IdProjector, IdLens) VALUES (1, 5);
      INSERT INTO Accessories (IdAccessory, Label, Ref) VALUES (7, 'Cage', 'C'), (8, 'Hood', 'H');
      INSERT INTO AccessoryFrame VALUES (7, 1, 3, NULL, 0.4);
      INSERT INTO ProjectorAccessories VALUES (1, 7), (1, 8);
      INSERT INTO RelationAccessoryConflict VALUES (1, 5, 7, 1), (1, 5, 8, 2))")});
  EXPECT_EQ(ParityLevelL10("DatabaseFeedUrl", {{"channel", "Beta"}})["value"], feed_ + "test");

  Json expected = R"({
    "db": {"found": false, "resolved": "", "shared_path": "", "loaded": false, "version": "",
           "schema_supported": false, "projectors": 0, "brands": 0},
    "version_check": {"ok": true, "has_update": true, "requires_plugin_update": false, "local": "",
                      "remote": "3", "error": "", "shows_403_text": false}})"_json;
  // The addresses contain the server's own URL, which is known only at run time. The whole report
  // is compared, so it must have no "cycles" or "models" before a database is loaded.
  expected["feed"] = {{"prod", feed_ + "prod"}, {"beta", feed_ + "test"}};
  EXPECT_EQ(ParityLevelL10("Env", {}), expected);

  EXPECT_EQ(ParityLevelL10("ForceUpdate", {}), R"({
    "ok": true, "version": "3", "error": "", "waited_ms": 0, "requires_plugin_update": false,
    "on_disk": "3", "loaded": true, "projectors": 2})"_json);

  Refuse();
  const Json failed = ParityLevelL10("ForceUpdate", {});
  // A refused update reports no version of its own, while the installed version 3 stays on disk.
  EXPECT_EQ(failed["version"], "");
  EXPECT_EQ(failed["error"], kRefusal);
  EXPECT_EQ(failed["on_disk"], "3");

  const Json report = ParityLevelL10("Env", {});
  EXPECT_EQ(report["db"], (Json{{"found", true},
                                {"resolved", path},
                                {"shared_path", path},
                                {"loaded", true},
                                {"version", "3"},
                                {"schema_supported", true},
                                {"projectors", 2},
                                {"brands", 2}}));
  EXPECT_EQ(report["version_check"]["shows_403_text"], true);
  // Brands 0 and -1 give the projectors of all brands, sorted by label, and an unknown brand gives
  // none. Brand 2 comes before brand 1, as Acme does before Zenit.
  EXPECT_EQ(report["cycles"], R"([
    {"brand": 0, "items": [[2, "A"], [1, "B"]]}, {"brand": -1, "items": [[2, "A"], [1, "B"]]},
    {"brand": 999999, "items": []},
    {"brand": 2, "items": [[2, "A"]]}, {"brand": 1, "items": [[1, "B"]]}])"_json);
  // The NULL ceiling of accessory 7 is reported as -1. Conflict 1 reads "Shadow" and conflict 2
  // "Collides", and both show only with lens 5, for which they were inserted; lens 0 has no
  // remarks. Projector 2 has no rows in any of these tables, so its lists are empty.
  EXPECT_EQ(report["models"], R"([
    {"id": 1,
     "frames": [{"accessory": 7, "ref": "C", "label": "Cage", "table": 3, "ceiling": -1},
                {"accessory": 7, "ref": "C", "label": "Cage", "table": 3, "ceiling": -1}],
     "accessories": [{"lens": 0, "rows": [[7, ""], [8, ""]]},
                     {"lens": 5, "rows": [[7, "Shadow"], [8, "Collides"]]}]},
    {"id": 2, "frames": [], "accessories": [{"lens": 0, "rows": []}]}])"_json);
}

}  // namespace
}  // namespace kavel
