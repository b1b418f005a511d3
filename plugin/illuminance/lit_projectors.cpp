/*
 * Lists the projectors that light the scene, each with its light source and luma beam, and hashes
 * the beams so that callers can tell when something has to be measured again.
 */
#include "plugin/illuminance/lit_projectors.h"

#include "plugin/projector/projector.h"

namespace kavel {

LumaBeamSource LumaBeamFromCone(const ProjectorCone& cone) {
  const ProjectorLightSource source = ProjectorLightSourceFromCone(cone);
  return {source, MakeLumaBeam(source)};
}

LitProjectors CollectLitProjectorSources(const host::BaseDocument* document) {
  LitProjectors lit;
  for (const host::BaseObject* projector : CollectSceneProjectors(document)) {
    if (const std::optional<ProjectorCone> cone = GatherActiveProjectorSource(projector)) {
      const auto [source, beam] = LumaBeamFromCone(*cone);
      // The three pushes stay together, since HashBeam reads objects and beams by the same index.
      lit.objects.push_back(projector);
      lit.sources.push_back(source);
      lit.beam_set.beams.push_back(beam);
    }
  }
  return lit;
}

ChangeHash HashBeam(const LitProjectors& projectors, std::size_t index) {
  // The address is mixed in so that two projectors with equal beams do not share a hash.
  return ChangeHash()
      .MixAddress(projectors.objects[index])
      .Mix(HashLumaBeam(projectors.beam_set.beams[index]));
}

std::uint64_t HashBeams(const LitProjectors& projectors) {
  ChangeHash hash;
  for (std::size_t i = 0; i < projectors.objects.size(); ++i) {
    hash.Mix(HashBeam(projectors, i).Value());
  }
  return hash.Value();
}

}  // namespace kavel
