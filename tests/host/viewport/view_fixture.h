// A document with one small view that looks along z, and an object that draws what the test
// specifies. The fixture checks every test for leaked host objects.
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <string>

#include "host/driver/session.h"
#include "host/plugins/registration.h"
#include "host/scene/document.h"
#include "host/system/faults.h"
#include "host/viewport/redraw.h"
#include "host/viewport/view_list.h"

namespace host {

// The registration in ViewTest and the allocation in AddSketch must use the same number, since
// Alloc finds the plugin by it.
inline constexpr std::int32_t kSketch = 1900101;

class Sketch : public ObjectData {
 public:
  using Drawing = std::function<void(BaseObject& object, DrawPass pass, BaseDraw& view,
                                     const BaseDrawHelp& help)>;

  DrawResult Draw(BaseObject& object, DrawPass pass, BaseDraw& view,
                  const BaseDrawHelp& help) override {
    if (drawing) drawing(object, pass, view, help);
    return DrawResult::kOk;
  }
  // The view asks here for the camera to look through. A null camera is still an answer, and the
  // view then falls back to its editor camera.
  bool Message(BaseList2D&, std::int32_t type, void* data) override {
    if (type == MSG_REAL_CAMERA) static_cast<RealCamera*>(data)->camera = camera;
    return true;
  }

  Drawing drawing;
  BaseObject* camera = nullptr;
};

class ViewTest : public ::testing::Test {
 protected:
  // Needs a running host: session_ is the first member, so it exists before this body registers
  // the plugin and opens a document.
  ViewTest() {
    RegisterObjectPlugin(
        {.id = kSketch, .name = "Sketch", .flags = PLUGINFLAG_HIDE, .allocate = [] {
           return std::make_unique<Sketch>();
         }});
    document_ = InsertDocument(BaseDocument::Alloc());
    SetActiveDocument(document_);
    view_ = document_->GetActiveBaseDraw();
    view_->SetFrame(ViewFrame{0, 0, 20, 10});
    view_->GetEditorCamera().SetMl({{0, 0, -100}});
  }
  // End reports what is still allocated as counts by name, so a test without leaks leaves an empty
  // map.
  ~ViewTest() override { EXPECT_EQ(session_.End(), (std::map<std::string, int>{})); }

  // Appends to the document.
  BaseObject* Add(Owned<BaseObject> object) {
    // In an empty document last stays null, and the object becomes the first.
    BaseObject* last = document_->GetFirstObject();
    while (last != nullptr && last->GetNext() != nullptr) last = last->GetNext();
    return document_->InsertObject(std::move(object), nullptr, last);
  }
  BaseObject* AddSketch(Sketch::Drawing drawing) {
    BaseObject* object = Add(BaseObject::Alloc(kSketch));
    static_cast<Sketch*>(object->GetNodeData())->drawing = std::move(drawing);
    return object;
  }

  Session session_;
  BaseDocument* document_;
  BaseDraw* view_;
};

}  // namespace host
