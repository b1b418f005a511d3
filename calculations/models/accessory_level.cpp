// Level L7: frames, accessories and the faces that share a material.
#include <algorithm>
#include <stdexcept>
#include <vector>

#include "calculations/calculation.h"
#include "calculations/levels.h"
#include "calculations/models/accessory_fixture.h"
#include "calculations/models/accessory_json.h"
#include "calculations/models/accessory_sweep.h"
#include "engine/catalogue/accessories.h"
#include "engine/catalogue/materials.h"
#include "engine/catalogue/stack_frames.h"

namespace kavel {
namespace {

// An id on the case's side; it has to be translated before the catalogue is asked for it.
constexpr std::int32_t kProbeId = 1;

// The elements of an array, the values of an object, or the value itself; none for null.
std::vector<std::int32_t> IntListFromJson(const Json& values) {
  std::vector<std::int32_t> list;
  for (const Json& value : values) list.push_back(JsonInteger(value));
  return list;
}

// Wraps a single accessory in an array, as the fixture walks a list of links.
AccessoryFixture FixtureWithProbe(const std::string& type_label, std::int32_t conflict) {
  return BuildParityL7Fixture(Json::array({{{"id_accessory", kProbeId},
                                            {"label", "Probe"},
                                            {"ref", "P1"},
                                            {"type_label", type_label},
                                            {"conflict", conflict}}}));
}

// A case's "links" as a catalogue, and its other ids as that catalogue knows them.
struct LinkedCase {
  // Works on a copy of the input, so that the case itself keeps its own ids. "links" is required;
  // the other members are translated if present.
  explicit LinkedCase(const Json& given)
      : fixture(BuildParityL7Fixture(given.at("links"))), input(given) {
    if (input.contains("frame_choice")) {
      // A menu value and not a plain id, hence Choice() and not Accessory().
      input["frame_choice"] = fixture.to_database.Choice(JsonIntegerAt(input, "frame_choice"));
    }
    // operator[] adds a missing "hand_ids" as null, over which the loop does nothing, and which
    // IntListFromJson later turns into an empty list.
    for (Json& id : input["hand_ids"]) id = fixture.to_database.Accessory(JsonInteger(id));
  }

