/*
 * Ranks a brand's projectors by brightness and divides them into groups by series, led by a group
 * of all models. Groups hold indices into the catalogue's items, so the items are ranked before
 * grouping and must keep their order afterwards. When no model has a series, or there would be
 * just one group, the catalogue has no groups and the look-ups fall back on the full list.
 * BrandProjectors combines such a catalogue with the selected model, its group and that group's
 * members.
 */
#include "engine/catalogue/brand_catalogue.h"

#include <algorithm>
#include <numeric>
#include <string_view>
#include <tuple>

#include "engine/base/text.h"
#include "engine/catalogue/labels.h"
#include "engine/catalogue/queries.h"

namespace kavel {
namespace {

// Swapping `a` and `b` for the lumens alone sorts them downwards while names go upwards: 20000
// comes before 10000, and at equal lumens "A" before "B".
void RankItems(std::vector<CatalogueItem>& items) {
  std::stable_sort(items.begin(), items.end(), [](const auto& a, const auto& b) {
    return std::tie(b.lumens, a.name) < std::tie(a.lumens, b.name);
  });
}

// False sorts before true, so models without a series come ahead of the series. Within each kind,
// the group with the brightest member leads.
void RankGroups(std::vector<CatalogueGroup>& groups) {
  std::stable_sort(groups.begin(), groups.end(), [](const auto& a, const auto& b) {
    return std::tie(a.from_series, b.lumens, a.label) < std::tie(b.from_series, a.lumens, b.label);
  });
}

// Returns the group of the item's series, creating it if needed.
CatalogueGroup& GroupFor(const CatalogueItem& item, std::vector<CatalogueGroup>& groups) {
  const bool from_series = !item.series.empty();
  if (from_series) {
    // Only groups made from a series are compared, so a series that is named like a lone model is
    // not merged with it.
    const auto found = std::find_if(groups.begin(), groups.end(), [&](const auto& group) {
      return group.from_series && group.label == item.series;
    });
    if (found != groups.end()) return *found;
  }
  CatalogueGroup& group = groups.emplace_back();
  group.label = from_series ? item.series : item.name;
  group.from_series = from_series;
  return group;
}

std::vector<CatalogueGroup> GroupItems(const std::vector<CatalogueItem>& items) {
  std::vector<CatalogueGroup> groups;
  for (std::size_t i = 0; i < items.size(); ++i) {
    // This reference is valid only until the next call of GroupFor, which may reallocate the
    // vector.
    CatalogueGroup& group = GroupFor(items[i], groups);
    group.items.push_back(static_cast<std::int32_t>(i));
    group.lumens = std::max(group.lumens, items[i].lumens);
  }
  return groups;
}

std::vector<std::int32_t> AllItems(const BrandCatalogue& catalogue) {
  std::vector<std::int32_t> all(catalogue.items.size());
  std::iota(all.begin(), all.end(), 0);
  return all;
}

// Returns the length of the common prefix of two byte ranges.
template <class Iterator>
std::size_t CommonLength(Iterator a, Iterator a_end, Iterator b, Iterator b_end) {
  // Reverse iterators work too, and then give the length of the common suffix.
  return static_cast<std::size_t>(std::mismatch(a, a_end, b, b_end).first - a);
}

// Returns true if `position` is a UTF-8 character boundary.
bool StartsCharacter(std::string_view text, std::size_t position) {
  // The end of the text counts as a boundary, so a prefix or suffix may cover a whole label.
  return position >= text.size() || !ContinuesCharacter(text[position]);
}

struct SharedEnds {
  std::size_t prefix = 0;
  std::size_t suffix = 0;
};

// Finds the prefix and suffix common to all labels, in whole characters.
SharedEnds FindSharedEnds(const std::vector<CatalogueGroup*>& series) {
  // The ends are compared by bytes and then shrunk to whole characters. In UTF-8, "é" and "è"
  // share their first byte, so a common prefix could otherwise end inside a character.
  const std::string& first = series.front()->label;
  SharedEnds shared = {first.size(), first.size()};
  for (const CatalogueGroup* group : series) {
    const std::string& label = group->label;
    shared.prefix = std::min(shared.prefix,
                             CommonLength(first.begin(), first.end(), label.begin(), label.end()));
    shared.suffix = std::min(
        shared.suffix, CommonLength(first.rbegin(), first.rend(), label.rbegin(), label.rend()));
  }
  while (shared.prefix > 0 && !StartsCharacter(first, shared.prefix)) --shared.prefix;
  while (shared.suffix > 0 && !StartsCharacter(first, first.size() - shared.suffix)) {
    --shared.suffix;
  }
  return shared;
}

// Cuts what all series labels share: "Alpha One Series" and "Alpha Two Series" have the prefix
// "Alpha " and the suffix " Series", which leaves "One" and "Two".
void ShortenSeriesLabels(std::vector<CatalogueGroup>& groups) {
  std::vector<CatalogueGroup*> series;
  for (CatalogueGroup& group : groups) {
    if (group.from_series) series.push_back(&group);
  }
  // A single label would share all of its text with itself.
  if (series.size() < 2) return;
  const SharedEnds shared = FindSharedEnds(series);
  const std::size_t cut = shared.prefix + shared.suffix;
  // The shared ends can overlap in a short label: "LX" and "LXX" share a prefix of 2 and a suffix
  // of 1, and the cut of 3 exceeds the 2 bytes of "LX". All labels then stay whole; without this
  // test the subtraction below would wrap around.
  const bool all_keep_text = std::all_of(series.begin(), series.end(),
                                         [&](const auto* g) { return g->label.size() > cut; });
  if (cut == 0 || !all_keep_text) return;
  for (CatalogueGroup* group : series) {
    const std::string_view middle = Trimmed(
        std::string_view(group->label).substr(shared.prefix, group->label.size() - cut), " -_");
    // A label with nothing but separators in the middle keeps the full label that
    // BuildBrandCatalogue has given it.
    if (!middle.empty()) group->short_label = middle;
  }
}

CatalogueItem ItemOf(const ProjectorDatabase& database, const ProjectorRow& row) {
  CatalogueItem item;
  item.ref = row.IdProjector;
  item.name = ProjectorDisplayName(row);
  // Unlike elsewhere, 0 is a known value here.
  item.lumens = row.LumensNormalISO >= 0    ? row.LumensNormalISO
                : row.LumensNormalANSI >= 0 ? row.LumensNormalANSI
                                            : 0;
  if (row.IdSerie > 0) item.series = LabelOf(database.FindSerie(row.IdSerie));
  return item;
}

}  // namespace

BrandCatalogue BuildBrandCatalogue(std::vector<CatalogueItem> items) {
  BrandCatalogue catalogue;
  catalogue.items = std::move(items);
  RankItems(catalogue.items);
  // This also holds for an empty list, so a brand without models returns here.
  if (std::all_of(catalogue.items.begin(), catalogue.items.end(),
                  [](const CatalogueItem& item) { return item.series.empty(); })) {
    return catalogue;
  }
  std::vector<CatalogueGroup> groups = GroupItems(catalogue.items);
  // A single group would only repeat the full list.
  if (groups.size() == 1) return catalogue;
  RankGroups(groups);
  CatalogueGroup all;
  all.label = "All";
  all.items = AllItems(catalogue);
  // Inserted after RankGroups, which could otherwise move it from index 0.
  groups.insert(groups.begin(), std::move(all));
  // Must precede ShortenSeriesLabels, which replaces the short label only where it can cut
  // something.
  for (CatalogueGroup& group : groups) group.short_label = group.label;
  ShortenSeriesLabels(groups);
  catalogue.groups = std::move(groups);
  catalogue.has_all = true;
  return catalogue;
}

BrandCatalogue BuildBrandCatalogueFromDatabase(const ProjectorDatabase& database,
                                               std::int32_t brand) {
  std::vector<CatalogueItem> items;
  if (brand > 0) {
    for (const ProjectorRow* row : database.ProjectorsOfBrand(brand)) {
      items.push_back(ItemOf(database, *row));
    }
  }
  return BuildBrandCatalogue(std::move(items));
}

// Neither the group of all models nor those of lone models are counted.
std::int32_t CountSeriesGroups(const BrandCatalogue& catalogue) {
  return static_cast<std::int32_t>(
      std::count_if(catalogue.groups.begin(), catalogue.groups.end(),
                    [](const CatalogueGroup& group) { return group.from_series; }));
}

std::int32_t FindGroupOfModel(const BrandCatalogue& catalogue, std::int32_t ref) {
  if (ref == 0) return 0;
  // The group of all models is skipped, since it contains every model and would match first. A
  // model that is not found gives 0, which means that group, or the full list when there are no
  // groups.
  for (std::size_t g = catalogue.has_all ? 1 : 0; g < catalogue.groups.size(); ++g) {
    for (const std::int32_t item : catalogue.groups[g].items) {
      if (catalogue.items[item].ref == ref) return static_cast<std::int32_t>(g);
    }
  }
  return 0;
}

std::vector<std::int32_t> GroupMembers(const BrandCatalogue& catalogue, std::int32_t group) {
  // Any index outside the groups means all models, which is also how a catalogue without groups
  // answers for group 0.
  if (group < 0 || static_cast<std::size_t>(group) >= catalogue.groups.size()) {
    return AllItems(catalogue);
  }
  return catalogue.groups[group].items;
}

// When there are groups, the first one holds all models in ranked order, so either path gives the
// brightest model. An empty catalogue gives 0.
std::int32_t FirstModelOfCatalogue(const BrandCatalogue& catalogue) {
  for (const CatalogueGroup& group : catalogue.groups) {
    if (!group.items.empty()) return catalogue.items[group.items.front()].ref;
  }
  return catalogue.items.empty() ? 0 : catalogue.items.front().ref;
}

// Sets the index and the members together so that they agree. After the catalogue is replaced, it
// must be called again.
void BrandProjectors::SelectGroup(std::int32_t group) {
  selected_group = group;
  members = GroupMembers(catalogue, group);
}

BrandProjectors ListBrandProjectors(const ProjectorDatabase* database, std::int32_t brand,
                                    std::int32_t model) {
  BrandProjectors projectors;
  projectors.selected_model = model;
  if (database == nullptr) return projectors;
  projectors.catalogue = BuildBrandCatalogueFromDatabase(*database, brand);
  // The catalogue must be in place first, since both calls read it. `selected_model` keeps the
  // requested id even when the brand does not have that model; the group is then 0.
  projectors.SelectGroup(FindGroupOfModel(projectors.catalogue, model));
  return projectors;
}

}  // namespace kavel
