#include "tests/module/careless/careless_user.h"

#include <algorithm>
#include <fstream>

#include "engine/base/build_folders.h"
#include "engine/catalogue/database_service.h"
#include "host/driver/edits.h"
#include "host/driver/view_input.h"
#include "host/loop/events.h"
#include "host/loop/loop.h"
#include "host/plugins/commands.h"
#include "host/plugins/description.h"
#include "host/plugins/tools.h"
#include "host/render/render.h"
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
  return paint != nullptr && painted_walls == kWalls && cameras == 1 &&
         document.SearchMaterial(kSpareName) != nullptr;
}

std::vector<host::BaseObject*> AddedObjects() {
  std::vector<host::BaseObject*> added;
  for (host::BaseObject& object : SceneWalk(Active())) {
    const bool stage = object.GetType() == host::Onull || object.GetType() == host::Ocube;
    if (!stage && !IsOwnCamera(object) && !IsMappingCamera(object)) added.push_back(&object);
  }
  return added;
}

// The shaders and video posts, whose parameters the user can edit as well as an object's.
std::vector<host::BaseList2D*> Effects() {
  std::vector<host::BaseList2D*> effects;
  for (auto* material = Active().GetFirstMaterial(); material; material = material->GetNext()) {
    for (auto* shader = material->GetFirstShader(); shader; shader = shader->GetNext()) {
      effects.push_back(shader);
    }
  }
  if (host::BaseVideoPost* post = FindLumaMapVideoPost(&Active())) effects.push_back(post);
  return effects;
}

host::GeData AnyValue(Dice& dice, const host::DescriptionEntry& entry) {
  const host::BaseContainer cycle = entry.settings.GetContainer(host::DESC_CYCLE);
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
    {"use a window", 45, &CarelessUser::UseWindow},
    {"use the report", 3, &CarelessUser::UseReport},
    {"group", 2, &CarelessUser::Group},
    {"open a document", 1, &CarelessUser::OpenDocument},
    {"switch the document", 1, &CarelessUser::SwitchDocument},
    {"close a document", 1, &CarelessUser::CloseDocument},
    {"save and load", 1, &CarelessUser::SaveAndLoad},
    {"replace the catalogue", 1, &CarelessUser::ReplaceCatalogue},
    {"switch the evaluation thread", 1, &CarelessUser::SwitchEvaluationThread},
    {"wait", 30, &CarelessUser::Wait},
};

CarelessUser::CarelessUser(std::uint32_t seed, std::filesystem::path folder)
    : dice_(seed), folder_(std::move(folder)) {
  std::filesystem::copy_file(BuildFolder() / "data/db/projectors.db", folder_ / "projectors.db");
  DatabaseService::Instance().SetCandidatePaths({folder_ / "projectors.db"});
  OpenDocument();
  OpenEveryWindow();
}

std::string_view CarelessUser::Decide() {
  int total = 0;
  for (const Action& action : kActions) total += action.weight;
  int left = dice_.Below(total);
  next_ = std::ranges::find_if(kActions, [&](const Action& a) { return (left -= a.weight) < 0; });
  return next_->name;
}

void CarelessUser::Act() {
  PrepareAnswers();
  (this->*next_->run)();
  host::EventAdd();
}

bool CarelessUser::StagesAreIntact() const {
  return std::ranges::all_of(documents_,
                             [](const auto* document) { return HasItsStage(*document); });
}

void CarelessUser::Create() {
  if (AddedObjects().size() >= kMostObjects) return;
  const std::int32_t type = dice_.OneIn(4) ? dice_.Pick(host::MainMenu()).id : kProjectorObject;
  if (host::FindCommand(type) == nullptr) host::CreateObject(Active(), type);
}

void CarelessUser::ChooseModel() {
  host::BaseObject* projector = AnyProjector();
  const auto database = GetProjectorDatabase();
  if (projector == nullptr || database == nullptr) return;
  host::EditParameter(Active(), *projector, PROJECTOR_KIND.id, 0);
  host::EditParameter(Active(), *projector, PROJECTOR_MODEL.id,
                      dice_.Pick(database->Projectors()).IdProjector);
}

