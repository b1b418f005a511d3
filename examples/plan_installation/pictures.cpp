/*
 * Paints each image from a document of its own, which Scene opens, makes active and closes again,
 * also when an exception ends the work. Both functions at the end place the projector with its
 * light exit at a chosen point and finish with Scene::Paint, which needs the complete scene. For
 * an installation, the height of the projector's underside decides how tall the tower gets. The
 * beam is an object type of its own that draws itself and the notes into the view.
 */
#include "pictures.h"

#include <array>
#include <stdexcept>

#include "engine/display/numbers.h"
#include "engine/settings/catalogue_fill.h"
#include "host/plugins/registration.h"
#include "host/viewport/redraw.h"
#include "machine.h"
#include "plugin/base/part_objects.h"

namespace kavel {
namespace {

using host::BaseObject;
using host::Owned;
using host::Vector;

constexpr Vector kStone = {0.42, 0.4, 0.38};
constexpr Vector kGround = {0.2, 0.21, 0.24};
constexpr Vector kSteel = {0.62, 0.64, 0.67};
constexpr Vector kPerson = {0.75, 0.3, 0.25};
constexpr Vector kLight = {1, 0.9, 0.62};

// The beam and the picture that it projects on a wall, drawn over the scene.
class Beam : public host::ObjectData {
 public:
  // Registration and Scene::Add must use the same id, since AddBeam casts the new object's data to
  // Beam.
  static constexpr std::int32_t kType = 1900001;

  host::DrawResult Draw(BaseObject& object, host::DrawPass pass, host::BaseDraw& view,
                        const host::BaseDrawHelp&) override {
    // Draws in one pass only; otherwise the see-through faces would be laid over each other once
    // per pass.
    if (pass != host::DrawPass::kObject) return host::DrawResult::kSkip;
    // From here on the origin is the lens, which is why an empty vector serves as the tip of the
    // beam.
    view.SetMatrix_Matrix(&object, object.GetMg(), 6);
    view.SetTransparency(-70);
    const std::array<Vector, 4> bright = {kLight, kLight, kLight, kLight};
    view.DrawPolygon(corners, bright);
    view.SetTransparency(-225);
    for (int i = 0; i < 4; ++i) {
      // One triangle from the lens to each edge of the picture. The remainder closes the ring:
      // corner 3 is joined to corner 0.
      view.DrawPolygon(std::array{Vector(), corners[i], corners[(i + 1) % 4]},
                       std::array{kLight, kLight, kLight});
    }
    view.SetTransparency(0);
    view.SetPen(kLight);
    for (int i = 0; i < 4; ++i) {
      view.DrawLine({}, corners[i]);
      view.DrawLine(corners[i], corners[(i + 1) % 4]);
    }
    // The notes are placed in pixels. Three of them start at 640, 660 and 680, within the 720 rows
    // that Paint sets up.
    view.SetMatrix_Screen();
    view.SetPen(Vector(1));
    for (std::size_t i = 0; i < notes.size(); ++i) {
      view.DrawHUDText(24, 640 + 20 * static_cast<std::int32_t>(i), notes[i]);
    }
    return host::DrawResult::kOk;
  }

  std::array<Vector, 4> corners;  // picture corners, relative to the lens
  // Drawn from top to bottom in this order.
  std::vector<std::string> notes;
};

// The scene for one output image.
class Scene {
 public:
  explicit Scene(const std::filesystem::path& picture)
      : picture_(picture), document_(*host::InsertDocument(host::BaseDocument::Alloc())) {
    host::SetActiveDocument(&document_);
  }
  ~Scene() { host::CloseDocument(&document_); }
  // A copy would close the same document a second time.
  Scene(const Scene&) = delete;
  Scene& operator=(const Scene&) = delete;

  host::BaseDocument& Document() { return document_; }
  // For "out/plan.png" this is "out/textures", so pictures in one folder share it.
  std::filesystem::path TextureFolder() const { return picture_.parent_path() / "textures"; }

  BaseObject& Add(std::int32_t type, const Vector& middle, const Vector& colour) {
    Owned<BaseObject> object = BaseObject::Alloc(type);
    if (!object) throw std::runtime_error("The host could not make an object of the picture.");
    object->SetRelPos(middle);
    object->SetParameter(host::ID_BASEOBJECT_USECOLOR, host::kColourAlways);
    object->SetParameter(host::ID_BASEOBJECT_COLOR, colour);
    return *document_.InsertObject(std::move(object));
  }
  void AddBox(const Vector& size, const Vector& middle, const Vector& colour) {
    Add(host::Ocube, middle, colour).SetParameter(host::CUBE_SIZE, size);
  }

  void Paint(const Vector& from, const Vector& to, double focus) {
    host::BaseDraw& view = *document_.GetActiveBaseDraw();
    view.SetFrame(host::ViewFrame{0, 0, 1280, 720});
    // Builds the camera's axes from the line of sight. Looking along +Z gives right = +X and up =
    // +Y. `from` and `to` must not lie straight above one another, or the cross product is zero
    // and there is no right axis.
    const Vector forward = Normalized(to - from);
    const Vector right = Normalized(Cross({0, 1, 0}, forward));
    view.GetEditorCamera().SetMl({from, right, Cross(forward, right), forward});
    view.GetEditorCamera().SetParameter(host::CAMERA_FOCUS, focus);
    // The passes run after the camera is set and before painting, so that the objects are
    // evaluated for this view.
    document_.ExecutePasses();
    const auto picture = host::PaintView(view);
    if (!picture || !picture->Save(picture_, host::ImageFormat::kPng)) {
      throw std::runtime_error("The picture " + picture_.string() + " cannot be written.");
    }
  }

