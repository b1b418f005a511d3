/*
 * Derives choice lists, default lenses, throw ratios, accessory lists and model names from the
 * catalogue's rows. The functions keep no state of their own: lists are built afresh for the
 * caller, while FrameOf returns pointers to the catalogue's own rows. PreloadLensModels takes its
 * names from LensModelNamesOf and requests each model from the database, whose cache then holds
 * the loaded ones.
 */
#include "engine/catalogue/queries.h"

#include <algorithm>
#include <unordered_set>

#include "engine/catalogue/labels.h"
#include "engine/catalogue/materials.h"
#include "engine/catalogue/ratio_span.h"

namespace kavel {
namespace {

// The sort is stable, so rows with equal labels keep their table order. Labels are compared by
// character code, which puts "Zoom" before "alpha".
void SortByLabel(std::vector<LookupRow>& rows) {
  std::stable_sort(rows.begin(), rows.end(),
                   [](const LookupRow& a, const LookupRow& b) { return a.Label < b.Label; });
}

}  // namespace

std::string ProjectorDisplayName(const ProjectorRow& projector) {
  return LabelOr(projector.Label, projector.Ref, "Projector");
}

// The ISO rating wins if it is positive. Otherwise the ANSI rating is used, with an unknown -1
// raised to 0: ISO -1 and ANSI 5000 give 5000.
double NormalLumens(const ProjectorRow& projector) {
  if (projector.LumensNormalISO > 0) return projector.LumensNormalISO;
  return std::max(projector.LumensNormalANSI, 0.0);
}

std::vector<LookupRow> ProjectorCycle(const ProjectorDatabase& database, std::int32_t brand) {
  std::vector<LookupRow> choices;
  for (const ProjectorRow& row : database.Projectors()) {
    if (brand > 0 && row.IdBrand != brand) continue;
    choices.push_back({row.IdProjector, ProjectorDisplayName(row)});
  }
  SortByLabel(choices);
  return choices;
}

std::vector<LookupRow> Brands(const ProjectorDatabase& database) {
  std::vector<LookupRow> choices = database.Brands();
  SortByLabel(choices);
  return choices;
}

std::int32_t DefaultLensIdOf(const ProjectorDatabase& database, std::int32_t projector) {
  const RelationRow* relation = database.DefaultRelationOf(projector);
  // A default relation counts only if its lens row exists; otherwise the choice falls to the
  // best-ranked lens.
  if (relation != nullptr && database.FindLens(relation->IdLens) != nullptr) {
    return relation->IdLens;
  }
  const std::vector<const LensRow*> lenses = database.LensesOfProjector(projector);
  return lenses.empty() ? 0 : lenses.front()->IdLens;
}

// If the projector or the relation is not found, the result keeps the requested lens id and a
// throw ratio of 0, so check both flags before using the ratio.
LensThrowClamp ClampThrowRatioToLens(const ProjectorDatabase& database, std::int32_t projector,
                                     std::int32_t lens, double throw_ratio) {
  LensThrowClamp result;
  result.IdLens = lens;
  result.ProjectorFound = database.FindProjector(projector) != nullptr;
  if (!result.ProjectorFound) return result;
  const std::int32_t resolved = ResolveLensOfProjector(database, projector, lens);
  const RelationRow* relation = resolved > 0 ? database.FindRelation(projector, resolved) : nullptr;
  if (relation == nullptr) return result;
  result.RelationFound = true;
  result.IdLens = resolved;
  const RatioSpan span =
      OrderedRatioSpan(relation->CommercialRatioMin, relation->CommercialRatioMax);
  // For a range of 1.2 to 1.8, a ratio of 2.5 becomes 1.8 and a ratio of 0 becomes 1.2.
  // OrderedRatioSpan guarantees low <= high, which std::clamp requires.
  result.ThrowRatio = throw_ratio > 0 ? std::clamp(throw_ratio, span.low, span.high) : span.low;
  return result;
}

std::vector<AccessoryConflict> AccessoryConflictsOf(const ProjectorDatabase& database,
                                                    std::int32_t projector, std::int32_t lens) {
  std::vector<AccessoryConflict> result;
  if (projector <= 0) return result;
  for (const ProjectorAccessoryRow* row : database.ProjectorAccessoriesOf(projector)) {
    ConflictKind conflict = kNoConflict;
    // Conflicts are looked up only for the projector's own accessories and only when a lens is
    // given. The lens's accessories below are listed without a conflict.
    if (lens > 0) conflict = database.ConflictTypeOf(projector, lens, row->IdAccessory);
    result.push_back({row->IdAccessory, false, conflict});
  }
  if (lens <= 0) return result;
  for (const RelationAccessoryRow* row : database.RelationAccessoriesOf(projector, lens)) {
    result.push_back({row->IdAccessory, true, kNoConflict});
  }
  return result;
}

OfferedFrame FrameOf(const ProjectorDatabase& database, std::int32_t projector,
                     std::int32_t accessory) {
  if (projector <= 0 || accessory <= 0) return {};
  const auto offered = database.ProjectorAccessoriesOf(projector);
  // Only accessories listed for the projector itself count as offered; those that come with a lens
  // are not considered.
  if (std::none_of(offered.begin(), offered.end(),
                   [&](const auto* row) { return row->IdAccessory == accessory; })) {
    return {};
  }
  const OfferedFrame found = {database.FindAccessory(accessory),
                              database.AccessoryFrameOf(accessory)};
  return found.accessory != nullptr && found.frame != nullptr ? found : OfferedFrame{};
}

std::vector<std::string> LensModelNamesOf(const ProjectorDatabase& database, std::int32_t projector,
                                          std::int32_t except) {
  std::vector<std::string> names;
  if (projector <= 0) return names;
  std::unordered_set<std::string> seen;
  for (const LensRow* lens : database.LensesOfProjector(projector)) {
    // The exception goes by lens id, not by model, so a model that lens `except` shares with
    // another lens is still listed.
    if (lens->IdLens == except || lens->Model3DName.empty()) continue;
    // The set only detects repeats; the vector keeps the rank order, so models A, B, A yield A, B.
    if (seen.insert(lens->Model3DName).second) names.push_back(lens->Model3DName);
  }
  return names;
}

unsigned PreloadLensModels(const ProjectorDatabase& database, std::int32_t projector,
                           std::int32_t except, const std::function<bool()>& stop) {
  unsigned loaded = 0;
  for (const std::string& name : LensModelNamesOf(database, projector, except)) {
    // The check runs between models, so a load in progress is always finished first. `stop` must
    // hold a callable, since calling an empty std::function throws.
    if (stop()) break;
    if (database.GetModel3D(name) != nullptr) ++loaded;
  }
  return loaded;
}

}  // namespace kavel