void CarelessUser::EditParameter() {
  const std::vector<host::BaseList2D*> effects = Effects();
  host::BaseList2D* node = !effects.empty() && dice_.OneIn(6) ? dice_.Pick(effects) : AnyObject();
  host::Description description;
  if (node == nullptr || node->GetNodeData() == nullptr ||
      !node->GetNodeData()->GetDDescription(*node, description) || description.Entries().empty()) {
    return;
  }
  const host::DescriptionEntry entry = dice_.Pick(description.Entries());
  if (entry.type == host::ParameterType::kButton) {
    host::PressButton(*node, entry.id);
  } else if (entry.type != host::ParameterType::kGroup) {
    host::EditParameter(Active(), *node, entry.id, AnyValue(dice_, entry));
  }
}

void CarelessUser::Stack() {
  host::BaseObject* projector = AnyProjector();
  if (projector == nullptr) return;
  host::EditParameter(Active(), *projector, STACK_ENABLED.id, !dice_.OneIn(4));
  host::EditParameter(Active(), *projector, dice_.Pick({STACK_ROWS.id, STACK_COLUMNS.id}),
                      dice_.Below(5));
}

void CarelessUser::Move() {
  host::BaseObject* object = AnyObject();
  if (object == nullptr) return;
  Active().AddUndo(host::UndoKind::kChange, object);
  host::Matrix matrix = host::HPBToMatrix(dice_.Point(dice_.Pick({0.0, 0.3, 3.2})));
  matrix.off = dice_.Point(400);
  object->SetMl(matrix);
}

void CarelessUser::ScaleToZero() {
  host::BaseObject* object = AnyObject();
  if (object == nullptr) return;
  Active().AddUndo(host::UndoKind::kChange, object);
  host::Matrix matrix = object->GetMl();
  matrix.*dice_.Pick({&host::Matrix::v1, &host::Matrix::v2, &host::Matrix::v3}) = {};
  object->SetMl(dice_.OneIn(3) ? host::Matrix{matrix.off, {}, {}, {}} : matrix);
}

void CarelessUser::Reparent() {
  host::BaseObject* object = AnyObject();
  host::BaseObject* parent = dice_.OneIn(3) ? nullptr : AnyObject();
  for (const host::BaseObject* above = parent; above != nullptr; above = above->GetUp()) {
    if (above == object) return;
  }
  if (object != nullptr) Active().InsertObject(object->Remove(), parent);
}

void CarelessUser::Select() {
  Active().SetActiveObject(dice_.OneIn(8) ? nullptr : AnyObject(),
                           dice_.OneIn(4) ? host::SelectionMode::kAdd : host::SelectionMode::kNew);
}

void CarelessUser::Duplicate() {
  if (AddedObjects().size() >= kMostObjects) return;
  Active().SetActiveObject(AnyObject());
  if (dice_.OneIn(2)) {
    host::DuplicateSelection(Active());
  } else {
    host::Paste(*dice_.Pick(documents_), host::CopySelection(Active()));
  }
}

void CarelessUser::Delete() {
  Active().SetActiveObject(AnyObject());
  host::DeleteSelection(Active());
}

void CarelessUser::Undo() {
  for (int steps = 1 + dice_.Below(3); steps > 0; --steps) Active().DoUndo();
}

