/*
 * Performs random edits, drags, renders and document changes in a running host, and can check that
 * the stages it built survive them. A caller alternates Decide, which draws a card from the
 * weighted deck into next_, and Act, which runs that card's method and uses its result to settle
 * whether the card goes back. Decide must come first, because next_ starts out null. The actions
 * share dice_ for their choices and documents_ as the list of documents they opened, and most work
 * on the active document. never_done_ records which actions have had no effect so far, and that
 * record also steers when the deck is refilled.
 */
#include "tests/module/careless/careless_user.h"

#include <algorithm>
#include <stdexcept>

#include "host/driver/edits.h"
#include "host/driver/view_input.h"
#include "host/loop/events.h"
#include "host/loop/loop.h"
#include "host/plugins/commands.h"
#include "host/plugins/description.h"
#include "host/plugins/tools.h"
#include "host/render/render.h"
#include "host/system/faults.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/scene_walk.h"
#include "plugin/illuminance/illuminance.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

constexpr char kStageName[] = "Stage";
constexpr char kWallName[] = "Wall";
constexpr char kPaintName[] = "Paint";
constexpr char kSpareName[] = "Spare paint";
constexpr char kCameraName[] = "Audience";
constexpr int kWalls = 3;
constexpr int kFirstProjectors = 3;
constexpr int kViewWidth = 480;
constexpr int kViewHeight = 320;
// More would only make a run slow.
constexpr std::size_t kMostObjects = 12;
constexpr std::size_t kMostDocuments = 3;

// Needs an active document. CloseDocument keeps this true by opening a new one when it has closed
// the last.
host::BaseDocument& Active() {
  return *host::GetActiveDocument();
}

host::BaseDraw& ActiveView() {
  return *Active().GetActiveBaseDraw();
}

host::Owned<host::BaseDocument> DocumentWithStage() {
  host::Owned<host::BaseDocument> document = host::BaseDocument::Alloc();
  host::BaseMaterial* paint = document->InsertMaterial(host::BaseMaterial::Alloc(host::Mmaterial));
  paint->SetName(kPaintName);
  host::BaseObject* stage = document->InsertObject(host::BaseObject::Alloc(host::Onull));
  stage->SetName(kStageName);
  stage->InsertLast(host::BaseObject::Alloc(host::Ocamera))->SetName(kCameraName);
  document->InsertMaterial(host::BaseMaterial::Alloc(host::Mmaterial))->SetName(kSpareName);
  for (int i = 0; i < kWalls; ++i) {
    host::BaseObject* wall = stage->InsertLast(host::BaseObject::Alloc(host::Ocube));
    wall->SetName(kWallName);
    wall->SetParameter(host::CUBE_SIZE, host::Vector(500, 400, 40));
    // The walls stand at x -450, 0 and 450 and at z 500, 620 and 740. They are 500 wide, so
    // neighbours overlap by 50 as seen along z, and 40 deep, which leaves 80 between them in
    // depth.
    wall->SetRelPos({(i - 1) * 450.0, 0, 500.0 + i * 120});
    static_cast<host::TextureTag*>(wall->MakeTag(host::Ttexture))->SetMaterial(paint);
  }
  document->GetActiveBaseDraw()->GetEditorCamera().SetMl({.off = {0, 150, -900}});
  return document;
}

bool IsOwnCamera(const host::BaseObject& object) {
  return object.GetType() == host::Ocamera && object.GetName() == host::String(kCameraName);
}

bool HasItsStage(const host::BaseDocument& document) {
  const host::BaseMaterial* paint = document.SearchMaterial(kPaintName);
  int painted_walls = 0;
  int cameras = 0;
  for (const host::BaseObject& object : SceneWalk(document)) {
    cameras += IsOwnCamera(object);
    for (const host::BaseTag* tag = object.GetFirstTag(); tag != nullptr; tag = tag->GetNext()) {
      painted_walls += tag->GetType() == host::Ttexture &&
                       static_cast<const host::TextureTag*>(tag)->GetMaterial() == paint;
    }
  }
  // The counts must match exactly, so a copied wall or camera fails the check as a lost one does.
  // The test for null matters because a tag without a material would compare equal to a paint that
  // was not found.
  return paint != nullptr && painted_walls == kWalls && cameras == 1 &&
         document.SearchMaterial(kSpareName) != nullptr;
}

