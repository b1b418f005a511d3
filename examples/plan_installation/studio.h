// The running application, as the steps of the show use it: one document, one view, and a folder
// for what they produce. Every failure throws std::runtime_error.
#pragma once

#include <filesystem>
#include <string>

#include "host/attributes/attribute_manager.h"
#include "host/driver/edits.h"
#include "host/driver/session.h"
#include "host/driver/window_driver.h"
#include "host/pictures/bitmap.h"
#include "host/viewport/view.h"
#include "plugin/projector/projector.h"

namespace show {

// Tells the reader what happens.
void Say(const std::string& text);
void Require(bool condition, const std::string& failure);
std::string Metres(double centimetres);

// A place to look from.
struct Viewpoint {
  host::Vector eye;
  host::Vector target;
  double focal_length = 36;  // mm
};

class Studio {
 public:
  // Starts the host with the module, and opens an empty document.
  explicit Studio(std::filesystem::path folder);

  host::BaseDocument& Document() const { return *host::GetActiveDocument(); }
  host::BaseDraw& View() const { return *Document().GetActiveBaseDraw(); }
  host::BaseObject& Object(const std::string& name) const;
  std::filesystem::path File(const std::string& name) const { return folder_ / name; }

  // Makes it the active document.
  void Show(host::Owned<host::BaseDocument> document) const;
  // Lets the application catch up, as it does between two actions of the user.
  void Wait() const;

  // Types a value into the attribute manager.
  void Edit(host::BaseList2D& node, std::int32_t id, const host::GeData& value) const;
  // Null selects nothing.
  void Select(host::BaseObject* object) const;
  void LookFrom(const Viewpoint& viewpoint) const;

  void SaveView(const std::string& name) const;
  void SaveWindow(const host::WindowDriver& window, const std::string& name) const;
  void Save(const host::BaseBitmap* picture, const std::string& name) const;

 private:
  void Announce(bool saved, const std::string& name) const;

  std::filesystem::path folder_;
  host::Session session_;
};

}  // namespace show
