// The fixture for looking into what projectors build.
#pragma once

#include <string>
#include <vector>

#include "host/scene/light.h"
#include "plugin/base/preference_ids.h"
#include "plugin/base/preference_store.h"
#include "plugin/base/scene_walk.h"
#include "tests/support/projector_scene.h"

namespace kavel {

using Names = std::vector<std::string>;

class BuiltScene : public ProjectorScene {
 protected:
  // Without the rules of an edit.
  template <class T>
  static void Store(host::BaseObject& object, const Param<T>& param,
                    const std::type_identity_t<T>& value) {
    Set(*object.GetDataInstance(), param, value);
    object.SetDirty(host::DIRTYFLAGS_DATA);
  }

  // Projectors then build their lights and gates instead of being camera-mapped.
  static void UseLights() {
    EditPreferences([](host::BaseContainer& data) { data.SetData(PREFS_CAMERA_MAPPING, false); });
  }

  // Under camera mapping, a selected projector of up to four machines then keeps its lights.
  void KeepLightsOf(host::BaseObject& projector) {
    EditPreferences([](host::BaseContainer& data) { data.SetData(PREFS_LIGHT_KEEPER_COUNT, 4); });
    document_->SetActiveObject(&projector);
    Settle();
  }

  static Names ChildrenOf(const host::BaseObject* parent) {
    Names names;
    for (auto* child = parent->GetDown(); child != nullptr; child = child->GetNext()) {
      names.push_back(child->GetName().Utf8());
    }
    return names;
  }

  // The first generated object of that name, or null.
  static host::BaseObject* Part(const host::BaseObject& projector, const host::String& name) {
    for (host::BaseObject& object : SceneWalk(projector.GetCache())) {
      if (object.GetName() == name) return &object;
    }
    return nullptr;
  }

  static int Builds(const host::BaseObject& projector) {
    return projector.GetEvaluationLog().builds;
  }

  host::BaseObject& AddWall(double distance) {
    host::BaseObject& wall = *document_->InsertObject(host::BaseObject::Alloc(host::Ocube));
    wall.SetParameter(host::CUBE_SIZE, host::Vector(3000, 3000, 2));
    wall.SetRelPos({0, 0, distance + 1});
    return wall;
  }
};

}  // namespace kavel