 private:
  std::filesystem::path picture_;
  host::BaseDocument& document_;
};

// Returns the height of the projector's underside.
double AddPlannedMachine(Scene& scene, const ProjectorDatabase& database, const Plan& plan,
                         const Vector& lens) {
  const auto settings = FillSettingsFromDatabase(
      &database, {.model = plan.projector->IdProjector, .lens = plan.lens->IdLens});
  return AddMachine(scene.Document(), database, *settings, lens, scene.TextureFolder());
}

// A tower of truss cells with a platform for the projector on top, up to that height.
void AddTower(Scene& scene, double height) {
  constexpr double kCell = 200, kPlatform = 6;
  // The platform's thickness comes off first, and the rest is split into equal cells at least 200
  // high. A height of 646 leaves 640: three cells of 213.3, then the platform from 640 to 646.
  // Below 200 there are no cells, only the platform.
  height -= kPlatform;
  const int cells = static_cast<int>(height / kCell);
  for (int i = 0; i < cells; ++i) {
    BaseObject& cell = scene.Add(kFrameObject, {0, (i + 0.5) * height / cells, 60}, kSteel);
    Set(cell, FRAME_WIDTH, kCell);
    Set(cell, FRAME_HEIGHT, height / cells);
    Set(cell, FRAME_DEPTH, kCell);
    Set(cell, FRAME_BAR, 7.0);
  }
  scene.AddBox({kCell, kPlatform, kCell}, {0, height + kPlatform / 2, 60}, kSteel);
}

void AddBeam(Scene& scene, const Plan& plan, const Vector& lens) {
  // The type must be registered before Scene::Add can allocate it.
  host::RegisterObjectPlugin(
      {.id = Beam::kType, .name = "Beam", .allocate = [] { return std::make_unique<Beam>(); }});
  const double width = plan.optics.width;
  const double height = plan.optics.height;
  // Both shifts are fractions of the picture's width, the vertical one too, as in ShiftOnto. At a
  // width of 1000, a vertical shift of 0.2 lifts the picture by 200.
  const Vector middle(plan.shift.x * width, plan.shift.y * width, -plan.optics.distance);
  auto& beam = static_cast<Beam&>(*scene.Add(Beam::kType, lens, kLight).GetNodeData());
  // The corners run round the edge, as Draw expects: (-x, +y), (+x, +y), (+x, -y), (-x, -y).
  for (int i = 0; i < 4; ++i) {
    const double right = i == 0 || i == 3 ? -0.5 : 0.5;
    const double up = i < 2 ? 0.5 : -0.5;
    beam.corners[i] = middle + Vector(right * width, up * height, 0);
  }
  beam.notes = {plan.projector->Label + ", lens " + plan.lens->Label,
                "Throw ratio " + FormatThrowRatio(plan.optics.throw_ratio) + ", " +
                    FormatNumber(kThreeDigits, plan.optics.distance / 100) + " m away",
                FormatLux(plan.optics.lux)};
}

}  // namespace

void PictureOfProjector(const ProjectorDatabase& database, const Plan& plan,
                        const std::filesystem::path& file) {
  Scene scene(file);
  // The lens sits at the origin. The beam would leave along -Z, so the camera stands on that side
  // to see the front.
  AddPlannedMachine(scene, database, plan, {});
  scene.Paint({-140, 75, -190}, {0, -8, 25}, 70);
}

void PictureOfInstallation(const ProjectorDatabase& database, const Plan& plan, const Wish& wish,
                           const std::filesystem::path& file) {
  // The wish is in metres, the scene in centimetres.
  const double wall_width = wish.wall_width * 100;
  const double wall_height = wish.wall_height * 100;
  const double depth = 800;
  const double foot = 100;  // height of the wall's base above the ground
  // `rise` is how far the wall's middle lies above the lens. A wall 8 m high has its middle at
  // 500, so a rise of 2 m puts the lens at 300.
  const Vector lens(0, foot + wall_height / 2 - wish.rise * 100, 0);
  const double wall_z = -wish.distance * 100;

  Scene scene(file);
  scene.AddBox({9000, 10, 9000}, {0, -5, 0}, kGround);
  // The box reaches down to the ground and extends away from the projector, so its front face lies
  // exactly at the wished distance.
  scene.AddBox({wall_width, wall_height + foot, depth},
               {0, (wall_height + foot) / 2, wall_z - depth / 2}, kStone);
  scene.AddBox({45, 175, 30}, {-300, 87, wall_z + 500}, kPerson);
  // The machine is added first, as the argument of AddTower, because the tower needs its
  // underside. The beam starts at the same lens point.
  AddTower(scene, AddPlannedMachine(scene, database, plan, lens));
  AddBeam(scene, plan, lens);
  scene.Paint({440, 510, 440}, {-160, 310, -700}, 23);
}

}  // namespace kavel