std::vector<host::BaseObject*> AddedObjects() {
  std::vector<host::BaseObject*> added;
  for (host::BaseObject& object : SceneWalk(Active())) {
    const bool stage = object.GetType() == host::Onull || object.GetType() == host::Ocube;
    // Any null or cube counts as part of the stage, even one made from the menu, so AnyObject does
    // not hand the stage to an action that deletes or changes it. Mapping cameras are left out as
    // well.
    if (!stage && !IsOwnCamera(object) && !IsMappingCamera(object)) added.push_back(&object);
  }
  return added;
}

host::GeData AnyValue(Dice& dice, const host::DescriptionEntry& entry) {
  const host::BaseContainer cycle = entry.settings.GetContainer(host::DESC_CYCLE);
  // A choice mostly gets one of its listed ids. Now and then it falls through to a plain value of
  // its type, which need not be in the list.
  if (cycle.Size() > 0 && !dice.OneIn(8)) return dice.Pick(cycle.Entries()).id;
  switch (entry.type) {
    case host::ParameterType::kBool:
      return dice.OneIn(2);
    case host::ParameterType::kInt32:
      return host::GeData(dice.Number()).GetInt32();
    case host::ParameterType::kVector:
      return host::Vector{dice.Number(), dice.Number(), dice.Number()};
    case host::ParameterType::kString:
      return host::String(dice.Text());
    case host::ParameterType::kFilename:
      return dice.OneIn(2) ? host::Filename("missing.png") : host::Filename();
    default:
      return dice.Number();
  }
}

}  // namespace

// The cards of a new deck add up to 177, and 45 of them use a window, about one in four.
// never_done_ tells actions apart by name, so two actions must not share one, and deck_ holds
// pointers into this array.
const CarelessUser::Action CarelessUser::kActions[] = {
    {"create", 7, &CarelessUser::Create},
    {"choose a model", 4, &CarelessUser::ChooseModel},
    {"edit a parameter", 16, &CarelessUser::EditParameter},
    {"stack", 3, &CarelessUser::Stack},
    {"move", 5, &CarelessUser::Move},
    {"scale to zero", 1, &CarelessUser::ScaleToZero},
    {"reparent", 2, &CarelessUser::Reparent},
    {"select", 6, &CarelessUser::Select},
    {"duplicate", 2, &CarelessUser::Duplicate},
    {"delete", 2, &CarelessUser::Delete},
    {"undo", 6, &CarelessUser::Undo},
    {"drag in the view", 10, &CarelessUser::DragInView},
    {"look through", 2, &CarelessUser::LookThrough},
    {"switch the tool", 3, &CarelessUser::SwitchTool},
    {"render", 1, &CarelessUser::Render},
    {"run a command", 3, &CarelessUser::RunCommand},
    {"open every window", 8, &CarelessUser::OpenEveryWindow},
    {"show details", 2, &CarelessUser::ShowDetails},
    {"use a window", 45, &CarelessUser::UseWindow},
    {"use the report", 3, &CarelessUser::UseReport},
    {"group", 2, &CarelessUser::Group},
    {"browse the catalogue", 3, &CarelessUser::BrowseCatalogue},
    {"force an update", 1, &CarelessUser::ForceUpdate},
    {"update in the background", 1, &CarelessUser::UpdateInBackground},
    {"replace the catalogue's file", 1, &CarelessUser::ReplaceCatalogueFile},
    {"open a document", 1, &CarelessUser::OpenDocument},
    {"switch the document", 1, &CarelessUser::SwitchDocument},
    {"close a document", 1, &CarelessUser::CloseDocument},
    {"save and load", 1, &CarelessUser::SaveAndLoad},
    {"switch the evaluation thread", 1, &CarelessUser::SwitchEvaluationThread},
    {"provoke a host failure", 3, &CarelessUser::ProvokeHostFailure},
    {"wait", 30, &CarelessUser::Wait},
};

// The catalogue comes before the document, because OpenDocument calls ChooseModel, which has no
// effect without one. These direct calls do not mark their actions as done. The site is kept by
// reference and must outlive the user.
CarelessUser::CarelessUser(std::uint32_t seed, std::filesystem::path folder, const UpdateSite& site)
    : dice_(seed), folder_(std::move(folder)), site_(site) {
  for (const Action& action : kActions) never_done_.insert(action.name);
  InstallCatalogue();
  OpenDocument();
  OpenEveryWindow();
}

