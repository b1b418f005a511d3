/*
 * Carries out the actions that the steps of the show are made of. The constructor links the
 * module, creates the folder and shows an empty document. From then on the methods ask the host
 * for the active document and its view at each call, so they follow whatever Show has put up. Show
 * and the methods that edit, select or move the camera end in Wait, and those that save a picture
 * end in Announce.
 */
#include "studio.h"

#include <cstdio>
#include <stdexcept>
#include <utility>

#include "engine/base/build_folders.h"
#include "engine/base/number_text.h"
#include "host/loop/events.h"
#include "host/viewport/redraw.h"

namespace show {

void Say(const std::string& text) {
  std::printf("%s\n", text.c_str());
  // Brings the line out before a long step begins, also when the output goes to a pipe.
  std::fflush(stdout);
}

void Require(bool condition, const std::string& failure) {
  if (!condition) throw std::runtime_error(failure);
}

std::string Metres(double centimetres) {
  return kavel::FixedNumberText(centimetres / 100, 2) + " m";
}

Studio::Studio(std::filesystem::path folder) : folder_(std::move(folder)) {
  // An empty text means success.
  const std::string error = session_.LinkModule({PluginStart, PluginEnd, PluginMessage},
                                                kavel::BuildFolder() / "plugins/kavel");
  Require(error.empty(), error);
  std::filesystem::create_directories(folder_);
  Show(host::BaseDocument::Alloc());
}

// Walks the top level only, so an object inside a group is not found. Of several with the same
// name the first one counts.
host::BaseObject& Studio::Object(const std::string& name) const {
  host::BaseObject* object = Document().GetFirstObject();
  while (object != nullptr && object->GetName().Utf8() != name) object = object->GetNext();
  Require(object != nullptr, "The scene has no \"" + name + "\".");
  return *object;
}

void Studio::Show(host::Owned<host::BaseDocument> document) const {
  // Has to come before View(), which looks in the active document.
  host::SetActiveDocument(host::InsertDocument(std::move(document)));
  View().SetFrame(host::ViewFrame{0, 0, 1600, 900});
  Wait();
}

void Studio::Wait() const {
  host::EventAdd();
  host::RunFor(1000);
  host::RunUntilIdle();
}

void Studio::Edit(host::BaseList2D& node, std::int32_t id, const host::GeData& value) const {
  Require(host::EditParameter(Document(), node, id, value),
          node.GetName().Utf8() + " refuses the parameter " + std::to_string(id) + ".");
  Wait();
}

void Studio::Select(host::BaseObject* object) const {
  Document().SetActiveObject(object);
  Wait();
}

void Studio::LookFrom(const Viewpoint& viewpoint) const {
  const host::Vector forward = Normalized(viewpoint.target - viewpoint.eye);
  // Looking along +z gives +x here and +y for the third axis. A viewpoint straight above or below
  // its target has no such cross product.
  const host::Vector right = Normalized(Cross({0, 1, 0}, forward));
  host::BaseObject& camera = View().GetEditorCamera();
  camera.SetMl({viewpoint.eye, right, Cross(forward, right), forward});
  camera.SetParameter(host::CAMERA_FOCUS, viewpoint.focal_length);
  // Without a scene camera the view uses the editor camera that was just set.
  View().SetSceneCamera(nullptr);
  Wait();
}

void Studio::SaveView(const std::string& name) const {
  Save(host::PaintView(View()).get(), name);
}

void Studio::SaveWindow(const host::WindowDriver& window, const std::string& name) const {
  Announce(window.SavePicture(File(name)), name);
}

// A null picture counts as a failed save, so SaveView can pass on what it gets.
void Studio::Save(const host::BaseBitmap* picture, const std::string& name) const {
  Announce(picture != nullptr && picture->Save(File(name), host::ImageFormat::kPng), name);
}

void Studio::Announce(bool saved, const std::string& name) const {
  Require(saved, "The picture " + File(name).string() + " cannot be written.");
  Say("  -> " + File(name).string());
}

}  // namespace show
