/*
 * Answers which recorded region lies under a point and, the other way round, where to click to
 * reach a region given by name. Both directions share one hit test, so a point found for a name is
 * one where RegionAt returns that very region. The order of the regions matters throughout:
 * searches by point run from the last painted, and counting by name runs from the first.
 */
#include "plugin/report/editor/regions.h"

#include <algorithm>

namespace kavel {
namespace {

struct RegionName {
  std::string_view name;
  EditorAction action = EditorAction::kNone;
  std::optional<std::int32_t> sub;  // nullopt matches any
  EditorField field = EditorField::kNone;

  // Action and field must both agree. An entry for a button has no field and an entry for a text
  // field has no action, so neither matches the other sort.
  bool Matches(const EditorHitRegion& region) const {
    return region.field.type == field && region.command.action == action &&
           (!sub || region.command.sub == *sub);
  }
};

using enum EditorAction;

// Entries without a `sub` match every variant, such as all layouts, and the index then picks one.
// The four for kAddSection state theirs, even the 0, to stay apart: "add_page_top" needs both
// bits, which is 3.
constexpr RegionName kEditorRegionNames[] = {
    {"demo", kDemo},
    {"reload", kReload},
    {"render_all", kRenderAll},
    {"export", kExport},
    {"sec_up", kSectionUp},
    {"sec_down", kSectionDown},
    {"sec_remove", kSectionRemove},
    {"blk_remove", kBlockRemove},
    {"add_text", kAddText},
    {"add_render", kAddRenderFrames},
    {"add_table", kAddTable},
    {"add_allvps", kAddAllViews},
    {"render_block", kRenderBlock},
    {"layout", kSetLayout},
    {"pattern", kTogglePattern},
    {"allpattern", kTogglePatternOnAll},
    {"quality", kLookMenu},
    {"ratio", kShapeMenu},
    {"camera", kCameraMenu},
    {"vpcols", kFramesPerRowMenu},
    {"source", kSourceMenu},
    {"solo", kToggleAlone},
    {"allsolo", kToggleOnlyViewed},
    {"mode_edit", kEditView},
    {"mode_pages", kPagesView},
    {"sec_break", kToggleNewPage},
    {"blk_select", kSelectBlock},
    {"blk_up", kBlockUp},
    {"blk_down", kBlockDown},
    {"header_add", kHeaderAdd},
    {"header_remove", kHeaderRemove},
    {"add_section_top", kAddSection, kSectionAtTop},
    {"add_section_end", kAddSection, 0},
    {"add_page_top", kAddSection, kSectionAtTop | kSectionOnNewPage},
    {"add_page_end", kAddSection, kSectionOnNewPage},
    {"expandstacks", kToggleExpandStacks},
    {"flagrange", kToggleFlagRange},
    {.name = "field_title", .field = EditorField::kTitle},
    {.name = "field_place", .field = EditorField::kVenue},
    {.name = "field_summary", .field = EditorField::kSummary},
    {.name = "field_section_title", .field = EditorField::kSectionTitle},
    {.name = "field_block_text", .field = EditorField::kBlockText},
    {.name = "field_block_caption", .field = EditorField::kBlockCaption},
};

// The result points into the caller's span and is valid only as long as its elements are.
template <class Accepts>
const EditorHitRegion* Topmost(std::span<const EditorHitRegion> regions, const Accepts& accepts) {
  const auto found = std::find_if(regions.rbegin(), regions.rend(), accepts);
  return found == regions.rend() ? nullptr : &*found;
}

std::optional<Point2> UncoveredPoint(std::span<const EditorHitRegion> regions,
                                     const EditorHitRegion& target) {
  // The centre comes first, then points near the edges, where a region that is partly covered may
  // still show. For a visible box from x = 10 with a width of 100, the tries are at 60, 105, 15,
  // 85 and 35 in each row.
  constexpr double kFractions[] = {0.5, 0.95, 0.05, 0.75, 0.25};
  const ReportBox visible = target.box.Within(target.clip).Inset(1, 1);
  if (visible.IsEmpty()) return std::nullopt;
  for (const double down : kFractions) {
    for (const double across : kFractions) {
      const Point2 point = {visible.x + across * visible.w, visible.y + down * visible.h};
      // Compares addresses, so the target must be an element of `regions` and not a copy.
      if (RegionAt(regions, point) == &target) return point;
    }
  }
  return std::nullopt;
}

}  // namespace

const EditorHitRegion* RegionAt(std::span<const EditorHitRegion> regions, Point2 point) {
  return Topmost(regions, [&](const EditorHitRegion& region) { return region.IsHitBy(point); });
}

const EditorHitRegion* EnabledButtonAt(std::span<const EditorHitRegion> regions, Point2 point) {
  // The conditions are part of the search, so a disabled button or another kind of region on top
  // does not hide an enabled button below it.
  return Topmost(regions, [&](const EditorHitRegion& region) {
    return region.kind == EditorRegionKind::kButton && !region.disabled && region.IsHitBy(point);
  });
}

std::optional<Point2> FindRegionPoint(std::span<const EditorHitRegion> regions,
                                      std::string_view name, int index) {
  const RegionName* entry = std::ranges::find(kEditorRegionNames, name, &RegionName::name);
  if (entry == std::end(kEditorRegionNames)) return std::nullopt;
  for (const EditorHitRegion& region : regions) {
    // The index counts down only on a match: with 2, two matches are passed over and the third is
    // taken. If that one is covered, the search ends without trying later ones.
    if (entry->Matches(region) && index-- == 0) return UncoveredPoint(regions, region);
  }
  return std::nullopt;
}

}  // namespace kavel
