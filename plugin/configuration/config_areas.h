// The areas that the configuration panel draws itself. They only read its model; a click reaches
// the panel as an action. Main thread.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/catalogue/brand_catalogue.h"
#include "engine/display/spec_sheet.h"
#include "plugin/configuration/config_values.h"
#include "plugin/configuration/painted_area.h"
#include "plugin/interface/list_area.h"

namespace kavel {

// The action's value is the group's index, the model's id or the eye's id.
enum ConfigAction : std::int32_t { kActionSeries = 1, kActionModel = 2, kActionEye = 3 };

// Names the projector that the panel shows.
class ConfigHeaderArea final : public PaintedArea {
 public:
  struct Content {
    std::string name;
    bool custom = false;
    std::size_t selected = 0;

    friend bool operator==(const Content&, const Content&) = default;
  };

  // Nullopt without a projector. Returns whether the content changed.
  bool Show(const std::optional<Content>& content);
  host::Size GetMinSize() override;

 private:
  void Draw() override;
  void DrawGlyph(const Colour& colour);
  // Returns its left edge.
  int DrawChip(int right, std::string_view text, const Colour& tint);

  std::optional<Content> content_;
};

// The main figures of the chosen model, three to a line.
class SpecSheetArea final : public PaintedArea {
 public:
  // No rows stand for no model.
  void Show(std::vector<SpecSheetRow> rows);
  host::Size GetMinSize() override;

 private:
  void Draw() override;
  void DrawCell(int index);

  std::vector<SpecSheetRow> rows_;
};

// What the two lists share. `brand` must outlive the list.
class BrandListArea : public ListUserArea {
 public:
  explicit BrandListArea(const BrandProjectors& brand) : brand_(brand) {}

 protected:
  const BrandProjectors& Brand() const { return brand_; }
  // `width` is in digit units.
  host::Size SizeFor(int width, std::size_t rows);

 private:
  const BrandProjectors& brand_;
};

class SeriesListArea final : public BrandListArea {
 public:
  using BrandListArea::BrandListArea;
  host::Size GetMinSize() override;

 private:
  void Draw() override;
};

// The models of the selected series.
class ModelListArea final : public BrandListArea {
 public:
  using BrandListArea::BrandListArea;
  host::Size GetMinSize() override;

 private:
  void Draw() override;
  void DrawEmptyNote();
};

// `values` must outlive the eye.
class VisibilityEyeArea final : public PaintedArea {
 public:
  VisibilityEyeArea(const ConfigValues& values, std::int32_t eye) : values_(values), eye_(eye) {}

  host::Size GetMinSize() override;
  bool InputEvent(const host::BaseContainer& message) override;

 private:
  void Draw() override;

  const ConfigValues& values_;
  std::int32_t eye_;
};

}  // namespace kavel
