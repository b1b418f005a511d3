// Plays the user for ./compare. Each line in is a gesture, [NAME, ARGUMENT...], and gets one line
// out, with what the user then sees. Other lines out are the host's own.
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <iostream>
#include <map>
#include <numbers>
#include <optional>
#include <stdexcept>
#include <tuple>

#include "engine/base/build_folders.h"
#include "engine/base/json.h"
#include "engine/report/tables.h"
#include "host/attributes/attribute_manager.h"
#include "host/driver/edits.h"
#include "host/driver/session.h"
#include "host/driver/view_input.h"
#include "host/driver/window_driver.h"
#include "host/loop/events.h"
#include "host/plugins/command_data.h"
#include "host/scene/light.h"
#include "host/system/answers.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/configuration_command.h"
#include "plugin/base/undo_step.h"
#include "plugin/configuration/config_fields.h"
#include "plugin/manager/manager.h"
#include "plugin/projector/projector.h"
#include "plugin/report/dialog.h"
#include "plugin/report/scene_capture.h"
#include "plugin/report/storage.h"
#include "plugin/search/ids.h"

namespace host {

// Lets gestures take vectors from JSON.
void from_json(const kavel::Json& json, Vector& vector) {
  vector = {json.at(0), json.at(1), json.at(2)};
}

}  // namespace host

