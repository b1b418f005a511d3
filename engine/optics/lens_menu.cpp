/*
 * Sorting pairs each lens once with its relation's rank, its commercial ratios and a label, sorts
 * these entries stably with one of two comparisons, and writes the lens pointers back over the
 * input list. Listing fetches a projector's lenses and passes them through that sort. Filtering is
 * separate: it takes lens ids that are already sorted and windows that are already evaluated, and
 * keeps the order it is given.
 */
#include "engine/optics/lens_menu.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <tuple>
#include <unordered_map>

#include "engine/catalogue/labels.h"

namespace kavel {
namespace {

struct LensMenuEntry {
  const LensRow* lens = nullptr;
  std::int32_t rank = 0;
  double ratio_min = 0;
  double ratio_max = 0;
  std::string label;
};

LensMenuEntry MakeEntry(const ProjectorDatabase& database, std::int32_t id_projector,
                        const LensRow* lens) {
  // The empty entry holds the null pointer's place, so the entries still match the input list in
  // number when they are written back.
  if (!lens) return {};
  LensMenuEntry entry{.lens = lens, .label = LabelOr(lens->Label, lens->Ref, "Lens")};
  if (const RelationRow* relation = database.FindRelation(id_projector, lens->IdLens)) {
    entry.rank = relation->PriorityLensesRange;
    entry.ratio_min = relation->CommercialRatioMin;
    entry.ratio_max = relation->CommercialRatioMax;
  }
  return entry;
}

bool BeforeInMenu(const LensMenuEntry& a, const LensMenuEntry& b) {
  const auto key = [](const LensMenuEntry& entry) {
    // Since false sorts before true, minimum ratios of 1.2, 0 and 0.8 in one rank come out as 0.8,
    // 1.2, 0. An unknown minimum also hides the maximum, which leaves the label to decide.
    const bool known = entry.ratio_min > 0;
    return std::tuple(entry.rank, !known, known ? entry.ratio_min : 0, known ? entry.ratio_max : 0,
                      std::string_view(entry.label));
  };
  return key(a) < key(b);
}

bool BeforeInSearch(const LensMenuEntry& a, const LensMenuEntry& b) {
  // A ratio of 0 is compared as it stands, so within a rank lenses without ratios come first here.
  return std::tie(a.rank, a.ratio_min, a.ratio_max) < std::tie(b.rank, b.ratio_min, b.ratio_max);
}

}  // namespace

void SortLensesForMenu(const ProjectorDatabase& database, std::int32_t id_projector,
                       std::vector<const LensRow*>& lenses, LensOrder order) {
  std::vector<LensMenuEntry> entries;
  entries.reserve(lenses.size());
  for (const LensRow* lens : lenses) entries.push_back(MakeEntry(database, id_projector, lens));
  std::stable_sort(entries.begin(), entries.end(),
                   order == LensOrder::kMenu ? BeforeInMenu : BeforeInSearch);
  std::transform(entries.begin(), entries.end(), lenses.begin(),
                 [](const LensMenuEntry& entry) { return entry.lens; });
}

std::vector<const LensRow*> ListProjectorLenses(const ProjectorDatabase& database,
                                                std::int32_t id_projector, LensOrder order) {
  std::vector<const LensRow*> lenses = database.LensesOfProjector(id_projector);
  SortLensesForMenu(database, id_projector, lenses, order);
  return lenses;
}

std::vector<std::int32_t> LensesOfferedInMenu(const std::vector<std::int32_t>& sorted_lens_ids,
                                              const std::vector<LensThrowWindow>& windows,
                                              std::int32_t active_lens_id, bool lens_locked,
                                              double tr) {
  // The negated comparison also catches NaN.
  if (lens_locked || !(tr > kSmallestRatio)) return sorted_lens_ids;
  std::unordered_map<std::int32_t, const LensThrowWindow*> by_lens;
  for (const LensThrowWindow& window : windows) by_lens[window.lens_id] = &window;

  // A window without bounds covers nothing, so it needs its own test to stay in the list. At a
  // ratio of 1.5, a window of 1.2 to 1.8 is kept and one of 2.0 to 3.0 is dropped, unless its lens
  // is active.
  const auto offered = [&](std::int32_t lens_id) {
    const auto found = by_lens.find(lens_id);
    return lens_id == active_lens_id || found == by_lens.end() ||
           !WindowPositiveRange(*found->second) || LensWindowCovers(*found->second, tr);
  };
  std::vector<std::int32_t> ids;
  std::copy_if(sorted_lens_ids.begin(), sorted_lens_ids.end(), std::back_inserter(ids), offered);
  return ids;
}

}  // namespace kavel
