/*
 * Gathers what is shown about one model from the catalogue, given a wanted lens and the free words
 * of the query. The steps depend on each other: the lens list is narrowed first, the current lens
 * is chosen from what is left, and that lens then decides which accessories are added to the card.
 * Both lists are narrowed by the same function but separately, so a word that matches only
 * accessories leaves the lenses alone. The result holds its own texts and numbers and no pointers
 * into the catalogue.
 */
#include "engine/search/model_details.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "engine/base/number_text.h"
#include "engine/catalogue/labels.h"
#include "engine/catalogue/queries.h"
#include "engine/optics/lens_menu.h"
#include "engine/search/accessory_conflicts.h"
#include "engine/search/folded_text.h"
#include "engine/search/search_index.h"

namespace kavel {
namespace {

using Words = std::span<const std::string>;

// Keeps the items that contain every word that occurs in any of them; all, if that leaves none.
template <class Item, class NamesOf>
std::vector<Item> NarrowByWords(const std::vector<Item>& items, Words words, NamesOf names_of) {
  // Runs parallel to `items`, so that names[i] belongs to items[i] in the loop below.
  std::vector<std::string> names;
  std::ranges::transform(items, std::back_inserter(names), names_of);
  std::vector<std::string> relevant;
  // A word found in no item is ignored here, as it may be meant for something else. With items
  // "zoom long" and "fixed short", the words "acme zoom" reduce to "zoom" and keep the first item.
  std::ranges::copy_if(words, std::back_inserter(relevant), [&](const std::string& word) {
    return std::ranges::any_of(names, [&](const auto& text) { return ContainsFolded(text, word); });
  });
  std::vector<Item> kept;
  for (std::size_t i = 0; i < items.size(); ++i) {
    if (MatchesAllWords(names[i], relevant)) kept.push_back(items[i]);
  }
  // Words can each occur in a different item, such as "zoom" and "fixed" above. No item then has
  // both, and the full list is returned.
  return kept.empty() ? items : kept;
}

std::string LabelOrDash(const LookupRow* row) {
  return row != nullptr ? row->Label : "-";
}

std::string JoinWithDot(const std::string& first, const std::string& second) {
  // If either part is empty, the sum is just the other part, without a stray separator.
  return first.empty() || second.empty() ? first + second : first + " \u00B7 " + second;
}

std::string ApertureText(const LensRow& lens) {
  // The dash needs both ends to be missing; with only one of them known, both are still printed.
  // Ends of 1.8 and 2.4 give "f/1.8 - f/2.4".
  if (lens.MinFValue <= 0 && lens.MaxFValue <= 0) return "-";
  return std::string("f/") + FixedNumberText(lens.MinFValue, 1) + " - f/" +
         FixedNumberText(lens.MaxFValue, 1);
}

std::vector<LensListEntry> BuildLensList(const ProjectorDatabase& database, std::int32_t projector,
                                         Words words) {
  // Only pointers are listed and narrowed; the rows themselves stay in the database.
  const std::vector<const LensRow*> lenses =
      NarrowByWords(ListProjectorLenses(database, projector, LensOrder::kSearch), words,
                    [](const LensRow* lens) { return SearchableNames(*lens); });
  std::vector<LensListEntry> entries;
  for (const LensRow* lens : lenses) {
    // The dereference requires that every lens listed for the model has a relation with it. Throw
    // ratios, light losses and the default mark come from that relation, because they belong to
    // the pair and not to the lens alone.
    const RelationRow& relation = *database.FindRelation(projector, lens->IdLens);
    const RatioSpan ratios = {relation.CommercialRatioMin, relation.CommercialRatioMax};
    entries.push_back({.id = lens->IdLens,
                       .name = LensNameOf(*lens),
                       .type = LabelOrDash(database.FindLensType(lens->IdLensType)),
                       .throw_text = FormatRatioRange(ratios, kListRangeSeparator),
                       .aperture_text = ApertureText(*lens),
                       .is_default = relation.IsDefault,
                       .ratios = ratios,
                       .loss_wide = relation.LuminosityLossW,
                       .loss_tele = relation.LuminosityLossT});
  }
  return entries;
}

std::int32_t ChooseLens(const std::vector<LensListEntry>& lenses, std::int32_t wanted,
                        const RelationRow* default_relation) {
  const auto listed = [&](std::int32_t id) {
    return std::ranges::count(lenses, id, &LensListEntry::id) != 0;
  };
  // The list has already been narrowed, so free words that hide the wanted lens also move the
  // choice to another one.
  if (listed(wanted)) return wanted;
  if (default_relation != nullptr && listed(default_relation->IdLens)) {
    return default_relation->IdLens;
  }
  // An empty list has no front element; 0 then stands for no lens.
  return lenses.empty() ? 0 : lenses.front().id;
}

std::vector<SpecRow> BuildAccessoryList(const ProjectorDatabase& database, std::int32_t projector,
                                        std::int32_t lens, Words words) {
  const auto row_of = [&](const LabelledAccessory& offer) {
    return database.FindAccessory(offer.accessory);
  };
  std::vector<LabelledAccessory> offers = ListAccessoriesWithConflicts(database, projector, lens);
  // Offers without a catalogue row must go before the narrowing, since both `names_of` and the
  // loop below dereference the result of `row_of`.
  std::erase_if(offers, [&](const auto& offer) { return row_of(offer) == nullptr; });
  const auto names_of = [&](const auto& offer) { return SearchableNames(*row_of(offer)); };

  std::vector<SpecRow> rows;
  for (const LabelledAccessory& offer : NarrowByWords(offers, words, names_of)) {
    const AccessoryRow& accessory = *row_of(offer);
    const std::string type = LabelOrDash(database.FindAccessoryType(accessory.IdAccessoryType));
    const std::string name = LabelOr(accessory.Label, accessory.Ref, "Accessory");
    // A missing type row gives "-" as the label, whereas a type row with an empty label gives
    // "Accessory". A conflict, if there is one, follows the name after a dot.
    rows.push_back({type.empty() ? "Accessory" : type, JoinWithDot(name, offer.conflict)});
  }
  return rows;
}

std::vector<SpecRow> BuildModelCard(const ProjectorDatabase& database, const ProjectorRow& model) {
  using enum ResultColumn;
  const auto cell = [&](ResultColumn column) { return CellValueText(database, model, column); };
  // Unlike the list, the card shows a figure of 0.
  const auto figure = [](double value) { return value >= 0 ? FormatGrouped(value) : ""; };
  // The card gives this height in centimetres: a stored 0.45 is shown as 45.
  const double frame_height = model.StackHeightWNF * 100;

  // These rows stay even when their value is empty, so the card begins with the same labels for
  // every model.
  std::vector<SpecRow> card = {
      {"Model", WithBrandLabel(database, model, ProjectorDisplayName(model))},
      {"Lumens", figure(model.LumensNormalISO), "ISO"},
      {"Resolution", cell(kResolution)},
      {"Chip", JoinWithDot(cell(kChip), cell(kChipSize))},
      {"Source", cell(kSource)},
      {"Contrast", cell(kContrast)},
      {"Weight", cell(kWeight), "kg"},
      {"Power", figure(model.PowerNormal220), "W"},
      {"Refresh", cell(kRefresh), "Hz"},
      {"Max stack", cell(kMaxStack)},
  };
  // These rows are added only with a value. A model without the Quad Pixel Drive therefore has no
  // such row, instead of one that says "No".
  const SpecRow if_known[] = {
      {"Lumens ANSI", figure(model.LumensNormalANSI), "lm"},
      {"Lumens eco ISO", figure(model.LumensEcoISO), "lm"},
      {"Lumens eco ANSI", figure(model.LumensEcoANSI), "lm"},
      {"Image ratio", cell(kImageRatio)},
      {"Chip width", InchesText(model.ChipSizeL)},
      {"Quad Pixel Drive", model.HasQuadPixelDrive ? "Yes" : ""},
      {"Dimensions", cell(kDimensions), "cm"},
      {"Power eco", figure(model.PowerEco220), "W"},
      {"Power on strike", figure(model.PowerStrike220), "W"},
      {"Max inclination", cell(kMaxInclination)},
      {"Stacking frame", frame_height > 0 ? FixedNumberText(frame_height, 0) : "", "cm"},
      {"Lens mount", cell(kLensMount)},
      {"Chassis", cell(kChassis)},
      {"Series", SeriesLabelOf(database, model)},
  };
  std::ranges::copy_if(if_known, std::back_inserter(card),
                       [](const SpecRow& row) { return !row.value.empty(); });
  return card;
}

}  // namespace

ModelDetails BuildModelDetails(const ProjectorDatabase& database, std::int32_t projector,
                               std::int32_t lens, Words free_words) {
  // An id of 0 or less stands for no model and is not looked up.
  const ProjectorRow* model = projector > 0 ? database.FindProjector(projector) : nullptr;
  if (model == nullptr) return {};
  ModelDetails details{.projector = projector};
  details.lenses = BuildLensList(database, projector, free_words);
  details.lens = ChooseLens(details.lenses, lens, database.DefaultRelationOf(projector));
  details.card = BuildModelCard(database, *model);
  // Takes the chosen lens and not the parameter `lens`, which may be missing from the list. The
  // accessories are appended last, so they end the card.
  std::ranges::move(BuildAccessoryList(database, projector, details.lens, free_words),
                    std::back_inserter(details.card));
  // The range covers the model's lenses regardless of the free words, so the scale stays put while
  // the list is narrowed. Without a positive upper end the axis keeps its defaults, 0 to 1 and
  // "-".
  if (const RatioSpan range = ThrowRangeOfProjector(database, projector); range.high > 0) {
    details.axis = AxisFor(range);
    details.axis_text = FormatRatioRange(range, kChartRangeSeparator);
  }
  return details;
}

}  // namespace kavel
