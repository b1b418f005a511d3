// The clickable rectangles that the editor records while it paints, and what they stand for.
// Thread-safe.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "engine/math/vector3d.h"
#include "engine/report/page_style.h"

namespace kavel {

enum class EditorAction : std::int32_t {
  kNone,
  kDemo,
  kReload,
  kRenderAll,
  kExport,
  kSectionUp,
  kSectionDown,
  kSectionRemove,
  kBlockRemove,
  kAddText,
  kAddRenderFrames,
  kAddTable,
  kAddAllViews,
  kRenderBlock,
  kSetLayout,
  kTogglePattern,
  kTogglePatternOnAll,
  kLookMenu,
  kShapeMenu,
  kCameraMenu,
  kFramesPerRowMenu,
  kSourceMenu,
  kToggleAlone,
  kToggleOnlyViewed,
  kEditView,
  kPagesView,
  kToggleNewPage,
  kSelectBlock,
  kBlockUp,
  kBlockDown,
  kHeaderAdd,
  kHeaderRemove,
  kAddSection,
  kToggleExpandStacks,
  kToggleFlagRange,
};

// Bits in the `sub` of kAddSection.
inline constexpr std::int32_t kSectionAtTop = 1;
inline constexpr std::int32_t kSectionOnNewPage = 2;

struct EditorCommand {
  EditorAction action = EditorAction::kNone;
  std::int32_t section = 0;
  std::int32_t block = 0;
  std::int32_t frame = 0;
  std::int32_t sub = 0;  // a layout id, or the bits of kAddSection

  friend bool operator==(const EditorCommand&, const EditorCommand&) = default;
};

enum class EditorField : std::int32_t {
  kNone,
  kTitle,
  kVenue,
  kClient,
  kDates,
  kVersion,
  kSummary,
  kSectionTitle,
  kBlockText,
  kBlockCaption,
};

struct EditorFieldRef {
  EditorField type = EditorField::kNone;
  std::int32_t section = 0;
  std::int32_t block = 0;

  friend bool operator==(const EditorFieldRef&, const EditorFieldRef&) = default;
};

enum class EditorRegionKind {
  kButton,
  kTextField,
  kDropdown,
  kCheckbox,
  kLayoutChoice,
  kEditScrollbar,
  kPagesScrollbar,
};

// Both texts are literals.
struct EditorTooltip {
  std::string_view title;
  std::string_view body;
};

struct EditorHitRegion {
  ReportBox box;
  ReportBox clip;
  EditorRegionKind kind = EditorRegionKind::kButton;
  EditorCommand command;
  bool disabled = false;
  EditorFieldRef field;
  EditorTooltip tooltip;

  bool IsHitBy(Point2 point) const { return box.Within(clip).Contains(point.x, point.y); }
};

// Later regions lie on top. Both return null if there is none at the point.
const EditorHitRegion* RegionAt(std::span<const EditorHitRegion> regions, Point2 point);
const EditorHitRegion* EnabledButtonAt(std::span<const EditorHitRegion> regions, Point2 point);

// A point at which a click reaches the region of that name, counted from 0 in drawing order.
// Nullopt if there is no such region or nothing of it shows.
std::optional<Point2> FindRegionPoint(std::span<const EditorHitRegion> regions,
                                      std::string_view name, int index);

}  // namespace kavel
