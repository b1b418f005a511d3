/*
 * Runs each projector of the shared catalogue through a plan of frame and accessory choices and
 * records the outcome as JSON. SweepAccessories makes one plan per model and hands it to ScanLens
 * for lens 0 and then for the model's own lenses. ScanCombination writes a combination into a
 * fresh container and describes two records read from it: the complete model settings as "build"
 * and the optics alone as "stack". Both go through the same describing functions, which reduce
 * meshes to counts and checksums.
 */
#include "calculations/models/accessory_sweep.h"

#include <cstdint>
#include <numeric>
#include <span>
#include <stdexcept>
#include <utility>
#include <vector>

#include "calculations/catalogue_calculation.h"
#include "calculations/models/accessory_json.h"
#include "engine/placement/choice_ids.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/upkeep/accessory_clashes.h"
#include "plugin/projector/upkeep/needed_materials.h"

namespace kavel {
namespace {

// An accessory that no catalogue has.
constexpr std::int32_t kScanProbeAccessoryId = 987654;

// The two checksums weigh each element by its position, so that they notice a change of order.
double VertexChecksum(const MeshArrays& mesh) {
  double sum = 0;
  for (std::size_t i = 0; i < mesh.Points.size(); ++i) {
    const Vector3D& p = mesh.Points[i];
    // The weights run in cycles of 13, 7 and 11, so the point at index 7 has x times 1, y times 8
    // and z times 8. The same three weights return together after 1001 points. Each addition
    // rounds, so grouping the terms differently can change the last digits of the sum.
    sum += p.z * (i % 13 + 1) + (p.x * (i % 7 + 1) + p.y * (i % 11 + 1));
  }
  return sum;
}

double FaceChecksum(const MeshArrays& mesh) {
  double sum = 0;
  for (std::size_t i = 0; i < mesh.Polygons.size(); ++i) {
    const auto [a, b, c, d] = mesh.Polygons[i];
    // The factors 1, 3, 5 and 7 make the sum depend on which corner comes first: at index 0 the
    // face 0, 1, 2, 3 gives 34, and the same face started at its second corner, 1, 2, 3, 0, gives
    // 22. The 3.0, 5.0 and 7.0 also move the products from integers to doubles.
    sum += (a + 3.0 * b + 5.0 * c + 7.0 * d) * (i % 5 + 1);
  }
  return sum;
}

Json WithMesh(Json summary, const MeshArrays& mesh) {
  summary["np"] = mesh.Points.size();
  summary["nf"] = mesh.Polygons.size();
  summary["nuv"] = mesh.Uvw.size();
  summary["psum"] = VertexChecksum(mesh);
  summary["fsum"] = FaceChecksum(mesh);
  return summary;
}

// The mesh pointer is followed even when has_mesh is false, so a part without a mesh must still
// point to a MeshArrays. The same holds for FrameMesh in DescribeFrame.
Json DescribeModelPart(const ModelPart& part) {
  return WithMesh({{"id", part.IdAccessory},
                   {"label", part.Label},
                   {"conflict", part.ConflictType},
                   {"mat", part.IdPbrMaterial},
                   {"has_mesh", part.HasMesh}},
                  *part.Mesh);
}

Json DescribeFrame(const ProjectorSettings& record) {
  return WithMesh({{"has", record.HasFrame},
                   {"id", record.FrameIdAccessory},
                   {"label", record.FrameLabel},
                   {"type", record.FrameIdFrameType},
                   {"max_table", record.FrameStackMaxTableMount},
                   {"max_ceiling", record.FrameStackMaxCeilingMount},
                   {"pitch_m", record.FrameStackHeight},
                   {"weight", record.FrameWeight},
                   {"conflict", record.FrameConflictType},
                   {"mat", record.FrameMaterialId},
                   {"has_mesh", record.FrameHasMesh},
                   {"w", record.FrameSize.x},
                   {"h", record.FrameSize.y},
                   {"d", record.FrameSize.z}},
                  *record.FrameMesh);
}

Json DescribeMaterialZones(const std::vector<FaceGroup>& groups) {
  Json zones = Json::array();
  for (const FaceGroup& group : groups) {
    const std::vector<std::int32_t>& faces = group.FaceIndices;
    // The start value 0.0 makes the sum a double, so large face indices cannot overflow a 32-bit
    // integer. The last two members record which material the group shows in each projecting
    // state.
    zones.push_back({{"slot", group.SlotIndex},
                     {"rest", group.IdPbrMaterialRest},
                     {"on", group.IdPbrMaterialOn},
                     {"n", faces.size()},
                     {"sum", std::accumulate(faces.begin(), faces.end(), 0.0)},
                     {"now_rest", PickSlotMaterialId(group, /*projecting=*/false)},
                     {"now_lit", PickSlotMaterialId(group, /*projecting=*/true)}});
  }
  return zones;
}

Json DescribeScanSettings(const host::BaseContainer& data, const ProjectorSettings& record,
                          bool materials) {
  // "caps" and "clashing" start as empty arrays, so a record without either still shows both
  // members as lists.
  Json summary = {
      {"valid", record.FromDatabase},        {"lens", record.IdLens},
      {"frame", DescribeFrame(record)},      {"caps", Json::array()},
      {"has_hand", record.HasHandAccessory}, {"hand", DescribeModelPart(record.HandAccessory)},
      {"clashing", Json::array()},           {"stack_frame_choice", EffectiveFrameChoice(data)}};
  for (const ModelPart& cap : record.Caps) summary["caps"].push_back(DescribeModelPart(cap));
  for (const ClashingAccessory& clash : SelectedAccessories(data, &record)) {
    summary["clashing"].push_back({{"is_frame", clash.IsFrame}, {"label", clash.Label}});
  }
  // The face group pointers are followed only here, so a record described without materials may
  // lack them.
  if (materials) {
    summary["body_mat"] = record.BodyMaterialId;
    summary["lens_mat"] = record.LensMaterialId;
    summary["body_zones"] = DescribeMaterialZones(*record.BodyFaceGroups);
    summary["lens_zones"] = DescribeMaterialZones(*record.LensFaceGroups);
    summary["lens_on"] = MaterialsOfModel(record).lens_on;
  }
  return summary;
}

// The defaults mean no frame, no hand accessory and no material details, so a plan entry names
// just what differs from them.
struct Combination {
  std::int32_t frame = kNoFrameChoice;
  std::int32_t hand = 0;
  bool legacy = false;  // the custom-frame switch of older documents
  bool materials = false;
};

// Besides what the menus offer, it chooses caps, a frame as an accessory, and an unknown id.
std::vector<Combination> PlanCombinations(const ProjectorDatabase& database, std::int32_t model) {
  // Asks for the choices at lens 0. The plan is then reused for the other lenses, so each lens of
  // a model is tried with the same combinations.
  const auto offered = [&](bool frames) {
    std::vector<std::int32_t> values;
    for (const auto& choice : DescribeAccessoryConflicts(database, model, /*lens=*/0, frames)) {
      values.push_back(choice.Value);
    }
    return values;
  };
  std::vector<std::int32_t> frames = offered(true);
  std::vector<std::int32_t> hands = offered(false);
  // Puts an id in both lists, so that it is tried as a frame and as a hand accessory.
  const auto add_to_both = [&](std::int32_t id) {
    frames.push_back(ChoiceIdFromDatabaseId(id));
    hands.push_back(ChoiceIdFromDatabaseId(id));
  };
  for (const ProjectorAccessoryRow* link : database.ProjectorAccessoriesOf(model)) {
    const AccessoryRow* accessory = database.FindAccessory(link->IdAccessory);
    if (accessory != nullptr && IsAutomaticAccessoryType(database, *accessory)) {
      add_to_both(accessory->IdAccessory);
    }
  }
  // Must be worked out before the probe id is added, since after that the list is never empty.
  const bool has_frame_or_cap = !frames.empty();
  // Tries a frame in the accessory slot. If the menu offered no frames, the front entry is an
  // automatic accessory that the list already has, and it is tried twice.
  if (has_frame_or_cap) hands.push_back(frames.front());
  add_to_both(kScanProbeAccessoryId);

  std::vector<Combination> plan = {
      {.materials = true}, {.legacy = true}, {.frame = kCustomFrameChoice}};
  for (const std::int32_t frame : frames) plan.push_back({.frame = frame});
  for (const std::int32_t hand : hands) plan.push_back({.hand = hand});
  // The one entry that sets both slots. With 2 offered frames, 3 offered accessories and 1
  // automatic one, there are 4 frame entries and 6 hand entries, so the plan has 3 + 4 + 6 + 1 =
  // 14. A model with none of these gets 5, and the last entry is left out.
  if (has_frame_or_cap) plan.push_back({.frame = frames.front(), .hand = hands.front()});
  return plan;
}

Json ScanCombination(std::int32_t model, std::int32_t lens, const Combination& combination) {
  host::BaseContainer data;
  Set(data, PROJECTOR_KIND, ProjectorKind::kDatabase);
  Set(data, PROJECTOR_MODEL, model);
  Set(data, PROJECTOR_LENS, lens);
  Set(data, PROJECTOR_FRAME_CHOICE, combination.frame);
  Set(data, PROJECTOR_ACCESSORY_CHOICE, combination.hand);
  Set(data, PROJECTOR_LEGACY_CUSTOM_FRAME, combination.legacy);

  std::shared_ptr<const ProjectorSettings> whole = ReadModelSettings(data);
  // The record is dereferenced below, so a null result is replaced by the shared empty record.
  if (whole == nullptr) whole = SharedNone<ProjectorSettings>();
  ProjectorSettings figures;
  ReadDatabaseOptics(data, figures);
  figures.IdLens = 0;  // recorded sweeps name the resolved lens under "build" only
  return {{"frame_choice", combination.frame},
          {"hand_choice", combination.hand},
          {"legacy", combination.legacy},
          {"build", DescribeScanSettings(data, *whole, combination.materials)},
          {"stack", DescribeScanSettings(data, figures, /*materials=*/false)}};
}

Json ScanLens(const ProjectorDatabase& database, std::int32_t model, std::int32_t lens,
              std::span<const Combination> plan) {
  Json scan = {{"lens", lens},
               {"frame_list", ListAccessoryChoices(database, model, lens, /*frames=*/true)},
               {"hand_list", ListAccessoryChoices(database, model, lens, /*frames=*/false)}};
  for (const Combination& combination : plan) {
    scan["builds"].push_back(ScanCombination(model, lens, combination));
  }
  return scan;
}

}  // namespace

Json SweepAccessories() {
  const auto database = RequireSharedCatalogue("no shared database");
  Json models = Json::array();
  std::size_t combinations = 0;
  for (const ProjectorRow& row : database->Projectors()) {
    const std::int32_t model = row.IdProjector;
    const std::vector<Combination> plan = PlanCombinations(*database, model);
    Json lenses = Json::array({ScanLens(*database, model, /*lens=*/0, plan)});
    for (const LensRow* lens : database->LensesOfProjector(model)) {
      lenses.push_back(ScanLens(*database, model, lens->IdLens, plan));
    }
    // Has to come before the move of the lens list below. A model with 2 lenses and a plan of 14
    // adds 3 * 14 = 42, because lens 0 counts too.
    combinations += lenses.size() * plan.size();
    models.push_back({{"projector", model}, {"lenses", std::move(lenses)}});
  }
  return {{"models", std::move(models)}, {"combos", combinations}};
}

}  // namespace kavel
