/*
 * Ray-traces the document into the canvas: it builds a scene for the engine in the render
 * settings, or the standard one without settings, then looks and shades at each sample.
 */
#include "host/viewport/scene_painter.h"

#include "host/render/tracer.h"

namespace host {

void PaintScene(BaseDraw& view, ViewCanvas& canvas) {
  BaseDocument& document = view.GetDocument();
  const RenderData* settings = document.GetActiveRenderData();
  const std::int32_t engine =
      settings == nullptr ? RENDERENGINE_STANDARD : settings->Data().GetInt32(RDATA_RENDERENGINE);
  ViewTextures textures(document, view.GetShaderImages());
  const auto scene = RenderScene::Build(document, Audience::kEditor, engine, textures);
  // Without triangles the canvas stays as it was.
  if (scene == nullptr || scene->Triangles().Soup().triangles.empty()) return;

  const Tracer tracer(*scene, canvas.GetProjection(), canvas.GetNearest(), Audience::kEditor);
  const ColourCoding& coding = ColourCoding::Get(document.IsLinearWorkflow());
  canvas.FillSamples([&](double x, double y) -> std::optional<ViewCanvas::Seen> {
    const std::optional<Sighting> seen = tracer.Look(x, y);
    if (!seen) return std::nullopt;
    // The hit distance goes along as depth, so that later depth-tested drawing can pass behind the
    // scene.
    return ViewCanvas::Seen{seen->hit.distance, coding.Encode(tracer.Shade(*seen))};
  });
}

}  // namespace host
