/*
 * Checks how the choices of a projector are read from its parameters and how they are reset to fit
 * a lens. The reset looks up the relation between model and lens in a catalogue, which is built by
 * hand here with two projectors and two relations. A table then varies the model, the lens, the
 * frame and the clearing of extras. Its expected values tell a field that was reset from one that
 * was left alone.
 */
#include "plugin/projector/parameters/choices.h"

#include <gtest/gtest.h>

#include "engine/placement/choice_ids.h"
#include "plugin/projector/parameters/parameters.h"

namespace kavel {
namespace {

constexpr std::int32_t kFrame = ChoiceIdFromDatabaseId(5);
constexpr std::int32_t kHood = ChoiceIdFromDatabaseId(6);

host::BaseContainer Parameters(std::int32_t model, std::int32_t lens, std::int32_t frame) {
  host::BaseContainer parameters;
  Set(parameters, PROJECTOR_MODEL, model);
  Set(parameters, PROJECTOR_LENS, lens);
  // No lens in the catalogue below has a ratio of 9, so a 9 after the reset means that the ratio
  // was not touched.
  Set(parameters, PROJECTOR_THROW_RATIO, 9.0);
  Set(parameters, PROJECTOR_FRAME_CHOICE, frame);
  Set(parameters, PROJECTOR_ACCESSORY_CHOICE, kHood);
  Set(parameters, PROJECTOR_QUAD_PIXEL, true);
  return parameters;
}

TEST(ProjectorChoices, AreReadFromTheParameters) {
  // An empty container must give white as the colour, not the black of a zero vector.
  const ProjectorChoices fresh = ReadProjectorChoices(host::BaseContainer());
  EXPECT_EQ(fresh.model, 0);
  EXPECT_EQ(fresh.colour, (Rgb{1, 1, 1}));

  host::BaseContainer parameters = Parameters(1, 2, kFrame);
  Set(parameters, PROJECTOR_BODY_COLOUR, host::Vector(0.1, 0.2, 0.3));
  // The legacy switch alone is enough for a custom frame, even beside a frame from the catalogue.
  Set(parameters, PROJECTOR_LEGACY_CUSTOM_FRAME, true);
  const ProjectorChoices choices = ReadProjectorChoices(parameters);
  EXPECT_EQ(choices.model, 1);
  EXPECT_EQ(choices.lens, 2);
  EXPECT_EQ(choices.colour, (Rgb{0.1, 0.2, 0.3}));
  EXPECT_EQ(choices.frame, kFrame);
  EXPECT_TRUE(choices.custom_frame);
  EXPECT_EQ(choices.accessory, kHood);
}

TEST(ResetChoicesForLens, StartsAtTheLowerEndOfTheLens) {
  CatalogueTables tables;
  tables.Projectors.resize(2);
  tables.Projectors[0].IdProjector = 1;
  tables.Projectors[1].IdProjector = 2;
  tables.Relations.resize(2);
  // The limits stand in falling order, so the lower end is the smaller of the two, 1.5, and not
  // the field called Min. Projector 2 gets no relation at all and serves as the model that no lens
  // fits.
  tables.Relations[0] = {.IdProjector = 1,
                         .IdLens = 3,
                         .CommercialRatioMin = 2.5,
                         .CommercialRatioMax = 1.5,
                         .IsDefault = true};
  tables.Relations[1] = {
      .IdProjector = 1, .IdLens = 4, .CommercialRatioMin = 4, .CommercialRatioMax = 6};
  ProjectorDatabase database("nowhere");
  database.TakeTables(std::move(tables));

  constexpr std::int32_t kNone = 0;
  const struct {
    const char* what;
    const ProjectorDatabase* database;
    bool custom;
    std::int32_t model, lens, frame;
    bool clear;
    bool known;
    double throw_ratio;
    std::int32_t lens_after, frame_after;
  } cases[] = {
      {"its own lens", &database, false, 1, 4, kFrame, false, true, 4, 4, kFrame},
      {"the default lens", &database, false, 1, 0, kFrame, true, true, 1.5, 3, kNone},
      {"a custom frame", &database, false, 1, 99, 1, true, true, 1.5, 3, 1},
      {"no lens that fits", &database, false, 2, 4, kFrame, true, false, 9, 4, kNone},
      {"an unknown model", &database, false, 7, 4, kFrame, false, false, 9, 4, kFrame},
      {"a custom projector", &database, true, 1, 4, kFrame, true, false, 9, 4, kNone},
      {"no catalogue", nullptr, false, 1, 4, kFrame, true, false, 9, 4, kNone},
  };
  // A lens of 0 or 99 has no relation to model 1, so the default lens 3 takes its place. Where no
  // relation is found, the ratio and the lens stay as they were.
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    host::BaseContainer parameters = Parameters(c.model, c.lens, c.frame);
    Set(parameters, PROJECTOR_KIND, ProjectorKind{c.custom});
    EXPECT_EQ(ResetChoicesForLens(parameters, c.database, c.clear), c.known);
    EXPECT_EQ(Get(parameters, PROJECTOR_THROW_RATIO), c.throw_ratio);
    EXPECT_EQ(Get(parameters, PROJECTOR_LENS), c.lens_after);
    // Clearing also happens when the function returns false. It turns a catalogue frame into 0 but
    // leaves the custom frame, 1, alone.
    EXPECT_EQ(Get(parameters, PROJECTOR_FRAME_CHOICE), c.frame_after);
    EXPECT_EQ(Get(parameters, PROJECTOR_ACCESSORY_CHOICE), c.clear ? kNone : kHood);
    EXPECT_EQ(Get(parameters, PROJECTOR_QUAD_PIXEL), !c.clear);
  }
}

}  // namespace
}  // namespace kavel
