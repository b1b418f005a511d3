#include "plugin/report/plan_hash.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "engine/base/change_hash.h"
#include "engine/report/tables.h"
#include "host/scene/light.h"
#include "plugin/base/part_objects.h"
#include "plugin/base/scene_walk.h"
#include "plugin/base/visible_meshes.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

// What renders show of these is no mesh.
constexpr std::int32_t kShownWithoutMesh[] = {
    host::Olight,       host::Oredshiftlight, host::Ofloor,     host::Osky,
    host::Oenvironment, host::Oforeground,    host::Obackground};

std::uint64_t HashTables(const ReportScene& scene) {
  ChangeHash hash;
  const auto mix_texts = [&](const std::vector<ReportCell>& cells) {
    for (const ReportCell& cell : cells) {
      hash.Mix(std::hash<std::string>()(cell.text)).Mix(cell.red);
    }
  };
  for (int source = 0; source < kTableSourceCount; ++source) {
    const ReportTable table = FillReportTable(TableSource{source}, scene);
    for (const ReportRow& row : table.rows) mix_texts(row.cells);
    mix_texts(table.notes);
  }
  return hash.Value();
}

// Rounded, so that neither a change that was taken back by hand nor the rounding errors of a
// repeated calculation count. Figures with few digits lie far from where it rounds up.
void MixPoint(ChangeHash& hash, const host::Vector& point) {
  constexpr double kStepsPerCentimetre = 100;
  constexpr double kOffRoundFigures = 0.618;
  for (const double x : {point.x, point.y, point.z}) {
    hash.Mix(std::floor(x * kStepsPerCentimetre + kOffRoundFigures));
  }
}

// Whatever the order of the entries.
std::uint64_t HashSettings(const host::BaseContainer& settings,
                           const host::BaseDocument& document) {
  std::uint64_t sum = 0;
  for (const auto& [id, value] : settings.Entries()) {
    const host::Vector figures = value.GetVector(host::Vector(value.GetFloat()));
    ChangeHash hash;
    hash.Mix(id).Mix(figures.x).Mix(figures.y).Mix(figures.z);
    hash.Mix(HashObjectIdentity(value.GetLink().GetLink(&document)));
    if (const host::BaseContainer* inner = value.GetContainer()) {
      hash.Mix(HashSettings(*inner, document));
    }
    sum += hash.Value();
  }
  return sum;
}

std::uint64_t HashWithoutMesh(const host::BaseObject& object, const host::BaseDocument& document) {
  constexpr double kReach = 100;  // cm, at which a turn counts like a move
  ChangeHash hash;
  hash.Mix(HashObjectIdentity(&object));
  const host::Matrix world = object.GetMg();
  MixPoint(hash, world.off);
  for (const host::Vector& axis : {world.v1, world.v2, world.v3}) MixPoint(hash, axis * kReach);
  return hash.Mix(HashSettings(object.Data(), document)).Value();
}

std::uint64_t HashMesh(const VisibleMesh& mesh) {
  ChangeHash hash;
  hash.Mix(HashObjectIdentity(&SourceOf(*mesh.object)));
  for (const host::Vector& point : mesh.points) MixPoint(hash, mesh.world * point);
  for (const auto& [a, b, c, d] : mesh.polygons) hash.Mix(a).Mix(b).Mix(c).Mix(d);
  return hash.Value();
}

// The projectors that were selected last have one in front of the lens.
bool IsGateBox(const VisibleMesh& mesh) {
  const host::BaseObject* generator = mesh.object->GetUpOrGenerator();
  return generator != nullptr && generator->GetType() == kOpenBoxObject;
}

}  // namespace

std::uint64_t HashPlan(const host::BaseDocument& document, const ReportScene& scene) {
  std::uint64_t shown = 0;  // a sum, which does not depend on the order
  for (const host::BaseObject& object : SceneWalk(document)) {
    if (std::ranges::count(kShownWithoutMesh, object.GetType()) > 0 && object.GetDeformMode() &&
        IsShownInRenders(object)) {
      shown += HashWithoutMesh(object, document);
    }
  }
  ForEachVisibleMesh(&document, {.in_renders = true, .with_sondes = true},
                     [&](const VisibleMesh& mesh) {
                       if (!IsGateBox(mesh)) shown += HashMesh(mesh);
                     });
  return ChangeHash().Mix(HashTables(scene)).Mix(shown).Value();
}

}  // namespace kavel
