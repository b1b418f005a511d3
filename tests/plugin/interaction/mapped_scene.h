// The fixture for scenes with receivers, and what it can tell about their mapping.
#pragma once

#include <algorithm>
#include <vector>

#include "host/system/console.h"
#include "host/viewport/view.h"
#include "plugin/base/preference_store.h"
#include "plugin/base/scene_walk.h"
#include "plugin/interaction/map_cameras.h"
#include "tests/support/projector_scene.h"

namespace kavel {

using Objects = std::vector<const host::BaseObject*>;

class MappedScene : public ProjectorScene {
 protected:
  // With a small matrix, so that its card is quick to draw.
  host::BaseObject& AddProjector(std::int32_t width = 320, std::int32_t height = 180) {
    host::BaseObject& projector = AddCustom();
    Edit(projector, CUSTOM_MATRIX_WIDTH, width);
    Edit(projector, CUSTOM_MATRIX_HEIGHT, height);
    return projector;
  }

  host::BaseObject& AddBox(const host::Vector& middle,
                           const host::Vector& size = host::Vector(20)) {
    host::BaseObject& box = *document_->InsertObject(host::BaseObject::Alloc(host::Ocube));
    box.SetParameter(host::CUBE_SIZE, size);
    box.SetRelPos(middle);
    Settle();
    return box;
  }

  void Select(host::BaseObject* object) {
    document_->SetActiveObject(object);
    Settle();
  }

  static void Prefer(PreferenceId id, const host::GeData& value) {
    EditPreferences([&](host::BaseContainer& data) { data.SetData(id, value); });
    Settle();
  }

  host::BaseDraw& View() const { return *document_->GetActiveBaseDraw(); }

  // The projector behind each of the object's map tags, sorted; null for a tag without a camera.
  static Objects ProjectorsOn(const host::BaseObject& object) {
    Objects projectors;
    for (const host::BaseTag* tag = object.GetFirstTag(); tag != nullptr; tag = tag->GetNext()) {
      if (!HasMappingMark(*tag)) continue;
      const auto* camera = static_cast<const host::BaseObject*>(
          tag->Data().GetLink(host::TEXTURETAG_CAMERA, object.GetDocument()));
      projectors.push_back(camera == nullptr ? nullptr : camera->GetUp());
    }
    std::ranges::sort(projectors);
    return projectors;
  }

  // Map cameras and map tags.
  int CountMarked() const {
    int count = 0;
    for (const host::BaseObject& object : SceneWalk(*document_)) {
      count += HasMappingMark(object) + static_cast<int>(ProjectorsOn(object).size());
    }
    return count;
  }

  // An evaluation must raise no event of its own and change nothing.
  void ExpectRest() const {
    const auto counts = [&] {
      return document_->GetHDirty(host::HDIRTYFLAGS_OBJECT | host::HDIRTYFLAGS_OBJECT_MATRIX |
                                  host::HDIRTYFLAGS_OBJECT_HIERARCHY | host::HDIRTYFLAGS_MATERIAL);
    };
    const std::uint32_t before = counts();
    const int events = host::GetLoopState().events_raised;
    Settle();
    EXPECT_EQ(counts(), before);
    EXPECT_EQ(host::GetLoopState().events_raised, events + 1);
  }

  static std::ptrdiff_t CountPrinted(std::string_view start) {
    return std::ranges::count_if(host::ConsoleLines(), [&](const host::ConsoleLine& line) {
      return line.text.starts_with(start);
    });
  }
};

}  // namespace kavel