// Starts near something that the last redraw drew, where handles and gauges are.
void CarelessUser::DragInView() {
  host::BaseDraw& view = ActiveView();
  host::Vector at = {dice_.Between(0, kViewWidth), dice_.Between(0, kViewHeight), 0};
  if (const host::BaseObject* projector = AnyProjector(); projector != nullptr && dice_.OneIn(2)) {
    at = view.WorldToScreen(dice_.OneIn(2) ? projector->GetMg().off
                                           : ScreenCentreOfGenerator(projector).value());
    if (!(std::abs(at.x) + std::abs(at.y) < 1e4)) return;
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
  host::PressInView(view, press);
}

void CarelessUser::LookThrough() {
  ActiveView().SetSceneCamera(dice_.OneIn(2) ? AnyProjector() : nullptr);
}

void CarelessUser::SwitchTool() {
  host::ActivateTool(Active(), dice_.OneIn(3) ? kLuxMeterTool : host::kMoveTool);
  ActiveView().SetParameter(host::VIEW_LIGHT_MAP, dice_.Below(2));
  if (FindLumaMapVideoPost(&Active()) == nullptr) {
    Active().GetActiveRenderData()->InsertVideoPost(host::BaseVideoPost::Alloc(kLumaMapVideoPost));
  }
}

void CarelessUser::Render() {
  constexpr int kSide = 32;
  const host::Owned<host::BaseDocument> clone = Active().GetClone();
  host::BaseContainer settings = clone->GetActiveRenderData()->Data();
  settings.SetData(host::RDATA_XRES, kSide);
  settings.SetData(host::RDATA_YRES, kSide);
  const std::unique_ptr<host::BaseBitmap> picture = host::BaseBitmap::Alloc(kSide, kSide);
  static_cast<void>(host::RenderDocument(*clone, settings, *picture));
}

void CarelessUser::OpenDocument() {
  if (documents_.size() >= kMostDocuments) return;
  Adopt(DocumentWithStage());
  for (int i = 0; i < kFirstProjectors; ++i) {
    host::CreateObject(Active(), kProjectorObject);
    ChooseModel();
  }
}

void CarelessUser::SwitchDocument() {
  host::SetActiveDocument(dice_.Pick(documents_));
}

void CarelessUser::CloseDocument() {
  const auto closed = documents_.begin() + dice_.Below(documents_.size());
  host::CloseDocument(*closed);
  documents_.erase(closed);
  if (!documents_.empty()) return;
  host::RunFor(dice_.Below(600));
  OpenDocument();
}

void CarelessUser::SaveAndLoad() {
  if (documents_.size() >= kMostDocuments) CloseDocument();
  if (!host::SaveDocument(Active(), folder_ / "scene")) throw std::runtime_error("save failed");
  Adopt(host::LoadDocument(folder_ / "scene"));
}

// With a fresh copy, with rubbish, or with nothing.
void CarelessUser::ReplaceCatalogue() {
  const std::filesystem::path file = folder_ / "projectors.db";
  std::filesystem::remove(file);
  if (dice_.OneIn(6)) {
    std::ofstream(file) << dice_.Text();
  } else if (!dice_.OneIn(6)) {
    std::filesystem::copy_file(BuildFolder() / "data/db/projectors.db", file);
  }
  DatabaseService::Instance().Reset();
  for (host::BaseDocument* document : documents_) MarkAllGeneratorsDirty(document);
}

void CarelessUser::SwitchEvaluationThread() {
  host::EvaluateOnWorker(dice_.OneIn(2));
}

void CarelessUser::Wait() {
  host::RunFor(dice_.Pick({0, 20, 130, 600}));
}

void CarelessUser::Adopt(host::Owned<host::BaseDocument> document) {
  if (document == nullptr) throw std::runtime_error("a saved document does not load");
  documents_.push_back(host::InsertDocument(std::move(document)));
  host::SetActiveDocument(documents_.back());
  ActiveView().SetFrame(host::ViewFrame{0, 0, kViewWidth, kViewHeight});
}

host::BaseObject* CarelessUser::AnyObject() {
  const std::vector<host::BaseObject*> objects = AddedObjects();
  return objects.empty() ? nullptr : dice_.Pick(objects);
}

host::BaseObject* CarelessUser::AnyProjector() {
  const std::vector<host::BaseObject*> projectors = CollectSceneProjectors(&Active());
  return projectors.empty() ? nullptr : dice_.Pick(projectors);
}

}  // namespace kavel
