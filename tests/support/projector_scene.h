// The fixture for tests of the whole module: a running host with one active document, the sample
// catalogue, and the things a user does to projectors. It fails the test when anything leaks.
#pragma once

#include <gtest/gtest.h>

#include <array>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/base/build_folders.h"
#include "host/driver/edits.h"
#include "host/driver/session.h"
#include "host/loop/events.h"
#include "host/system/answers.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/scene_walk.h"
#include "plugin/projector/projector.h"

namespace kavel {

class ProjectorScene : public ::testing::Test {
 protected:
  ProjectorScene() {
    EXPECT_EQ(session_.LinkModule({PluginStart, PluginEnd, PluginMessage},
                                  BuildFolder() / "plugins/kavel"),
              "");
    document_ = host::InsertDocument(host::BaseDocument::Alloc());
    host::SetActiveDocument(document_);
  }
  ~ProjectorScene() override { EXPECT_EQ(session_.End(), (std::map<std::string, int>{})); }

  // Evaluates, and lets every delayed job run.
  static void Settle() {
    host::EventAdd();
    host::RunFor(1000);
    host::RunUntilIdle();
  }

  // A new projector at the origin, aiming along +z; not selected.
  host::BaseObject& AddCustom(host::BaseObject* parent = nullptr) {
    host::BaseObject& projector =
        *document_->InsertObject(host::BaseObject::Alloc(kProjectorObject), parent);
    Settle();
    return projector;
  }

  // The same of the catalogue: AddModel("H20", "NG-14"). Without a lens it has its default one.
  host::BaseObject& AddModel(std::string_view model, std::string_view lens = {},
                             host::BaseObject* parent = nullptr) {
    host::BaseObject& projector =
        *document_->InsertObject(host::BaseObject::Alloc(kProjectorObject), parent);
    host::BaseContainer& data = *projector.GetDataInstance();
    const host::BaseContainer before = data;
    Set(data, PROJECTOR_KIND, ProjectorKind::kDatabase);
    Set(data, PROJECTOR_MODEL, ModelId(model));
    Set(data, PROJECTOR_BRAND, GetProjectorDatabase()->FindProjector(ModelId(model))->IdBrand);
    Set(data, PROJECTOR_LENS, lens.empty() ? 0 : LensId(lens));
    projector.Message(MSG_PROJECTOR_RECONFIGURED, const_cast<host::BaseContainer*>(&before));
    Settle();
    return projector;
  }

  // As in the attribute manager: one undo step, with all that follows.
  template <class T>
  void Edit(host::BaseObject& object, const Param<T>& param, const std::type_identity_t<T>& value) {
    EXPECT_TRUE(host::EditParameter(*document_, object, param.id, ParamTraits<T>::Write(value)));
    Settle();
  }

  // Chooses a mode in the calculation block and types its value: centimetres, millimetres or lux.
  void Type(host::BaseObject& projector, CalcMode mode, double value) {
    const auto send = [&](const CalcBlockData& block) {
      host::EditParameter(*document_, projector, PROJECTOR_CALC_BLOCK.id,
                          host::MakeCustomData(PROJECTOR_CALC_BLOCK.type, block));
      Settle();
    };
    CalcBlockData block = *Get(projector.Data(), PROJECTOR_CALC_BLOCK);
    if (std::exchange(block.mode, mode) != mode) send(block);
    block = *Get(projector.Data(), PROJECTOR_CALC_BLOCK);
    constexpr std::array kInputs = {&CalcBlockData::sw_in_cm, &CalcBlockData::l_cm,
                                    &CalcBlockData::pixel_in_mm, &CalcBlockData::lux_in};
    block.*kInputs[ModeIndex(mode)] = value;
    send(block);
  }

  static ProjectorCone Cone(const host::BaseObject& projector) {
    return ReadGeneratorLightSource(&projector).value();
  }

  // The picture at the screen distance, in the world: top left, top right, bottom right, bottom
  // left.
  static std::array<host::Vector, 4> Corners(const ProjectorCone& cone) {
    const double width = cone.d_scr / cone.tr;
    const auto corner = [&](double right, double up) {
      return cone.world * host::Vector(-(cone.h + right) * width,
                                       (cone.v + up * cone.aspect) * width, -cone.d_scr);
    };
    return {corner(-0.5, 0.5), corner(0.5, 0.5), corner(0.5, -0.5), corner(-0.5, -0.5)};
  }

  // The middle of the body, in a rig that of the first machine. Nullopt for an inactive projector.
  static std::optional<host::Vector> BodyPlace(const host::BaseObject& projector) {
    for (const host::BaseObject& part : SceneWalk(projector.GetCache())) {
      if (part.GetName().Contains("Body")) return part.GetMg() * part.GetMp();
    }
    return std::nullopt;
  }

  // By the end of their label or reference in data/catalogue.
  static std::int32_t ModelId(std::string_view name) {
    return Named(GetProjectorDatabase()->Projectors(), name).IdProjector;
  }
  static std::int32_t LensId(std::string_view name) {
    return Named(GetProjectorDatabase()->Lenses(), name).IdLens;
  }

  host::Session session_;
  host::BaseDocument* document_ = nullptr;

 private:
  template <class Row>
  static Row Named(const std::vector<Row>& rows, std::string_view name) {
    for (const Row& row : rows) {
      if (row.Label.ends_with(name) || row.Ref.ends_with(name)) return row;
    }
    throw std::invalid_argument("The sample catalogue has no " + std::string(name));
  }
};

}  // namespace kavel
