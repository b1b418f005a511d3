// The light on the facade: rendered, mapped in false colours, and measured.
#include <regex>
#include <variant>

#include "host/driver/view_input.h"
#include "host/plugins/tools.h"
#include "host/render/render.h"
#include "host/viewport/redraw.h"
#include "plugin/illuminance/illuminance.h"
#include "steps.h"

namespace show {
namespace {

using namespace kavel;

// The meter writes its reading beside the pointer.
Figures ReadMeter(const host::BaseDraw& view) {
  // The whole text has to match, so other labels in the view are passed over. "412 lux | 26.00 m |
  // 7.71 mm/px" gives lux 412, distance 26.00 and pixel 7.71, all kept as text.
  const std::regex reading(R"((\S+) lux \| (\S+) m \| (\S+) mm/px)");
  for (const host::DrawCall& call : view.GetCalls()) {
    const auto* drawn = std::get_if<host::drawn::Text>(&call);
    // Draw calls other than text become an empty string, which cannot match.
    const std::string text = drawn != nullptr ? drawn->text.Utf8() : "";
    if (std::smatch parts; std::regex_match(text, parts, reading)) {
      Say("  The meter reads " + text + ".");
      return {.distance = parts[2], .pixel = parts[3], .lux = parts[1]};
    }
  }
  throw std::runtime_error("The lux meter shows no reading.");
}

}  // namespace

// The picture size and the camera set here stay in force, and MeasureTheLight, which Run calls
// next, renders and hovers with them.
void RenderTheShow(const Studio& studio) {
  Say("\nRender the test cards as the audience sees them.");
  host::RenderData& settings = *studio.Document().GetActiveRenderData();
  studio.Edit(settings, host::RDATA_XRES, 1600);
  studio.Edit(settings, host::RDATA_YRES, 900);
  studio.LookFrom(kAudience);
  // The temporary that owns the bitmap lives until the end of the statement, so the raw pointer
  // holds while Save runs.
  studio.Save(host::RenderPicture(studio.Document()).get(), "render.png");
}

Figures MeasureTheLight(const Studio& studio) {
  Say("\nSwitch the luma map on, and hold the lux meter to the west wing.");
  host::BaseDocument& document = studio.Document();
  host::BaseVideoPost& map = *document.GetActiveRenderData()->InsertVideoPost(
      host::BaseVideoPost::Alloc(kLumaMapVideoPost));
  studio.View().SetParameter(host::VIEW_LIGHT_MAP, 1);
  studio.Edit(map, LUMA_CELL_SIZE.id, 25.0);
  studio.Edit(map, LUMA_OPACITY.id, 0.92);
  // A render has no legend of its own. With a fixed range, the view's holds for both.
  studio.Edit(map, LUMA_AUTO_RANGE.id, false);
  studio.Edit(map, LUMA_MAX_LUX.id, 900.0);
  const std::unique_ptr<host::BaseBitmap> render = host::RenderPicture(document);
  Require(render != nullptr, "The luma map cannot be rendered.");
  studio.Save(host::PaintView(studio.View(), render.get()).get(), "luma_render.png");

  Require(host::ActivateTool(document, kLuxMeterTool), "The lux meter is missing.");
  const host::Vector place = studio.View().WorldToScreen(kWestTarget);
  host::HoverInView(studio.View(), place.x, place.y);
  // The meter is read and the view saved while the pointer still hovers; the steps below take it
  // away and put the move tool back.
  const Figures figures = ReadMeter(studio.View());
  studio.SaveView("luma_map.png");

  host::LeaveView(studio.View());
  host::ActivateTool(document, host::kMoveTool);
  // The map stays among the render settings with its values, but disabled.
  map.SetBit(host::BIT_VPDISABLED);
  studio.Wait();
  return figures;
}

}  // namespace show