// Actions are drawn from a deck, so that a short run has the rare ones too. A card goes back
// into the deck until its action has had an effect.
std::string_view CarelessUser::Decide() {
  // The cards that are left may need another action first, such as opening a window.
  const auto never_done = [this](const Action* action) {
    return never_done_.contains(action->name);
  };
  // This holds for an empty deck as well, so there is a card to draw afterwards. Cards that are
  // left stay in the deck next to the new ones.
  if (std::ranges::all_of(deck_, never_done)) {
    for (const Action& action : kActions) deck_.insert(deck_.end(), action.cards, &action);
  }
  const auto card = deck_.begin() + dice_.Below(deck_.size());
  next_ = *card;
  deck_.erase(card);
  return next_->name;
}

void CarelessUser::Act() {
  PrepareAnswers();
  // Once an action has had an effect, its cards are spent even when they do nothing; before that,
  // the drawn card goes back.
  if ((this->*next_->run)()) never_done_.erase(next_->name);
  if (never_done_.contains(next_->name)) deck_.push_back(next_);
  // Methods such as Move send no event themselves. This one goes out even after an action without
  // effect, and is handled when the loop next runs.
  host::EventAdd();
}

void CarelessUser::TurnToAProjector() {
  OpenEveryWindow();
  Active().SetActiveObject(AnyProjector());
  host::EventAdd();
}

bool CarelessUser::StagesAreIntact() const {
  return std::ranges::all_of(documents_,
                             [](const auto* document) { return HasItsStage(*document); });
}

bool CarelessUser::Create() {
  if (IsSceneFull()) return false;
  const std::int32_t type = dice_.OneIn(4) ? dice_.Pick(host::MainMenu()).id : kProjectorObject;
  // The menu holds commands next to object types. An id that belongs to a command creates nothing
  // and counts as no effect.
  return host::FindCommand(type) == nullptr && host::CreateObject(Active(), type) != nullptr;
}

bool CarelessUser::ChooseModel() {
  host::BaseObject* projector = AnyProjector();
  const auto database = GetProjectorDatabase();
  // Both can be missing: the projectors may all have been deleted, and ReplaceCatalogueFile may
  // leave no catalogue.
  if (projector == nullptr || database == nullptr) return false;
  host::EditParameter(Active(), *projector, PROJECTOR_KIND.id, 0);
  host::EditParameter(Active(), *projector, PROJECTOR_MODEL.id,
                      dice_.Pick(database->Projectors()).IdProjector);
  return true;
}

bool CarelessUser::EditParameter() {
  host::BaseList2D* node = dice_.OneIn(6) ? AnyEffect() : AnyObject();
  host::Description description;
  if (node == nullptr || node->GetNodeData() == nullptr ||
      !node->GetNodeData()->GetDDescription(*node, description) || description.Entries().empty()) {
    return false;
  }
  const host::DescriptionEntry entry = dice_.Pick(description.Entries());
  if (entry.type == host::ParameterType::kButton) {
    host::PressButton(*node, entry.id);
    return true;
  }
  return entry.type != host::ParameterType::kGroup &&
         host::EditParameter(Active(), *node, entry.id, AnyValue(dice_, entry));
}

bool CarelessUser::Stack() {
  host::BaseObject* projector = AnyProjector();
  if (projector == nullptr) return false;
  host::EditParameter(Active(), *projector, STACK_ENABLED.id, !dice_.OneIn(4));
  host::EditParameter(Active(), *projector, dice_.Pick({STACK_ROWS.id, STACK_COLUMNS.id}),
                      dice_.Below(5));
  return Get(projector->Data(), STACK_ENABLED);
}

bool CarelessUser::Move() {
  host::BaseObject* object = AnyObject();
  if (object == nullptr) return false;
  // The undo step has to be recorded before the change, because it keeps the state to go back to.
  Active().AddUndo(host::UndoKind::kChange, object);
  host::Matrix matrix = host::HPBToMatrix(dice_.Point(dice_.Pick({0.0, 0.3, 3.2})));
  matrix.off = dice_.Point(400);
  object->SetMl(matrix);
  return true;
}

bool CarelessUser::ScaleToZero() {
  host::BaseObject* object = AnyObject();
  if (object == nullptr) return false;
  Active().AddUndo(host::UndoKind::kChange, object);
  host::Matrix matrix = object->GetMl();
  // One axis of zero length already leaves the matrix without an inverse. In one case of three all
  // the axes become zero and just the position is kept.
  matrix.*dice_.Pick({&host::Matrix::v1, &host::Matrix::v2, &host::Matrix::v3}) = {};
  object->SetMl(dice_.OneIn(3) ? host::Matrix{matrix.off, {}, {}, {}} : matrix);
  return true;
}

