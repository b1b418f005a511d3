// A user who does random things in a running host: to the scene, in the view and in every open
// window. Main thread.
#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "host/attributes/attribute_manager.h"
#include "host/driver/window_driver.h"
#include "tests/support/dice.h"
#include "tests/support/servers/update_site.h"

namespace kavel {

class ReportBuilderDialog;

class CarelessUser {
 public:
  // Opens a document with a stage in it, and every window. Files go into `folder`, and new
  // editions of the catalogue to `site`. The module's folder must be a scratch folder too.
  CarelessUser(std::uint32_t seed, std::filesystem::path folder, const UpdateSite& site);

  // Chooses the next action and returns its name.
  std::string_view Decide();
  void Act();
  // The actions that have not had any effect yet.
  const std::set<std::string_view>& NeverDone() const { return never_done_; }
  // Starts jobs, timers and a download, and does not wait for them.
  void LeaveWorkPending();

  // Selects one projector, with every window open.
  void TurnToAProjector();
  // Ends what is being typed into any window.
  void LeaveFields();
  // What the windows say about the selected projector, by window: the attribute form, and the
  // configuration panel unless it has changes that are not applied.
  std::map<std::string, std::vector<std::string>> ReadProjectorWindows();
  void ReopenProjectorWindows();

  // Whether the stage that the user built is still there, with its material and tag, in every open
  // document.
  bool StagesAreIntact() const;

 private:
  struct Action {
    std::string_view name;
    int cards;                    // in each deck
    bool (CarelessUser::*run)();  // returns false if it had no effect
  };
  static const Action kActions[];

  // The scene.
  bool Create();
  bool ChooseModel();
  bool EditParameter();
  bool Stack();
  bool Move();
  bool ScaleToZero();
  bool Reparent();
  bool Select();
  bool Duplicate();
  bool Delete();
  bool Undo();
  // The view.
  bool DragInView();
  bool LookThrough();
  bool SwitchTool();
  bool Render();
  // Windows.
  bool RunCommand();
  bool OpenEveryWindow();
  bool ShowDetails();
  bool UseWindow();
  bool UseReport();
  bool Group();
  // The catalogue.
  bool BrowseCatalogue();
  bool ForceUpdate();
  bool UpdateInBackground();
  bool ReplaceCatalogueFile();
  // The application.
  bool OpenDocument();
  bool SwitchDocument();
  bool CloseDocument();
  bool SaveAndLoad();
  bool SwitchEvaluationThread();
  bool ProvokeHostFailure();
  bool Wait();

  void Adopt(host::Owned<host::BaseDocument> document);
  // Often the selected one, which the windows show; null when there is none.
  host::BaseObject* AnyOf(const std::vector<host::BaseObject*>& objects);
  // Something that the user added and may lose again.
  host::BaseObject* AnyObject();
  host::BaseObject* AnyProjector();
  // A shader or a video post; null when there is none.
  host::BaseList2D* AnyEffect();
  bool IsSceneFull() const;
  void InstallCatalogue();
  // Returns its version.
  std::string PublishEdition();
  void PrepareAnswers();
  void UseModal(host::WindowDriver& window);
  void UseGadget(host::WindowDriver& window);
  // A place in the gadget where a text or a control is drawn.
  std::optional<host::PixelPoint> Landmark(const host::WindowDriver& window,
                                           const host::GadgetState& gadget);

  Dice dice_;
  std::filesystem::path folder_;
  const UpdateSite& site_;
  int editions_ = 0;
  std::vector<host::BaseDocument*> documents_;
  host::AttributeManager attributes_;
  host::AttributeManager details_;  // of the lux meter or an effect
  host::AttributeManager preferences_;
  ReportBuilderDialog* report_ = nullptr;
  std::vector<const Action*> deck_;
  const Action* next_ = nullptr;
  std::set<std::string_view> never_done_;
  bool awaits_modal_ = false;
};

}  // namespace kavel
