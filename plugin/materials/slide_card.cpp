// Writes a projector's data into the test card of its slide.
#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/card/card_texts.h"
#include "engine/catalogue/labels.h"
#include "host/loop/events.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/preferences.h"
#include "plugin/materials/material_edits.h"
#include "plugin/shaders/shaders.h"

namespace kavel {
namespace {

constexpr std::int32_t kCardVersion = 2;

// The defaults of version 1. A text that still has them was never moved by the user.
constexpr Param<double> OLD_TITLE_X{CARD_TITLE.x.id, 0.08};
constexpr Param<double> OLD_TITLE_Y{CARD_TITLE.y.id, 0.04};
constexpr Param<double> OLD_FOOTER_X{CARD_FOOTER.x.id, 0.96};
constexpr Param<double> OLD_FOOTER_Y{CARD_FOOTER.y.id, 0.06};
constexpr Param<double> OLD_FOOTER_SIZE{CARD_FOOTER.size.id, 0.05};
// Turns a title size of version 1, times the card's aspect, into one of version 2.
constexpr double kTitleSizeFactor = 0.63;

// The OLD_ parameters share their ids with the current ones and differ in the fallback, so this
// compares the stored value with the version 1 default.
bool HasFallback(const host::BaseContainer& data, const Param<double>& param) {
  return std::abs(Get(data, param) - param.fallback) < kParamTolerance;
}

void Reset(NodeEdit& edit, const Param<double>& param) {
  edit.Set(param, Get(SlideCardDefaults(), param));
}

void MigrateTitle(const host::BaseContainer& data, NodeEdit& edit) {
  // Without a stored title size of version 1 there is nothing to convert, and the position stays
  // as well.
  if (!Has(data, CARD_LEGACY_TITLE_SIZE)) return;
  if (HasFallback(data, OLD_TITLE_X) && HasFallback(data, OLD_TITLE_Y)) {
    Reset(edit, CARD_TITLE.x);
    Reset(edit, CARD_TITLE.y);
    // Position and size were both untouched, so the new size applies. A title that was moved has
    // its size converted even if that was the default.
    if (HasFallback(data, CARD_LEGACY_TITLE_SIZE)) return;
  }
  // A size of 0.08 on a card of 1920 by 1080 becomes 0.08 * 0.63 * 1920 / 1080 = 0.0896. The lower
  // bound of 1 on both sides prevents a division by zero.
  const double size = Get(data, CARD_LEGACY_TITLE_SIZE) * kTitleSizeFactor *
                      std::max(Get(data, CARD_WIDTH), 1) / std::max(Get(data, CARD_HEIGHT), 1);
  edit.Set(CARD_TITLE.size, std::min(size, 1.0));
}

void MigrateFooter(const host::BaseContainer& data, NodeEdit& edit) {
  // The footer is reset only as a whole: one changed value keeps all three.
  if (HasFallback(data, OLD_FOOTER_X) && HasFallback(data, OLD_FOOTER_Y) &&
      HasFallback(data, OLD_FOOTER_SIZE)) {
    Reset(edit, CARD_FOOTER.x);
    Reset(edit, CARD_FOOTER.y);
    Reset(edit, CARD_FOOTER.size);
  }
}

bool NeedsMigration(const host::BaseShader& card) {
  return Get(card.Data(), CARD_SETTINGS_VERSION) < kCardVersion;
}

// Whether the user may have typed the text: it names no model and no lens.
bool IsOwnText(const std::string& text) {
  const auto named = [&text](const auto& row) { return LabelOr(row.Label, row.Ref, "") == text; };
  const std::shared_ptr<const ProjectorDatabase> database = GetProjectorDatabase();
  // Without a catalogue no label can be recognised, so every text that is not empty counts as the
  // user's.
  return !text.empty() &&
         (database == nullptr || (std::ranges::none_of(database->Lenses(), named) &&
                                  std::ranges::none_of(database->Projectors(), named)));
}

std::int32_t CardPixels(std::int32_t matrix_pixels, std::int32_t factor) {
  // Multiplies in 64 bits, so the product cannot overflow before it is clamped: 1920 * 2 gives
  // 3840, 0 gives 1, and 65536 * 65536 gives 2147483647.
  return static_cast<std::int32_t>(std::clamp<std::int64_t>(
      std::int64_t{matrix_pixels} * factor, 1, std::numeric_limits<std::int32_t>::max()));
}

}  // namespace

host::Owned<host::BaseShader> MakeSlideCard() {
  host::Owned<host::BaseShader> card = host::BaseShader::Alloc(kTestPatternShader);
  if (card == nullptr) return nullptr;
  // With the shader's own settings, the grid is as white as the picture, and the model stands
  // across the title. Black shows on coloured pictures, too.
  Set(*card, CARD_GRID_COLOUR, host::Vector(0));
  Set(*card, CARD_SECONDARY.y, 0.075);
  Set(*card, CARD_SECONDARY.size, 0.03);
  return card;
}

const host::BaseContainer& SlideCardDefaults() {
  // Built once, on first use, and the language makes other threads wait for it. The settings are
  // copied out because the card is destroyed when the lambda returns. A failed allocation leaves
  // the container empty for good.
  static const host::BaseContainer defaults = [] {
    const host::Owned<host::BaseShader> card = MakeSlideCard();
    return card == nullptr ? host::BaseContainer() : card->Data();
  }();
  return defaults;
}

void KeepTypedTexts(host::BaseMaterial& slide, const SlideCard& card,
                    const std::function<bool(const std::string&)>& was_label) {
  host::BaseShader* shader = FirstTestPatternShader(&slide);
  // A card of an older version is left alone here; UpdateSlideCard migrates it first.
  if (shader == nullptr || NeedsMigration(*shader)) return;
  host::BaseContainer& given = GivenCardSettings(*shader);
  const auto keep = [&](const Param<host::String>& param, const host::String& automatic) {
    const std::string text = Get(*shader, param).Utf8();
    // Records the automatic text as already given while the card shows another. The next update
    // then sees nothing new to give and leaves the typed text in place.
    if (!Has(given, param) && IsOwnText(text) && !was_label(text)) Set(given, param, automatic);
  };
  const CardLabels labels = card.labels.value_or(CardLabels());
  keep(CARD_TITLE.text, card.name);
  keep(CARD_SECONDARY.text, SuffixUnlessPresent(card.name.Utf8(), labels.model));
  keep(CARD_FOOTER.text, labels.lens);
}

void UpdateSlideCard(host::BaseMaterial& slide, const SlideCard& card) {
  host::BaseShader* shader = FirstTestPatternShader(&slide);
  if (shader == nullptr || !host::GeIsMainThread()) return;

  NodeEdit edit(*shader);
  // Must come before the new width and height are given, because the title size is converted with
  // the aspect that the card still has. Writing the version keeps the conversion from being
  // applied twice.
  if (NeedsMigration(*shader)) {
    MigrateTitle(shader->Data(), edit);
    MigrateFooter(shader->Data(), edit);
    edit.Set(CARD_SETTINGS_VERSION, kCardVersion);
  }
  host::BaseContainer& given = GivenCardSettings(*shader);
  const auto give = [&]<class T>(const Param<T>& param, const std::type_identity_t<T>& value) {
    // Compares with what was last given, not with what the card shows. If 1920 was given and the
    // user set 1000, another 1920 changes nothing, but 3840 replaces the 1000.
    if (Has(given, param) && Get(given, param) == value) return;
    Set(given, param, value);
    edit.Set(param, value);
  };
  const auto give_label = [&](const Param<host::String>& param, const host::String& label) {
    const host::String text = Get(*shader, param);
    // A text counts as typed if it differs from the last label given and names nothing in the
    // catalogue. Recording the new label first makes give return early, so the typed text
    // survives. The title uses plain give, so a new projector name does replace a typed title.
    const bool typed = Has(given, param) && text != Get(given, param) && IsOwnText(text.Utf8());
    if (typed) Set(given, param, label);
    give(param, label);
  };
  give(CARD_TITLE.text, card.name);
  // While the labels are unknown both texts stay as they are; a custom projector has empty labels,
  // which are given like others.
  if (const std::optional<CardLabels>& labels = card.labels) {
    give_label(CARD_SECONDARY.text, SuffixUnlessPresent(card.name.Utf8(), labels->model));
    give_label(CARD_FOOTER.text, labels->lens);
  }
  give(CARD_WIDTH, CardPixels(card.matrix_width, card.pixel_factor));
  give(CARD_HEIGHT, CardPixels(card.matrix_height, card.pixel_factor));
  give(CARD_RATIO_WIDTH, std::max(card.ratio_width, 0));
  give(CARD_RATIO_HEIGHT, std::max(card.ratio_height, 0));
  give(CARD_DETAIL_SCALE, std::max(card.pixel_factor, 1));
  give(CARD_BACKGROUND_COLOUR, card.colour);
  give(CARD_IMAGES[0].file, PrefsSlideImage());
  give(CARD_IMAGES[0].size, PrefsSlideImageWidth());
  give(CARD_TITLE_SCALE, PrefsSlideTitleSize());
  // Values may have been recorded as given without altering the card; then the host is not told,
  // and nothing is redrawn.
  if (!edit.Changed()) return;
  shader->Message(host::MSG_UPDATE);
  AnnounceChange(slide);
}

}  // namespace kavel