bool CarelessUser::Reparent() {
  host::BaseObject* object = AnyObject();
  host::BaseObject* parent = dice_.OneIn(3) ? nullptr : AnyObject();
  // The search starts at the parent itself: an object put under itself or its own descendant would
  // close the branch into a ring.
  for (const host::BaseObject* above = parent; above != nullptr; above = above->GetUp()) {
    if (above == object) return false;
  }
  if (object == nullptr) return false;
  // This has to be read before Remove takes the object out. A new place under the same parent
  // counts as no effect.
  const bool moves = object->GetUp() != parent;
  Active().InsertObject(object->Remove(), parent);
  return moves;
}

bool CarelessUser::Select() {
  Active().SetActiveObject(dice_.OneIn(8) ? nullptr : AnyObject(),
                           dice_.OneIn(4) ? host::SelectionMode::kAdd : host::SelectionMode::kNew);
  return true;
}

bool CarelessUser::Duplicate() {
  if (IsSceneFull()) return false;
  Active().SetActiveObject(AnyObject());
  if (Active().GetActiveObject() == nullptr) return false;
  if (dice_.OneIn(2)) {
    host::DuplicateSelection(Active());
  } else {
    host::Paste(*dice_.Pick(documents_), host::CopySelection(Active()));
  }
  return true;
}

bool CarelessUser::Delete() {
  Active().SetActiveObject(AnyObject());
  if (Active().GetActiveObject() == nullptr) return false;
  host::DeleteSelection(Active());
  return true;
}

bool CarelessUser::Undo() {
  bool undone = false;
  for (int steps = 1 + dice_.Below(3); steps > 0; --steps) undone |= Active().DoUndo();
  return undone;
}

// Starts near something that the last redraw drew, where handles and gauges are.
bool CarelessUser::DragInView() {
  host::BaseDraw& view = ActiveView();
  host::Vector at = {dice_.Between(0, kViewWidth), dice_.Between(0, kViewHeight), 0};
  if (const host::BaseObject* projector = AnyProjector(); projector != nullptr && dice_.OneIn(2)) {
    at = view.WorldToScreen(dice_.OneIn(2) ? projector->GetMg().off
                                           : ScreenCentreOfGenerator(projector).value());
    // The negation also refuses a coordinate that is not a number, since a comparison with one is
    // false. Places far outside the view are refused too.
    if (!(std::abs(at.x) + std::abs(at.y) < 1e4)) return false;
  }
  host::ViewPress press = {.x = at.x,
                           .y = at.y,
                           .qualifier = dice_.OneIn(4) ? dice_.Below(4) : 0,
                           .end = dice_.Pick({host::DragEnd::kRelease, host::DragEnd::kEscape}),
                           .double_click = dice_.OneIn(10)};
  for (int steps = dice_.Below(4); steps > 0; --steps) {
    press.steps.push_back({dice_.Between(-80, 80), dice_.Between(-80, 80), press.qualifier, 40});
  }
  host::HoverInView(view, at.x, at.y, press.qualifier);
  const std::size_t steps_before = Active().GetUndoSteps();
  host::PressInView(view, press);
  // A press counts if it left something to undo. A click that hits no handle, or a drag that is
  // cancelled, may leave nothing.
  return Active().GetUndoSteps() > steps_before;
}

bool CarelessUser::LookThrough() {
  ActiveView().SetSceneCamera(dice_.OneIn(2) ? AnyProjector() : nullptr);
  return true;
}

bool CarelessUser::SwitchTool() {
  host::ActivateTool(Active(), dice_.OneIn(3) ? kLuxMeterTool : host::kMoveTool);
  ActiveView().SetParameter(host::VIEW_LIGHT_MAP, dice_.Below(2));
  if (FindLumaMapVideoPost(&Active()) == nullptr) {
    Active().GetActiveRenderData()->InsertVideoPost(host::BaseVideoPost::Alloc(kLumaMapVideoPost));
  }
  return true;
}

bool CarelessUser::Render() {
  constexpr int kSide = 32;
  // A copy is rendered, so the open scene stays as it is. The settings and the bitmap get the same
  // size of 32 by 32.
  const host::Owned<host::BaseDocument> clone = Active().GetClone();
  if (clone == nullptr) return false;  // after a provoked failure
  host::BaseContainer settings = clone->GetActiveRenderData()->Data();
  settings.SetData(host::RDATA_XRES, kSide);
  settings.SetData(host::RDATA_YRES, kSide);
  const std::unique_ptr<host::BaseBitmap> picture = host::BaseBitmap::Alloc(kSide, kSide);
  return host::RenderDocument(*clone, settings, *picture) == host::RenderResult::kOk;
}