  AccessoryFixture fixture;
  Json input;
};

void TranslateIds(Json& result, const AccessoryIdMap& ids) {
  // Also ends the recursion: items() of a string or a boolean yields that value itself, so without
  // this line the call would repeat forever.
  if (!result.is_structured()) return;
  // Goes by key: with the map to_case, {"id_accessory": 900005} becomes 5 if the accessory is
  // unknown. Integers under other keys, and those directly in an array, are left alone.
  for (const auto& [key, value] : result.items()) {
    if (!value.is_number_integer()) {
      TranslateIds(value, ids);
    } else if (key == "id_accessory") {
      value = ids.Accessory(JsonInteger(value));
    } else if (key == "value" || key == "frame_choice") {
      value = ids.Choice(JsonInteger(value));
    }
  }
}

Json FrameChoiceInForce(const Json& input) {
  const std::int32_t stored = JsonIntegerAt(input, "stored_choice");
  return {{"choice",
           ResolveStackFrameChoice(stored, input.value("legacy_custom_frame_enabled", false))}};
}

Json ConflictBlocks(const Json& input) {
  // The probe is the model's only accessory; labelled as a cap, it leaves the model without one if
  // its conflict blocks it.
  const AccessoryFixture fixture = FixtureWithProbe("Cap", JsonIntegerAt(input, "conflict"));
  return {{"blocks", AccessoryConflictBlocks(fixture.scratch)}};
}

Json IsAutomatic(const Json& input) {
  const AccessoryFixture fixture = FixtureWithProbe(JsonTextAt(input, "type_label"), kNoConflict);
  const ProjectorDatabase& database = *fixture.scratch.database;
  const AccessoryRow* probe = database.FindAccessory(fixture.to_database.Accessory(kProbeId));
  if (probe == nullptr) throw std::runtime_error("probe accessory missing");
  return {{"automatic", IsAutomaticAccessoryType(database, *probe)}};
}

Json Choices(const Json& input) {
  const LinkedCase linked(input);
  // Bound by position to the members of ScratchDatabase, so their order there matters.
  const auto& [database, projector, lens] = linked.fixture.scratch;
  Json choices = ListAccessoryChoices(*database, projector, lens, JsonFlagAt(input, "frames"));
  // Undoes the fixture's ids, so the answer can be compared with one that knows only the case's.
  TranslateIds(choices, linked.fixture.to_case);
  return {{"choices", choices}};
}

Json Resolve(const Json& input) {
  const LinkedCase linked(input);
  // Takes the choices from linked.input, whose ids are the catalogue's; those in `input` would
  // select other accessories or none.
  Json resolved =
      ResolveAccessories(linked.fixture.scratch, JsonIntegerAt(linked.input, "frame_choice"),
                         IntListFromJson(linked.input.at("hand_ids")));
  TranslateIds(resolved, linked.fixture.to_case);
  return resolved;
}

Json WatchLens(const Json& input) {
  // One watch is carried through all steps, so each answer depends on the steps before it and
  // their order matters.
  LensWatch watch;
  Json remove = Json::array();
  for (const Json& step : input.at("steps")) {
    const std::int32_t projector = JsonIntegerAt(step, "projector_ref");
    const std::int32_t lens = JsonIntegerAt(step, "lens_ref");
    remove.push_back(
        WatchLensForClashingAccessories(watch, projector, lens, JsonFlagAt(step, "any_clashing")));
  }
  return {{"remove", remove}, {"watch", {watch.IdProjector, watch.IdLens}}};
}

MaterialSlot SlotFromJson(const Json& zone) {
  // Only "slot_index" is required; the other members fall back to an empty, zero or false value.
  return {.SlotIndex = JsonIntegerAt(zone, "slot_index"),
          .SlotName = zone.value("slot_name", ""),
          .IdPbrMaterialRest = JsonIntegerOr(zone, "id_pbr_material_rest", 0),
          .IdPbrMaterialOn = JsonIntegerOr(zone, "id_pbr_material_on", 0),
          .Applied = zone.value("applied", false)};
}

ModelMesh FacesFromJson(const Json& input) {
  const std::size_t count = ListSize(JsonIntegerAt(input, "face_count"));
  ModelMesh mesh;
  // Read before the faces because its size caps their number: with 3 materials, a face_count of
  // 1000000 gives 4 faces, still one more than the list covers.
  mesh.faceMaterials = IntListFromJson(input.at("face_materials"));
  // Any count beyond the list of materials gives the same result, so a huge one is not allocated.
  mesh.faces.resize(std::min(count, mesh.faceMaterials.size() + 1), {0, 0, 0, -1});
  return mesh;
}

Json FaceGroupsFromResolution(const Json& input) {
  MaterialResolution resolution;
  for (const Json& zone : input.at("part").at("zones")) {
    resolution.Slots.push_back(SlotFromJson(zone));
  }
  Json groups = Json::array();
  for (const FaceGroup& group : GroupFacesBySlot(resolution, FacesFromJson(input))) {
    groups.push_back({{"slot_index", group.SlotIndex},
                      {"slot_name", group.SlotName},
                      {"id_pbr_material_rest", group.IdPbrMaterialRest},
                      {"id_pbr_material_on", group.IdPbrMaterialOn},
                      {"faces", group.FaceIndices}});
  }
  return {{"groups", groups}};
}

Json FaceGroupMaterialId(const Json& input) {
  const Json& given = input.at("group");
  // Name and faces stay unset, as only the slot index and the two material ids are taken from the
  // case.
  FaceGroup group;
  group.SlotIndex = JsonIntegerOr(given, "slot_index", 0);
  group.IdPbrMaterialRest = JsonIntegerOr(given, "id_pbr_material_rest", 0);
  group.IdPbrMaterialOn = JsonIntegerOr(given, "id_pbr_material_on", 0);
  return {{"id_pbr_material", PickSlotMaterialId(group, JsonFlagAt(input, "projecting"))}};
}

}  // namespace

Json ParityLevelL7(const std::string& name, const Json& input) {
  // Refused before the lookup, so that the message gives the reason instead of calling the name
  // unknown.
  if (name == "FaceGroupOfEachFace" || name == "ListAddableAccessories") {
    throw std::runtime_error(name +
                             ": no C4D counterpart (Blender's list of hand-added accessories, "
                             "Blender's material slots)");
  }
  // "DbScan" is the one entry that ignores the input.
  static constexpr Calculation kCalculations[] = {
      {"ResolveStackFrameChoice", FrameChoiceInForce},
      {"AccessoryConflictBlocks", ConflictBlocks},
      {"IsAutomaticAccessoryType", IsAutomatic},
      {"ListAccessoryChoices", Choices},
      {"ResolveAccessories", Resolve},
      {"WatchLensForClashingAccessories", WatchLens},
      {"FaceGroupsFromResolution", FaceGroupsFromResolution},
      {"FaceGroupMaterialId", FaceGroupMaterialId},
      {"DbScan", [](const Json&) { return SweepAccessories(); }},
  };
  return Calculate(kCalculations, "unknown L7 function: ", name, input);
}

}  // namespace kavel
