// A user who does random things in a running host: to the scene, in the view and in every open
// window. Main thread.
#pragma once

#include <filesystem>
#include <optional>
#include <string_view>
#include <vector>

#include "host/attributes/attribute_manager.h"
#include "host/driver/window_driver.h"
#include "tests/module/careless/dice.h"

namespace kavel {

class ReportBuilderDialog;

class CarelessUser {
 public:
  // Opens a document with a stage in it, and every window. Files go into `folder`.
  CarelessUser(std::uint32_t seed, std::filesystem::path folder);

  // Chooses the next action and returns its name.
  std::string_view Decide();
  void Act();

  // Whether the stage that the user built is still there, with its material and tag, in every open
  // document.
  bool StagesAreIntact() const;

 private:
  struct Action {
    std::string_view name;
    int weight;
    void (CarelessUser::*run)();
  };
  static const Action kActions[];

  // The scene.
  void Create();
  void ChooseModel();
  void EditParameter();
  void Stack();
  void Move();
  void ScaleToZero();
  void Reparent();
  void Select();
  void Duplicate();
  void Delete();
  void Undo();
  // The view.
  void DragInView();
  void LookThrough();
  void SwitchTool();
  void Render();
  // Windows.
  void RunCommand();
  void OpenEveryWindow();
  void UseWindow();
  void UseReport();
  void Group();
  // The application.
  void OpenDocument();
  void SwitchDocument();
  void CloseDocument();
  void SaveAndLoad();
  void ReplaceCatalogue();
  void SwitchEvaluationThread();
  void Wait();

  void Adopt(host::Owned<host::BaseDocument> document);
  // Something that the user added and may lose again; null when there is nothing.
  host::BaseObject* AnyObject();
  host::BaseObject* AnyProjector();
  void PrepareAnswers();
  void UseGadget(host::WindowDriver& window);
  // A place in the gadget where a text or a control is drawn.
  std::optional<host::PixelPoint> Landmark(const host::WindowDriver& window,
                                           const host::GadgetState& gadget);

  Dice dice_;
  std::filesystem::path folder_;
  std::vector<host::BaseDocument*> documents_;
  host::AttributeManager attributes_;
  host::AttributeManager preferences_;
  ReportBuilderDialog* report_ = nullptr;
  const Action* next_ = nullptr;
  bool awaits_modal_ = false;
};

}  // namespace kavel