namespace {

using namespace kavel;
using host::BaseObject;
using host::Vector;

using Numbers = std::vector<std::size_t>;  // of projectors, counted from 1 as in the report

// Null objects.
constexpr const char* kRoom = "Room";
constexpr const char* kTruss = "Truss";

// Fields, switches and menus, by what is written beside them.
const std::map<std::string, std::int32_t> kGadgets = {
    // In the attribute manager.
    {"Throw Ratio", PROJECTOR_THROW_RATIO.id},
    {"Horizontal Shift", PROJECTOR_SHIFT_H.id},
    {"Vertical Shift", PROJECTOR_SHIFT_V.id},
    {"Bank", PROJECTOR_BANK.id},
    {"Lock Lens", PROJECTOR_LENS_LOCKED.id},
    {"Free from Target", PROJECTOR_FREE_FROM_TARGET.id},
    {"Quad Pixel Drive", PROJECTOR_QUAD_PIXEL.id},
    {"Stack Machines", STACK_ENABLED.id},
    {"Machines Piled Up", STACK_ROWS.id},
    {"Machines Side by Side", STACK_COLUMNS.id},
    {"Horizontal Gap", STACK_GAP.id},
    // In the configuration panel.
    {"Frame", CONFIG_FRAME},
    {"Accessory", CONFIG_ACCESSORY},
    {"Width", CONFIG_BODY_WIDTH},
    {"Depth", CONFIG_BODY_DEPTH},
    {"Resolution H", CONFIG_MATRIX_WIDTH},
    {"Brightness", CONFIG_LUMENS},
    {"Protrusion", CONFIG_LENS_L1},
    {"Offset Y from Center", CONFIG_LENS_OFFSET_Y},
    {"Max Shift Up", CONFIG_SHIFT_UP},
    {"Throw Ratio max", CONFIG_THROW_RATIO_MAX},
    {"Optical Centre Y", CONFIG_CENTER_LENS_Y},
};

// Stays open beside the view and follows the selection.
std::optional<host::AttributeManager> attributes;

// Dereferences the active document without a check, so one must exist. StartAnew and Reopen close
// every document and put a new one in place through Show, so ask again after them.
host::BaseDocument& Document() {
  return *host::GetActiveDocument();
}

host::BaseDraw& View() {
  return *Document().GetActiveBaseDraw();
}

// Lets the application catch up, as it does between two actions of the user.
void Wait() {
  host::EventAdd();
  host::RunFor(1000);
  host::RunUntilIdle();
}

// Turns a condition that does not hold into the kind of exception that Answer catches. The text
// goes back as "refusal", and the program goes on with the next line.
void Require(bool offered, const std::string& refusal) {
  if (!offered) throw std::runtime_error(refusal);
}

// A number is a position, from 1, in the list collected at this moment: of three projectors, 3
// gives projectors[2] and 4 is refused. Creating or deleting projectors can give the number to
// another one.
BaseObject& Projector(std::size_t number) {
  const std::vector<BaseObject*> projectors = CollectSceneProjectors(&Document());
  Require(number <= projectors.size(), "there are fewer projectors");
  return *projectors[number - 1];
}

BaseObject* FindObject(const std::string& name) {
  BaseObject* object = Document().GetFirstObject();
  while (object != nullptr && object->GetName().Utf8() != name) object = host::NextInWalk(object);
  return object;
}

// A projector's number, or another object's name.
BaseObject& Object(const Json& which) {
  // Any JSON number is taken as a projector's number. Everything else is converted to a string, so
  // a name made of digits has to come in quotes.
  if (which.is_number()) return Projector(which);
  BaseObject* object = FindObject(which);
  Require(object != nullptr, "there is no such object");
  return *object;
}

ProjectorCone Beam(const BaseObject& projector) {
  const std::optional<ProjectorCone> beam = ReadGeneratorLightSource(&projector);
  Require(beam.has_value(), "the projector has no beam");
  return *beam;
}

// From -0.5 to 0.5, left to right and bottom to top.
Vector PicturePoint(const ProjectorCone& beam, double u, double v) {
  // The throw ratio is distance over width: 500 cm at 0.8 gives a picture 625 cm wide. The shifts
  // beam.h and beam.v count in widths, but v counts in heights, hence the factor aspect: at 16:9
  // without shift, v = 0.5 lies 0.5 * 0.5625 * 625 = 175.8 cm up. The beam runs along the negative
  // z axis, and x is negated because left to right in the picture runs against the local x axis.
  const double width = beam.d_scr / beam.tr;
  return beam.world *
         Vector(-(beam.h + u) * width, (beam.v + v * beam.aspect) * width, -beam.d_scr);
}

// What the user sees

// To a tenth of a centimetre.
double Rounded(double length) {
  return std::round(length * 10) / 10;
}

Json ToJson(const Vector& v) {
  return {Rounded(v.x), Rounded(v.y), Rounded(v.z)};
}

// The middles of the machines' bodies, among the objects that the projector generates.
void CollectBodies(const BaseObject* object, Json& bodies) {
  // Walks the siblings in the loop and goes deeper by recursion, so a null first object simply
  // adds nothing. Generated objects hang in a cache and not among the children, which is why both
  // are searched.
  for (; object != nullptr; object = object->GetNext()) {
    if (object->GetName().Utf8().find("Body") != std::string::npos) {
      bodies.push_back(ToJson(object->GetMg() * object->GetMp()));
    }
    CollectBodies(object->GetCache(), bodies);
    CollectBodies(object->GetDown(), bodies);
  }
}

// By name, which begins with the topic.
Json Figures(const BaseObject& projector) {
  const host::BaseContainer& data = projector.Data();
  const LensRow* lens = GetProjectorDatabase()->FindLens(Get(data, PROJECTOR_LENS));
  Json figures = {{"name", projector.GetName().Utf8()},
                  {"lens", lens != nullptr ? lens->Ref : "automatic"},
                  {"lens: locked", Get(data, PROJECTOR_LENS_LOCKED)},
                  {"status", Get(data, SUMMARY_STATUS).Utf8()},
                  {"stack", Get(data, STACK_LAYOUT_TEXT).Utf8()},
                  {"place: bodies", Json::array()}};
  CollectBodies(projector.GetCache(), figures["place: bodies"]);
  const std::optional<ProjectorCone> beam = ReadGeneratorLightSource(&projector);
  // Without a beam the entries below are left out and not set to zero, so a lost beam shows as
  // missing names.
  if (!beam) return figures;
  figures["place: lens"] = ToJson(beam->world.off);
  figures["place: throw"] = Rounded(beam->d_scr);
  figures["place: throw ratio"] = RbFixed(beam->tr, 3);
  // Both are shares of the picture's width, V too, as PicturePoint reckons them: v = 0.1 on a
  // picture 625 cm wide is 62.5 cm, or 10 %.
  figures["shift"] = RbFixed(100 * beam->h, 1) + " % H, " + RbFixed(100 * beam->v, 1) + " % V";
  figures["picture: top left corner"] = ToJson(PicturePoint(*beam, -0.5, 0.5));
  figures["picture: bottom right corner"] = ToJson(PicturePoint(*beam, 0.5, -0.5));
  figures["picture: pixel size"] = Get(data, SUMMARY_PIXEL_SIZE).Utf8();
  figures["picture: illuminance"] = Get(data, SUMMARY_LUX).Utf8();
  return figures;
}

// The lines of the report's tables, by their titles.
Json ReadReport() {
  const ReportScene scene = CaptureReportScene(Document());
  Json report = Json::object();
  // Counts through the enumeration, so its values must run from 0 without gaps.
  for (int source = 0; source < kTableSourceCount; ++source) {
    const ReportTable table = FillReportTable(static_cast<TableSource>(source), scene);
    Json& lines = report["report: " + table.title] = Json::array();
    for (const ReportRow& row : table.rows) {
      std::string line;
      for (const ReportCell& cell : row.cells) line += (cell.red ? "! " : "") + cell.text + " | ";
      lines.push_back(line);
    }
    for (const ReportCell& note : table.notes) lines.push_back(note.text);
  }
  return report;
}

// Opens it anew, and so beside the present plan.
host::WindowDriver OpenReport() {
  host::CallCommand(kInstallationReportCommand);
  Wait();
  return host::WindowDriver(kInstallationReportCommand);
}

// As they were when the views were rendered.
Json tables_of_views;

std::string LookAtViews() {
  // Until RenderViews has run, tables_of_views is null and differs from any report, so the answer
  // is "out of date" and no window is opened.
  if (ReadReport() != tables_of_views) return "out of date";
  host::WindowDriver window = OpenReport();
  const ReportWorkspace& workspace = OpenReportDialog()->Workspace();
  bool shown = true;
  for (const ReportSection& section : workspace.report.sections) {
    for (const ReportBlock& block : section.blocks) {
      for (int frame = 0; frame < block.FrameCount(workspace.scene); ++frame) {
        // A single missing image is enough for "gone". With no frames at all the result stays
        // "shown".
        shown &= workspace.renders.FrameImage({block.id, frame}) != nullptr;
      }
    }
  }
  window.ClickCloseBox();
  return shown ? "shown" : "gone";
}

// By name: the figures of each projector, and the messages since the last look.
Json LookAtPlan() {
  Json plan = {{"messages", Json::array()}};
  for (const host::Prompt& prompt : host::ShownPrompts()) plan["messages"].push_back(prompt.text);
  // Emptied once read, so that a message appears in one answer only. Those that LookAtViews causes
  // further down wait for the next look.
  host::ClearShownPrompts();
  int number = 0;
  for (const BaseObject* projector : CollectSceneProjectors(&Document())) {
    // Kept in a variable, because items() only refers to the JSON it walks, and a temporary would
    // be destroyed before the loop begins.
    const Json figures = Figures(*projector);
    const std::string start = "No. " + std::to_string(++number) + ", ";
    for (const auto& [name, value] : figures.items()) plan[start + name] = value;
  }
  if (Has(Document().Data(), DOCUMENT_REPORT)) plan["the report's views"] = LookAtViews();
  return plan;
}

// The catalogue's models, with what is needed to type figures that suit them.
Json ListModels() {
  const auto database = GetProjectorDatabase();
  Json models = Json::array();
  for (const ProjectorRow& row : database->Projectors()) {
    Json ratios = Json::array();
    for (const RelationRow* lens : database->RelationsOfProjector(row.IdProjector)) {
      ratios.push_back({lens->CommercialRatioMin, lens->CommercialRatioMax});
    }
    models.push_back({{"name", row.Label},
                      {"lumens", std::max(row.LumensNormalISO, row.LumensNormalANSI)},
                      {"pixels", {row.MatrixH, row.MatrixV}},
                      {"ratios", ratios}});
  }
  return models;
}

// Documents

void Show(host::Owned<host::BaseDocument> document) {
  host::SetActiveDocument(host::InsertDocument(std::move(document)));
  // A fixed size of the view keeps screen positions, and with them the drags, the same from run to
  // run.
  View().SetFrame(host::ViewFrame{0, 0, 1400, 800});
}

void StartAnew() {
  host::CloseAllDocuments();
  Show(host::BaseDocument::Alloc());
  host::ClearShownPrompts();
}

void Reopen() {
  const host::Filename file = BuildFolder() / ("compared_plan_" + std::to_string(getpid()));
  // Refuses before anything is closed, so a plan that could not be saved stays open.
  Require(host::SaveDocument(Document(), file), "the plan cannot be saved");
  host::CloseAllDocuments();
  Show(host::LoadDocument(file));
  std::filesystem::remove(file);
}

// The host's objects

void Select(const Json& objects) {
  Document().SetActiveObject(nullptr);
  // A single number or name is wrapped into an array, so callers may pass either. An empty array
  // leaves nothing selected. If an object is missing, the old selection is already gone and the
  // objects before it are selected.
  for (const Json& which : objects.is_array() ? objects : Json::array({objects})) {
    Document().SetActiveObject(&Object(which), host::SelectionMode::kAdd);
  }
  Wait();
}

void Undo() {
  Document().DoUndo();
}

void Create() {
  host::CreateObject(Document(), kProjectorObject);
}

void Copy(const Json& objects) {
  Select(objects);
  host::Paste(Document(), host::CopySelection(Document()));
}

// All are selected before the first is deleted, since a deletion moves the later numbers up:
// taking 1 and then 2 separately would remove the former 1 and 3.
void Delete(const Numbers& projectors) {
  Select(projectors);
  host::DeleteSelection(Document());
}

void Rename(std::size_t number, const std::string& name) {
  host::EditParameter(Document(), Projector(number), host::ID_BASELIST_NAME, host::String(name));
}

void Move(const Json& object, const Vector& to) {
  host::EditParameter(Document(), Object(object), host::ID_BASEOBJECT_REL_POSITION, to);
}

// Sets the angles and does not add to them. SetRelRot takes radians, so 90 becomes 1.5708. The
// step is told of the object before it changes, so that undo can bring the old state back.
void Turn(const Json& object, const Vector& degrees) {
  UndoStep step(Document());
  step.Change(Object(object));
  Object(object).SetRelRot(degrees * (std::numbers::pi / 180));
}

void Scale(const Json& object, const Vector& by) {
  UndoStep step(Document());
  step.Change(Object(object));
  // Stretches the axes as they are, so repeated gestures multiply: twice by 2 makes 4.
  const host::Matrix axes = Object(object).GetMl();
  Object(object).SetMl({axes.off, axes.v1 * by.x, axes.v2 * by.y, axes.v3 * by.z});
}

void HideInRenders(const Json& object) {
  UndoStep step(Document());
  step.Change(Object(object));
  Object(object).SetRenderMode(host::MODE_OFF);
}

// To the other side of a projector's target, so that the beam points the other way.
void MoveAcross(std::size_t number) {
  const BaseObject& projector = Projector(number);
  BaseObject* top = projector.GetUp();
  Require(top != nullptr, "it stands in no null object");
  while (top->GetUp() != nullptr) top = top->GetUp();
  // The level way from lens to target. Moving the outermost null object by twice that puts the
  // lens as far beyond the target as it stood before it: with the lens at x = 0 and the target at
  // 300, it ends at 600.
  Vector way = Get(projector, COMPUTED_TARGET) - Get(projector, COMPUTED_LENS_POINT);
  way.y = 0;
  host::EditParameter(Document(), *top, host::ID_BASEOBJECT_REL_POSITION,
                      top->GetMg().off + way * 2);
}

BaseObject& AddObject(std::int32_t type, const char* name, BaseObject* parent = nullptr) {
  BaseObject* object = Document().InsertObject(BaseObject::Alloc(type), parent);
  object->SetName(host::String(name));
  return *object;
}

// The object stays in its place. What is selected, too.
void PutBelow(BaseObject& parent, BaseObject& object) {
  // Read before the object is taken out, because its stored matrix is relative to its parent.
  // Setting the world matrix under the new parent restores the place.
  const host::Matrix place = object.GetMg();
  parent.InsertLast(object.Remove())->SetMg(place);
}

void PutOnTruss(const Json& which) {
  BaseObject& object = Object(which);
  BaseObject* truss = FindObject(kTruss);
  PutBelow(truss != nullptr ? *truss : AddObject(host::Onull, kTruss), object);
}

// With a wall behind the projector's picture, and a lamp over the projector.
BaseObject& AddRoom(const BaseObject& projector) {
  // Comes before any object is added, so a projector without a beam is refused with the scene
  // unchanged.
  const ProjectorCone beam = Beam(projector);
  const Vector middle = PicturePoint(beam, 0, 0);
  BaseObject& room = AddObject(host::Onull, kRoom);
  room.SetAbsPos(middle + Vector(100, -50, 0));
  BaseObject& wall = AddObject(host::Ocube, "Wall", &room);
  wall.SetParameter(host::CUBE_SIZE, Vector(2 * beam.sw, 2 * beam.sw, 10));
  // The box is 10 thick and placed by its middle, so 5 farther along the beam puts its near face
  // exactly in the plane of the picture. Its sides are twice the picture's width: 300 gives 600 by
  // 600.
  wall.SetMg({middle - beam.world.v3 * 5, beam.world.v1, beam.world.v2, beam.world.v3});
  BaseObject& lamp = AddObject(host::Olight, "Lamp", &room);
  lamp.SetParameter(host::LIGHT_TYPE, host::LIGHT_TYPE_DISTANT);
  lamp.SetMg({beam.world.off + Vector(0, 100, 0)});
  return room;
}

void PutInRoom(std::size_t number) {
  BaseObject& projector = Projector(number);
  BaseObject* room = FindObject(kRoom);
  PutBelow(room != nullptr ? *room : AddRoom(projector), projector);
}

// The search

void Add(const std::string& model) {
  // Each pause lets the window draw the outcome of the step before, because ClickText goes by the
  // text on display. The model is typed with quotes around it.
  host::CallCommand(kSearchCommand);
  Wait();
  host::WindowDriver search(kSearchCommand);
  search.Enter(SEARCH_QUERY, host::String('"' + model + '"'));
  Wait();
  search.ClickText(SEARCH_RESULTS, model);
  Wait();
  search.ClickText(SEARCH_BOTTOM_BAR, "Add to Scene");
}

// The attribute manager

host::WindowDriver Form(const Numbers& projectors, std::int32_t gadget) {
  // The attribute manager follows the selection, so selecting comes first. The pause after Reveal
  // lets the form settle before callers use the gadget's place.
  Select(projectors);
  host::WindowDriver form(*attributes);
  form.Reveal(gadget);
  Wait();
  return form;
}

void ChooseEntry(host::WindowDriver& window, std::int32_t menu, std::size_t entry) {
  const host::GadgetState state = window.State(menu);
  Require(state.visible && !state.choices.empty(), "the menu has no entry");
  // Entries count from 1, and a number past the end takes the last: 9 in a menu of five picks
  // index 4.
  window.Choose(menu, state.choices[std::min(entry, state.choices.size()) - 1].text.Utf8());
}

// Types it in a tab of the calculation block.
void TypeValue(const Numbers& projectors, const std::string& tab, const Json& value) {
  const std::int32_t block = PROJECTOR_CALC_BLOCK.id;
  host::WindowDriver form = Form(projectors, block);
  form.ClickText(block, tab);
  Wait();
  // The block is addressed as one gadget, so the figure in it is hit by position, 60 from the
  // right edge: in a block 400 wide, at x = 340.
  form.DoubleClick(block, host::PixelPoint{form.State(block).place.width - 60, 40});
  Wait();
  // dump() gives the JSON text, so 1.50 is typed as 1.5, and a string would bring its quotes
  // along.
  form.Type(host::String(value.dump()));
  form.Key(host::KEY_ENTER);
}

void Enter(const Numbers& projectors, const std::string& field, const Json& value) {
  // An unknown name throws std::out_of_range. That is no runtime_error, so Answer does not turn it
  // into a refusal and the program ends.
  const std::int32_t gadget = kGadgets.at(field);
  Form(projectors, gadget).Enter(gadget, host::String(value.dump()));
}

void Tick(const Numbers& projectors, const std::string& name) {
  const std::int32_t gadget = kGadgets.at(name);
  Form(projectors, gadget).Click(gadget);
}

void ChooseLens(const Numbers& projectors, std::size_t entry) {
  host::WindowDriver form = Form(projectors, PROJECTOR_LENS.id);
  ChooseEntry(form, PROJECTOR_LENS.id, entry);
}

// The configuration panel

host::WindowDriver OpenPanel(const Numbers& projectors) {
  Select(projectors);
  host::CallCommand(kProjectorConfigCommand);
  Wait();
  return host::WindowDriver(kProjectorConfigCommand);
}

void Apply(host::WindowDriver& panel) {
  Wait();
  panel.Click(CONFIG_APPLY);
}

void ConfigureModel(const Numbers& projectors, const std::string& model) {
  const auto database = GetProjectorDatabase();
  const auto row = std::ranges::find(database->Projectors(), model, &ProjectorRow::Label);
  Require(row != database->Projectors().end(), "the catalogue lacks the model");
  host::WindowDriver panel = OpenPanel(projectors);
  panel.Choose(CONFIG_TYPE, "From database");
  Wait();
  panel.Choose(CONFIG_BRAND, database->FindBrand(row->IdBrand)->Label);
  Wait();
  if (panel.FindText(CONFIG_SERIES_LIST, "All")) panel.ClickText(CONFIG_SERIES_LIST, "All");
  Wait();
  // Scrolls until the model is drawn. `shown` holds the texts from before the last turn of the
  // wheel: if A, B, C became B, C, D the list still moves, and if nothing changed its end is
  // reached. As `shown` starts empty, a list that draws nothing is refused at once.
  for (std::vector<std::string> shown; !panel.FindText(CONFIG_MODEL_LIST, model); Wait()) {
    Require(shown != panel.DrawnTexts(CONFIG_MODEL_LIST), "the list lacks the model");
    shown = panel.DrawnTexts(CONFIG_MODEL_LIST);
    panel.Wheel(CONFIG_MODEL_LIST, -120);
  }
  panel.ClickText(CONFIG_MODEL_LIST, model);
  Apply(panel);
}

void ConfigureCustom(const Numbers& projectors, const std::string& field, const Json& value) {
  host::WindowDriver panel = OpenPanel(projectors);
  panel.Choose(CONFIG_TYPE, "Custom");
  Wait();
  panel.Enter(kGadgets.at(field), host::String(value.dump()));
  Apply(panel);
}

void Configure(const Numbers& projectors, const std::string& menu, std::size_t entry) {
  host::WindowDriver panel = OpenPanel(projectors);
  ChooseEntry(panel, kGadgets.at(menu), entry);
  Apply(panel);
}

// Drags. `end` is "release" or "press Escape".

host::DragEnd EndOf(const std::string& end) {
  // Any word but "release" counts as Escape.
  return end == "release" ? host::DragEnd::kRelease : host::DragEnd::kEscape;
}

void DragInManager(std::size_t number, const std::string& column, const std::string& end, int way) {
  host::CallCommand(kProjectorManagerCommand);
  Wait();
  host::WindowDriver manager(kProjectorManagerCommand);
  const auto heading = manager.FindText(kManagerList, column);
  const auto row = manager.FindText(kManagerList, Projector(number).GetName().Utf8());
  Require(heading && row, "the manager does not show it");
  // The cell to drag in is where the column and the projector's row cross. The mouse stops
  // halfway, in whole numbers: a way of 25 gives stops at 12 and 25.
  const int x = heading->Centre().x;
  const int y = row->Centre().y;
  manager.Drag(kManagerList, {{x, y}, {x + way / 2, y}, {x + way, y}}, {}, EndOf(end));
}

// Aims the editor camera at the middle of the beam from obliquely behind. For a beam of 100 and a
// picture 50 wide, the eye stands 90 back from the middle and 170 aside, about 192 away. A picture
// wider than the beam is long moves it farther out.
void LookFromTheSide(const Vector& lens, const Vector& target, double width) {
  const Vector beam = target - lens;
  // Slanted, so that it is parallel to no axis: for a beam straight down, a plain vertical would
  // give a cross product without length.
  const Vector up = {0.3, 1, 0.2};
  const Vector aside = Normalized(Cross(beam, up)) * (1.7 * std::max(Length(beam), width));
  const Vector middle = Lerp(lens, target, 0.5);
  const Vector eye = middle - beam * 0.9 + aside;
  const Vector forward = Normalized(middle - eye);
  const Vector right = Normalized(Cross(up, forward));
  BaseObject& camera = View().GetEditorCamera();
  camera.SetMl({eye, right, Cross(forward, right), forward});
  camera.SetParameter(host::CAMERA_FOCUS, 36.0);
  View().SetSceneCamera(nullptr);
}

// Without a way it is a click.
void Drag(std::size_t number, const std::string& handle, const std::string& end,
          const std::array<int, 2>& way) {
  Select({number});
  const BaseObject& projector = Projector(number);
  const ProjectorCone beam = Beam(projector);
  const Vector lens = Get(projector, COMPUTED_LENS_POINT);
  // A projector free from its target has the end of its beam reckoned: from the lens by the
  // distance to the picture, along the negative third axis.
  const Vector target = Get(projector, PROJECTOR_FREE_FROM_TARGET)
                            ? lens - beam.world.v3 * beam.d_scr
                            : Get(projector, COMPUTED_TARGET);
  const std::map<std::string, Vector> handles = {{"lens", lens},
                                                 {"middle", Lerp(lens, target, 0.5)},
                                                 {"target", target},
                                                 {"edge", PicturePoint(beam, 0, 0.5)}};
  LookFromTheSide(lens, target, beam.sw);
  const Vector at = View().WorldToScreen(handles.at(handle));
  host::ViewPress press = {.x = std::round(at.x), .y = std::round(at.y), .end = EndOf(end)};
  // Three equal steps add up to the way: {30, 0} gives three of {10, 0}.
  if (way != std::array{0, 0}) press.steps.assign(3, {way[0] / 3.0, way[1] / 3.0});
  host::PressInView(View(), press);
}

void ClickHandle(std::size_t number, const std::string& handle) {
  Drag(number, handle, "release", {0, 0});
}

// The report

void RenderViews() {
  host::WindowDriver window = OpenReport();
  std::vector<const char*> buttons = {"render_all"};
  if (!Has(Document().Data(), DOCUMENT_REPORT)) {
    buttons = {"add_section_end", "add_allvps", "render_all"};
  }
  for (const char* button : buttons) {
    // Sought anew for each button, as the click before may have moved it.
    const auto at = FindRegionPointByName(OpenReportDialog()->Workspace().editor, button, 0);
    Require(at.has_value(), "the report lacks the button");
    window.Click(kReportEditorGadget,
                 host::PixelPoint{static_cast<int>(at->x), static_cast<int>(at->y)});
    Wait();
  }
  while (OpenReportDialog()->Workspace().renders.HasQueuedFrames()) Wait();
  window.ClickCloseBox();
  // Taken once the queue is empty, as the measure by which LookAtViews tells whether the pictures
  // still fit the plan.
  tables_of_views = ReadReport();
}

using Gesture = std::function<void(const Json& step)>;

// Calls the function with the arguments that follow the gesture's name.
template <class... Arguments>
Gesture Call(void (*function)(Arguments...)) {
  // The whole line is converted to a tuple, whose first string, the gesture's name, is dropped.
  // For Move, ["move", 1, [0, 0, 50]] becomes a string, a Json and a Vector. References are
  // decayed, since the tuple has to hold the values. A line that is too short throws a JSON
  // exception, which is no runtime_error.
  return [function](const Json& step) {
    std::apply([&](const std::string&, const auto&... arguments) { function(arguments...); },
               step.get<std::tuple<std::string, std::decay_t<Arguments>...>>());
  };
}

const std::map<std::string, Gesture> kGestures = {
    {"start_anew", Call(StartAnew)},
    {"reopen", Call(Reopen)},
    {"undo", Call(Undo)},
    {"create", Call(Create)},
    {"copy", Call(Copy)},
    {"delete", Call(Delete)},
    {"rename", Call(Rename)},
    {"move", Call(Move)},
    {"turn", Call(Turn)},
    {"scale", Call(Scale)},
    {"hide_in_renders", Call(HideInRenders)},
    {"move_across", Call(MoveAcross)},
    {"put_in_room", Call(PutInRoom)},
    {"put_on_truss", Call(PutOnTruss)},
    {"select", Call(Select)},
    {"render_views", Call(RenderViews)},
    {"add", Call(Add)},
    {"type_value", Call(TypeValue)},
    {"enter", Call(Enter)},
    {"tick", Call(Tick)},
    {"choose_lens", Call(ChooseLens)},
    {"configure", Call(Configure)},
    {"configure_model", Call(ConfigureModel)},
    {"configure_custom", Call(ConfigureCustom)},
    {"drag_in_manager", Call(DragInManager)},
    {"drag", Call(Drag)},
    {"click_handle", Call(ClickHandle)},
};

Json Answer(const Json& line) {
  if (line[0] == "list_models") return {{"models", ListModels()}};
  if (line[0] == "read_report") return ReadReport();
  std::string refusal;
  try {
    kGestures.at(line[0])(line);
  } catch (const std::runtime_error& error) {
    // A refused gesture still gets a full answer, since it may have changed the plan before it
    // stopped.
    refusal = error.what();
  }
  Wait();
  // A gesture may leave these windows open, also when it is refused halfway. Closing them gives
  // the next gesture the same start, and the pause afterwards lets the plan settle before it is
  // read.
  for (const std::int32_t window : {kProjectorConfigCommand, kProjectorManagerCommand}) {
    if (host::IsWindowOpen(window)) host::WindowDriver(window).ClickCloseBox();
  }
  Wait();
  Json plan = LookAtPlan();
  plan["refusal"] = refusal;
  return plan;
}

}  // namespace

int main() {
  host::Session session;
  const std::string error = session.LinkModule({PluginStart, PluginEnd, PluginMessage},
                                               kavel::BuildFolder() / "plugins/kavel");
  if (!error.empty()) {
    std::cerr << error << '\n';
    return 1;
  }
  StartAnew();
  attributes.emplace().ShowSelection();
  for (std::string line; std::getline(std::cin, line);) {
    alarm(60);  // ends the program if the gesture hangs
    const Json answer = Answer(Json::parse(line));
    alarm(0);
    // Stays on one line. Invalid UTF-8 is replaced, where dump() would otherwise throw, and
    // std::endl flushes, so that the answer goes out at once.
    std::cout << answer.dump(-1, ' ', false, Json::error_handler_t::replace) << std::endl;
  }
  // The manager is global and would outlive the session, a local of main, so it is destroyed here
  // first.
  attributes.reset();
}
