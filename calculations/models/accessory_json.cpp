/*
 * Shows what the plugin mounts on the scratch projector. The choices of a case are set in a
 * parameter container, PartsOf has the plugin resolve them against the catalogue, and the parts
 * and clashes found become JSON. To try another accessory, ResolveAccessories changes the
 * container and resolves it afresh.
 */
#include "calculations/models/accessory_json.h"

#include <set>

#include "engine/placement/choice_ids.h"
#include "plugin/projector/parameters/choices.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/upkeep/accessory_clashes.h"

namespace kavel {
namespace {

host::BaseContainer ParametersOf(const ScratchDatabase& scratch) {
  host::BaseContainer data;
  Set(data, PROJECTOR_MODEL, scratch.projector_id);
  Set(data, PROJECTOR_LENS, scratch.lens_id);
  return data;
}

ProjectorSettings PartsOf(const ScratchDatabase& scratch, const host::BaseContainer& data) {
  ProjectorSettings settings;
  settings.FromDatabase = true;
  // Skips the meshes, as the JSON holds just ids, labels, flags and conflicts.
  ReadModelParts(*scratch.database, ReadProjectorChoices(data), settings, /*load_meshes=*/false);
  return settings;
}

Json AccessoryConflictJson(const ModelPart& part) {
  return {
      {"id_accessory", part.IdAccessory}, {"label", part.Label}, {"conflict", part.ConflictType}};
}

void AppendClashes(Json& clashing, const host::BaseContainer& data,
                   const ProjectorSettings& settings, bool frames) {
  // `frames` picks one half of the selection. The frame stays selected while accessories are
  // tried, so without the filter its clash would be listed again for each of them.
  for (const ClashingAccessory& clash : SelectedAccessories(data, &settings)) {
    if (clash.IsFrame != frames) continue;
    clashing.push_back(
        {{"id_accessory", clash.IdAccessory}, {"is_frame", clash.IsFrame}, {"label", clash.Label}});
  }
}

}  // namespace

Json ListAccessoryChoices(const ProjectorDatabase& database, std::int32_t projector,
                          std::int32_t lens, bool frames) {
  Json choices = Json::array();
  for (const AccessoryChoice& choice :
       DescribeAccessoryConflicts(database, projector, lens, frames)) {
    choices.push_back({{"id_accessory", DatabaseIdFromChoiceId(choice.Value)},
                       {"value", choice.Value},
                       {"is_frame", frames},
                       {"name", choice.Name}});
  }
  return choices;
}

Json ResolveAccessories(const ScratchDatabase& scratch, std::int32_t frame_choice,
                        std::span<const std::int32_t> hand_ids) {
  host::BaseContainer data = ParametersOf(scratch);
  Set(data, PROJECTOR_FRAME_CHOICE, frame_choice);
  // Resolved before any accessory is chosen; the frame and the caps in the result come from here.
  const ProjectorSettings bare = PartsOf(scratch, data);

  Json caps = Json::array();
  for (const ModelPart& cap : bare.Caps) caps.push_back(AccessoryConflictJson(cap));
  Json clashing = Json::array();
  AppendClashes(clashing, data, bare, /*frames=*/true);

  Json hand = Json::array();
  std::set<std::int32_t> tried;
  for (const std::int32_t id : hand_ids) {
    // Takes each positive id once: the list 7, 0, 7, 9 tries 7 and then 9.
    if (id <= 0 || !tried.insert(id).second) continue;
    // Overwrites the previous accessory, while the frame choice in the same container stays.
    Set(data, PROJECTOR_ACCESSORY_CHOICE, ChoiceIdFromDatabaseId(id));
    const ProjectorSettings equipped = PartsOf(scratch, data);
    // An id that resolves to no accessory is left out of both lists.
    if (!equipped.HasHandAccessory) continue;
    hand.push_back(AccessoryConflictJson(equipped.HandAccessory));
    AppendClashes(clashing, data, equipped, /*frames=*/false);
  }

  return {{"frame_is_custom", EffectiveFrameChoice(data) == kCustomFrameChoice},
          {"frame",
           {{"valid", bare.HasFrame},
            {"id_accessory", bare.FrameIdAccessory},
            {"label", bare.FrameLabel},
            {"conflict", bare.FrameConflictType}}},
          {"caps", caps},
          {"hand", hand},
          {"clashing", clashing},
          {"frame_choice", frame_choice}};
}

bool AccessoryConflictBlocks(const ScratchDatabase& scratch) {
  // Looks at all caps together, so it answers for one accessory only if that is the model's sole
  // cap, as in ConflictBlocks.
  return PartsOf(scratch, ParametersOf(scratch)).Caps.empty();
}

}  // namespace kavel
