/*
 * Computes in advance what a search compares for each model, then answers queries by scanning the
 * models in order. The constructor indexes the lenses first, because IndexModel stores pointers to
 * them, then the models, and finally ranks the names, which needs the finished cells. Filter keeps
 * a model if its own conditions hold, its joined names contain the free words, and one of its
 * lenses meets the lens conditions. Results are pointers to the stored models, which stay in place
 * after construction.
 */
#include "engine/search/search_index.h"

#include <algorithm>
#include <initializer_list>
#include <utility>

#include "engine/base/text.h"
#include "engine/catalogue/labels.h"
#include "engine/search/folded_text.h"

namespace kavel {
namespace {

// Each name ends in a capital, which no lower-case word contains, so a match never spans two names.
std::string JoinFolded(std::initializer_list<std::string_view> names) {
  std::string joined;
  // "Pro" and "Lux" become "proXluxX", in which "olu" is not found.
  for (const std::string_view name : names) joined.append(LowerCase(name)).push_back('X');
  return joined;
}

// Of the model's own accessories and of those that come with one of its lenses.
std::string AccessoryNames(const ProjectorDatabase& database, const IndexedModel& model) {
  // Reads model.lenses, which must be filled before the call. An accessory offered in both ways is
  // added twice, which only lengthens the text.
  const std::int32_t projector = model.row->IdProjector;
  std::string names;
  const auto add = [&](const auto& offers) {
    for (const auto* offer : offers) {
      const AccessoryRow* accessory = database.FindAccessory(offer->IdAccessory);
      if (accessory != nullptr) names += SearchableNames(*accessory);
    }
  };
  add(database.ProjectorAccessoriesOf(projector));
  for (const FittingLens& fit : model.lenses) {
    add(database.RelationAccessoriesOf(projector, fit.lens->row->IdLens));
  }
  return names;
}

// A bound that is not positive is unknown; the other one then stands for both.
bool BoundsReach(double first, double second, const NumberTest& test) {
  // With 0 and 1.8 both bounds become 1.8. If neither is known, both stay at or below zero and the
  // test fails, even one such as "< 2" that a zero would pass.
  if (first <= 0) first = second;
  if (second <= 0) second = first;
  return first > 0 && test.ReachedBy(std::min(first, second), std::max(first, second));
}

bool LensMatches(const FittingLens& fit, const FieldCondition& condition) {
  switch (condition.field->lens_test) {
    case LensTest::kLensName:
      return ContainsFolded(fit.lens->names, condition.text);
    case LensTest::kLensType:
      return ContainsFolded(fit.lens->type, condition.text);
    case LensTest::kThrowRatio:
      // The ratio belongs to the pairing of projector and lens, so the same lens can match on one
      // model and not on another.
      return BoundsReach(fit.relation->CommercialRatioMin, fit.relation->CommercialRatioMax,
                         condition.test);
    case LensTest::kAperture:
      break;
  }
  return BoundsReach(fit.lens->row->MinFValue, fit.lens->row->MaxFValue, condition.test);
}

bool AnyLensMatches(const IndexedModel& model, const std::vector<FieldCondition>& conditions) {
  // Without conditions even a model that has no lenses passes. Otherwise a single lens must meet
  // them together: a short throw on one lens and a wide aperture on another do not add up to a
  // match.
  return conditions.empty() || std::ranges::any_of(model.lenses, [&](const FittingLens& fit) {
           return std::ranges::all_of(conditions,
                                      [&](const auto& each) { return LensMatches(fit, each); });
         });
}

bool ModelMatches(const ProjectorDatabase& database, const IndexedModel& model,
                  const FieldCondition& condition) {
  const SearchField& field = *condition.field;
  if (field.kind == SearchFieldKind::kText) {
    // field_texts has an entry for each search field, in the same order, so the field's index
    // finds its text.
    return ContainsFolded(model.field_texts[IndexOfField(field)], condition.text);
  }
  if (field.kind == SearchFieldKind::kYesNo) return model.row->*field.flag == condition.wanted;
  const double number = field.number(database, *model.row);
  // A negative number means unknown. It has to be excluded first, since -1 would pass a test such
  // as "< 5".
  return number >= 0 && condition.test.Passes(number);
}

}  // namespace

std::string SearchableNames(const LensRow& lens) {
  return JoinFolded({LensNameOf(lens), lens.Ref, lens.Model3DName});
}

std::string SearchableNames(const AccessoryRow& accessory) {
  return JoinFolded({accessory.Label, accessory.Ref, accessory.Model3DName});
}

SearchIndex::SearchIndex(std::shared_ptr<const ProjectorDatabase> database)
    : database_(std::move(database)) {
  // Must come first, as the rest of the constructor dereferences the catalogue.
  if (database_ == nullptr) database_ = MakeSharedProjectorDatabase({});
  // Adds exactly one entry per catalogue lens, in the same order, because IndexModel finds an
  // entry by its position. The list must be complete before any model points into it.
  for (const LensRow& lens : database_->Lenses()) {
    const std::string type = LabelOf(database_->FindLensType(lens.IdLensType));
    lenses_.push_back({&lens, SearchableNames(lens), LowerCase(type)});
  }
  models_.reserve(database_->Projectors().size());
  for (const ProjectorRow& row : database_->Projectors()) models_.push_back(IndexModel(row));
  RankNames();
}

IndexedModel SearchIndex::IndexModel(const ProjectorRow& row) const {
  const ProjectorDatabase& database = *database_;
  IndexedModel model{.row = &row};
  model.names = JoinFolded({row.Label, row.Ref, row.Model3DName, BrandLabelOf(database, row),
                            SeriesLabelOf(database, row)});
  for (const LensRow* lens : database.LensesOfProjector(row.IdProjector)) {
    // `lens` has to point into the array of Lenses(). Its distance from the start is then also its
    // index in lenses_.
    const IndexedLens& indexed = lenses_[lens - database.Lenses().data()];
    model.lenses.push_back({&indexed, database.FindRelation(row.IdProjector, lens->IdLens)});
    model.names += indexed.names;
  }
  // Comes after the loop, since it also collects the accessories of the lenses found there.
  model.names += AccessoryNames(database, model);

  for (const SearchField& field : SearchFields()) {
    // Fields that are not texts get an empty entry, which keeps the positions in line with
    // SearchFields.
    model.field_texts.push_back(field.text != nullptr ? LowerCase(field.text(database, row)) : "");
  }
  // Cells are stored in the order of SearchColumns but read by the value of ResultColumn, so the
  // two orders must agree.
  std::ranges::transform(SearchColumns(), model.cells.begin(), [&](const SearchColumn& column) {
    return IndexedCell{CellText(database, row, column.id),
                       ColumnSortValue(database, row, column.id)};
  });
  return model;
}

// Sorts pointers, so models_ itself stays in catalogue order. Equal names get different ranks, in
// catalogue order, which makes the rank usable as a final tie-break.
void SearchIndex::RankNames() {
  std::vector<IndexedModel*> order;
  for (IndexedModel& model : models_) order.push_back(&model);
  std::ranges::stable_sort(
      order, [](const auto* a, const auto* b) { return CompareFolded(a->Name(), b->Name()) < 0; });
  std::int32_t rank = 0;
  for (IndexedModel* model : order) model->name_rank = rank++;
}

SearchResults SearchIndex::Filter(const SearchQuery& query) const {
  SearchResults results;
  for (const IndexedModel& model : models_) {
    const auto holds = [&](const FieldCondition& condition) {
      return ModelMatches(*database_, model, condition);
    };
    // Stops at the first test that fails. An empty list of conditions holds for any model.
    if (std::ranges::all_of(query.model_conditions, holds) &&
        MatchesAllWords(model.names, query.free_words) &&
        AnyLensMatches(model, query.lens_conditions)) {
      results.push_back(&model);
    }
  }
  return results;
}

}  // namespace kavel