bool CarelessUser::OpenDocument() {
  // Closing one of three leaves two, so this call does not come back here; CloseDocument calls
  // OpenDocument just when none is left.
  if (documents_.size() >= kMostDocuments) CloseDocument();
  Adopt(DocumentWithStage());
  for (int i = 0; i < kFirstProjectors; ++i) {
    host::CreateObject(Active(), kProjectorObject);
    ChooseModel();
  }
  return true;
}

bool CarelessUser::SwitchDocument() {
  if (documents_.size() < 2) OpenDocument();
  std::vector<host::BaseDocument*> others = documents_;
  // The active document is taken out so that the switch is a real one. At least one other remains,
  // because a second was opened above if needed.
  std::erase(others, &Active());
  host::SetActiveDocument(dice_.Pick(others));
  return true;
}

bool CarelessUser::CloseDocument() {
  const auto closed = documents_.begin() + dice_.Below(documents_.size());
  host::CloseDocument(*closed);
  documents_.erase(closed);
  if (!documents_.empty()) return true;
  // The host and its windows run for a random while with no document open. No action may follow in
  // that state, hence the new document.
  host::RunFor(dice_.Below(600));
  return OpenDocument();
}

bool CarelessUser::SaveAndLoad() {
  host::MakeNothingFail();  // this one must succeed
  if (documents_.size() >= kMostDocuments) CloseDocument();
  if (!host::SaveDocument(Active(), folder_ / "scene")) throw std::runtime_error("save failed");
  Adopt(host::LoadDocument(folder_ / "scene"));
  return true;
}

bool CarelessUser::SwitchEvaluationThread() {
  host::EvaluateOnWorker(dice_.OneIn(2));
  return true;
}

// The next few calls of one kind fail, whoever makes them.
bool CarelessUser::ProvokeHostFailure() {
  using enum host::Fault;
  // One to eight calls will fail. Failures that the current action does not meet stay armed for
  // later ones, until they are used up or SaveAndLoad clears them.
  host::MakeFail(
      dice_.Pick({kAlphaChannel, kGradient, kGradientRender, kImageLoad, kImageSave, kUrlAppend,
                  kCollider, kLineBuffer, kUvDerivatives, kArrays, kParameter, kJob, kTimer,
                  kParallelLoop, kDescription, kViewFrame, kInputState}),
      host::kAnyType, 1 + dice_.Below(8));
  return true;
}

bool CarelessUser::Wait() {
  host::RunFor(dice_.Pick({0, 20, 130, 600}));
  return true;
}

void CarelessUser::Adopt(host::Owned<host::BaseDocument> document) {
  if (document == nullptr) throw std::runtime_error("a saved document does not load");
  // The host owns the document; documents_ keeps a plain pointer, which CloseDocument drops.
  documents_.push_back(host::InsertDocument(std::move(document)));
  host::SetActiveDocument(documents_.back());
  // ActiveView means the new document's view because that document was made active first.
  // DragInView picks its points within this same size.
  ActiveView().SetFrame(host::ViewFrame{0, 0, kViewWidth, kViewHeight});
}

host::BaseObject* CarelessUser::AnyOf(const std::vector<host::BaseObject*>& objects) {
  host::BaseObject* selected = Active().GetActiveObject();
  // A selected wall, or no selection, is not in the list and is passed over. With four objects the
  // selected one comes up with 1/2 + 1/2 * 1/4, five times in eight.
  if (std::ranges::count(objects, selected) > 0 && dice_.OneIn(2)) return selected;
  return objects.empty() ? nullptr : dice_.Pick(objects);
}

host::BaseObject* CarelessUser::AnyObject() {
  return AnyOf(AddedObjects());
}

host::BaseObject* CarelessUser::AnyProjector() {
  return AnyOf(CollectSceneProjectors(&Active()));
}

host::BaseList2D* CarelessUser::AnyEffect() {
  std::vector<host::BaseList2D*> effects;
  for (auto* material = Active().GetFirstMaterial(); material; material = material->GetNext()) {
    for (auto* shader = material->GetFirstShader(); shader; shader = shader->GetNext()) {
      effects.push_back(shader);
    }
  }
  if (host::BaseVideoPost* post = FindLumaMapVideoPost(&Active())) effects.push_back(post);
  return effects.empty() ? nullptr : dice_.Pick(effects);
}

bool CarelessUser::IsSceneFull() const {
  // Counts the active document alone, without its stage.
  return AddedObjects().size() >= kMostObjects;
}

}  // namespace kavel
