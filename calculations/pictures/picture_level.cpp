// Level L11: the test card, the gobo, the beam's fade and other pictures.
#include <bit>
#include <optional>
#include <stdexcept>
#include <utility>

#include "calculations/calculation.h"
#include "calculations/levels.h"
#include "calculations/pictures/bitmap_json.h"
#include "calculations/pictures/card_json.h"
#include "calculations/pictures/projector_pictures.h"
#include "calculations/scratch/folder.h"
#include "engine/base/read_file.h"
#include "engine/card/card_texts.h"
#include "host/scene/document.h"
#include "plugin/base/bitmap_pixels.h"
#include "plugin/base/preference_gradient.h"
#include "plugin/illuminance/luma_video_post.h"
#include "plugin/manager/column_icons.h"
#include "plugin/materials/materials.h"
#include "plugin/shaders/shaders.h"

namespace kavel {
namespace {

// Equal to 2 to the power 14, so the exponent passed on by ReplayCardBakeSize is at most 14.
constexpr std::int32_t kLargestBakeEdge = 16384;
// A count beyond this is refused rather than allocated.
constexpr std::size_t kMostFadeRows = 1 << 20;

void Require(bool condition, const char* error) {
  if (!condition) throw std::runtime_error(error);
}

// Turns an empty optional into an exception with the given text, so that callers can use the value
// within an expression. The optional is taken by value, which lets the result be moved out.
template <class T>
T ValueOrThrow(std::optional<T> result, const char* error) {
  Require(result.has_value(), error);
  return std::move(*result);
}

// The fallback is wrapped in Json so that value() returns Json and JsonIntegerOrFlag does the
// conversion: a flag counts as 1 or 0 here too. Only a missing key gets the fallback; a null that
// is present is passed on to be read.
std::int32_t IntegerOr(const Json& input, const char* key, std::int32_t fallback) {
  return JsonIntegerOrFlag(input.value(key, Json(fallback)));
}

Json ColoursToJson(const std::vector<Rgb>& colours) {
  Json list = Json::array();
  for (const Rgb& colour : colours) list.push_back(ColourToJson(colour));
  return list;
}

// The settings make a round trip: they are written into a shader and read back as a layout, so the
// result covers both the writing and the reading.
Json CardParams(const Json& input) {
  const auto shader = MakeTestCardShader(input.at("settings"));
  const CardLayout card = ValueOrThrow(ReadTestCardLayout(shader.get()), "no parameters");
  // The entries of "shows" and "colors" are known only by their position, so reordering them
  // changes the result.
  return {
      {"width", card.width},
      {"height", card.height},
      {"line_width", card.lineWidth},
      {"grid_step", card.gridStep},
      {"circle_skip", card.circleSkip},
      {"arrow_height", card.arrowHeight},
      {"arrow_border", card.arrowBorder},
      {"shows",
       {card.showFrame, card.showCentreCross, card.showCentreArrows, card.showGrid,
        card.showEdgeArrows, card.showDiagonals, card.showCornerArrows, card.showCircles}},
      {"colors",
       ColoursToJson({card.backgroundColour, card.frameColour, card.centreCrossColour,
                      card.gridColour, card.arrowFillColour, card.arrowBorderColour,
                      card.edgeArrowFillColour, card.diagonalColour, card.circleColours[0],
                      card.circleColours[1], card.circleColours[2]})},
  };
}

// One bake as the case asks for it. The two encoding flags are a request that Bake checks against
// what the chosen mode can do; a combination that it does not support throws.
struct CardBake {
  CardSize size;
  std::string mode;
  bool encode_srgb = true;
  bool linear = true;
  bool rgb_only = false;
  CardWindow window;
};

CardBake ReadCardBake(const Json& input, const host::BaseShader& shader) {
  CardBake bake;
  bake.size = {IntegerOr(input, "width", 0), IntegerOr(input, "height", 0)};
  // One unusable side discards both. A case that gives width 512 and no height gets the card's own
  // size, not 512 by something.
  if (bake.size.width < 1 || bake.size.height < 1) {
    bake.size = CardSizeOf(ValueOrThrow(ReadTestCardSettings(&shader), "no Test Pattern shader"));
  }
  bake.mode = input.value("mode", "Render");
  // Any other text, whatever its spelling, counts as no sRGB encoding.
  bake.encode_srgb = input.value("encoding", "LinearToSRGB") == "LinearToSRGB";
  bake.linear = input.value("linear", true);
  // Only 3 selects RGB; every other count is handled as RGBA.
  bake.rgb_only = IntegerOr(input, "channels", 4) == 3;
  if (input.contains("window")) {
    const Json& window = input["window"];
    // Exactly the first four elements are used. A shorter array makes at() throw.
    bake.window = {window.at(0), window.at(1), window.at(2), window.at(3)};
  }
  return bake;
}

// Fills the bitmap through one of two routes, chosen by the mode. Each route first refuses
// requests it has no way to express, so that a case cannot pass with a setting that was silently
// dropped.
void Bake(const CardBake& bake, host::BaseShader& shader, host::BaseBitmap& bitmap) {
  if (bake.mode == "Preview") {
    Require(bake.window == CardWindow(), "C4D bakes its viewport texture over the whole card only");
    Require(bake.linear == bake.encode_srgb,
            "C4D ties the viewport encoding to the linear workflow");
    // One flag is enough here, since the test above has made sure that linear and encode_srgb
    // agree.
    Require(TestPatternGLImage(&shader, &bitmap, bake.linear), "InitGLImage failed");
  } else if (bake.mode == "Render") {
    // RenderTestPattern takes no encoding argument, so both flags must have their default values.
    Require(bake.encode_srgb && bake.linear,
            "C4D bakes a render region from linear, sRGB-encoded only");
    Require(RenderTestPattern(&shader, &bitmap, bake.window), "TestPatternBakeRegion failed");
  } else {
    throw std::runtime_error("unknown mode " + bake.mode);
  }
}

// Only the index is checked: a column past the edge reads the next row.
Json ProbePixel(const std::vector<std::uint8_t>& bytes, const CardBake& bake, const Json& probe) {
  // 64-bit coordinates keep the index below from overflowing 32 bits in the multiplication by the
  // width.
  const std::int64_t x = JsonIntegerOrFlag(probe.at(0));
  const std::int64_t y = JsonIntegerOrFlag(probe.at(1));
  const int channels = bake.rgb_only ? 3 : 4;
  Json pixel = Json::array();
  for (int c = 0; c < channels; ++c) {
    // With a width of 4 and four channels, pixel (1, 2) starts at byte (2 * 4 + 1) * 4 = 36. A
    // negative index turns into a huge unsigned one, so at() throws for it as well.
    pixel.push_back(bytes.at((y * bake.size.width + x) * channels + c));
  }
  return pixel;
}

// Bakes the whole card once and takes both the digest and the probes from the same bytes. The
// bitmap has the size in the CardBake, which ProbePixel relies on to find a row.
Json RenderTestCard(const Json& input) {
  const auto shader = MakeTestCardShader(input.at("settings"));
  const CardBake bake = ReadCardBake(input, *shader);
  const auto bitmap = host::BaseBitmap::Alloc(bake.size.width, bake.size.height);
  Require(bitmap != nullptr, "no bitmap");
  Bake(bake, *shader, *bitmap);
  // The choice made here must match the channel count in ProbePixel, or the probes would read the
  // wrong bytes.
  const auto bytes = bake.rgb_only ? BitmapRgbBytes(*bitmap) : BitmapRgbaBytes(*bitmap);
  Json probes = Json::array();
  for (const Json& probe : input.value("probes", Json::array())) {
    probes.push_back(ProbePixel(bytes, bake, probe));
  }
  return {{"fnv1a64", PixelDigest(bytes)}, {"bytes", bytes.size()}, {"probes", probes}};
}

Json CardSamples(const Json& input) {
  const auto shader = MakeTestCardShader(input.at("settings"));
  std::vector<CardPoint> points;
  // Each point is an array of at least three numbers, passed on in the order given. The samples
  // are taken without baking a bitmap.
  for (const Json& point : input.at("points")) {
    points.push_back({point.at(0), point.at(1), point.at(2)});
  }
  const auto colours = SampleTestPatternAt(shader.get(), points, input.value("preview", false));
  return {{"rgb", ColoursToJson(ValueOrThrow(colours, "no samples"))}};
}

Json CardRatio(const Json& input) {
  const std::int32_t ratio_width = JsonIntegerOrFlag(input.at("ratio_w"));
  const std::int32_t ratio_height = JsonIntegerOrFlag(input.at("ratio_h"));
  const std::int32_t width = JsonIntegerOrFlag(input.at("disp_w"));
  const std::int32_t height = JsonIntegerOrFlag(input.at("disp_h"));
  return {{"value", CardRatioText(ratio_width, ratio_height, width, height)}};
}

Json ReplayCardBakeSize(const Json& input) {
  const Json& width = input.at("disp_w");
  // Only the two sizes are set, so all other card settings keep the shader's defaults.
  const auto shader = MakeTestCardShader({{"disp_w", width}, {"disp_h", input.at("disp_h")}});
  // As an unsigned number a negative edge becomes very large and fails the limit below.
  const auto edge = static_cast<std::uint32_t>(JsonIntegerOrFlag(input.at("max_edge")));
  // Zero has no bit set and is refused too. The test must precede countr_zero, which gives the
  // exponent only for a power of two: 1024 becomes 10, while 1536 would become 9.
  Require(std::has_single_bit(edge) && edge <= kLargestBakeEdge, "C4D takes a power of two edge");
  const CardSize size = ValueOrThrow(
      TestPatternGLImageSize(shader.get(), std::countr_zero(edge), JsonFlagAt(input, "no_scale")),
      "GetGLImageSize failed");
  return {{"size", {size.width, size.height}}};
}

// Accepts two forms. A "knots" list replaces the gradient completely, and the single values are
// then ignored. Without it the default gradient is used, and each single value that is present
// overrides one field of its first or last knot.
std::vector<OpacityKnot> ReadFadeKnots(const Json& input) {
  std::vector<OpacityKnot> knots;
  if (input.contains("knots")) {
    for (const Json& knot : input["knots"]) {
      knots.push_back({knot.at(0), knot.at(1), knot.at(2), JsonInteger(knot.at(3))});
    }
    return knots;
  }
  knots = DefaultGradientKnots();
  // Each field serves as its own fallback, so a missing key leaves the default. front() and back()
  // need at least one default knot.
  knots.front().value = input.value("lens_alpha", knots.front().value);
  knots.back().position = input.value("end", knots.back().position);
  knots.front().bias = input.value("bias", knots.front().bias);
  return knots;
}

std::vector<double> SampleBeamFadeGradient(const Json& input,
                                           const std::vector<double>& positions) {
  return ValueOrThrow(SampleKnotGradient(ReadFadeKnots(input), positions),
                      "the gradient could not be sampled");
}

Json BeamFadeAlpha(const Json& input) {
  // One position is sampled, so the first value is the answer.
  return {{"value", SampleBeamFadeGradient(input, {JsonNumberAt(input, "s")}).front()}};
}

Json BeamFadeGradient(const Json& input) {
  return {{"values", SampleBeamFadeGradient(input, input.at("t").get<std::vector<double>>())}};
}

Json BeamFadePrefRows(const Json& input) {
  constexpr char kError[] = "the preference ramp could not be sampled";
  const std::int32_t count = IntegerOr(input, "count", 256);
  // The count is tested before sampling starts, so a huge count allocates nothing. Both failures
  // give the same text, and a case cannot tell them apart.
  Require(ListSize(count) <= kMostFadeRows, kError);
  return {{"rows", ValueOrThrow(SamplePrefsGradient(host::GetActiveDocument(), count), kError)}};
}

Json ReplayCasingShader(const Json& input) {
  // The parameters go straight into a container of their own; no shader is allocated. The three
  // sizes and the lens diameter are required, while the offsets and the flag have defaults.
  host::BaseContainer casing;
  Set(casing, DBTEXTURE_CASING_WIDTH, JsonNumberAt(input, "width"));
  Set(casing, DBTEXTURE_CASING_HEIGHT, JsonNumberAt(input, "height"));
  Set(casing, DBTEXTURE_CASING_DEPTH, JsonNumberAt(input, "depth"));
  Set(casing, DBTEXTURE_CASING_LENS_X, input.value("offset_x", 0.0));
  Set(casing, DBTEXTURE_CASING_LENS_Y, input.value("offset_y", 0.0));
  Set(casing, DBTEXTURE_CASING_LENS_DIAMETER, JsonNumberAt(input, "lens_diameter"));
  Set(casing, DBTEXTURE_CASING_UNBRANDED, input.value("unbranded", false));
  const PixelBuffer texture = RenderProjectorTextureToBuffer(casing);
  // A renderer that returns no pixels is reported as "ok": false, not as an exception, and the
  // other members are still filled in.
  return {{"ok", !texture.pixels.empty()},
          {"width", texture.width},
          {"height", texture.height},
          {"rgb", PixelDigest(texture.pixels)}};
}

Json ReplayCasingSave(const Json& input) {
  // Gives each call its own file, so the load below cannot pick up the texture of an earlier case.
  static std::int32_t count = 0;
  // A case can vary the body and the lens diameter. The other three lens values are fixed.
  const CasingParametersCm casing = {
      .Body = {.Width = input.value("body_w", 80.0),
               .Height = input.value("body_h", 40.0),
               .Depth = input.value("body_d", 110.0),
               .LensOffsetX = input.value("lens_x", 0.0),
               .LensOffsetY = input.value("lens_y", 0.0)},
      .Lens = {.Diameter = input.value("lens_diam", 10.0), .L1 = 5, .L2 = 20, .L3 = 15}};
  const host::Filename file =
      ParityScratchFolder() / ("kavel_parity_l11_casing_" + std::to_string(++count) + ".png");
  // A failed save is a result that a case can expect. A saved file that cannot be loaded again is
  // an exception.
  if (!SaveCasingTexturePng(file, casing, ScaledLensExitCm(casing))) return {{"ok", false}};
  const auto saved = host::BaseBitmap::Load(file);
  // The file is read twice, decoded and raw. "rgb" depends on the pixels alone, whereas "file" and
  // "file_bytes" also change when the same pixels are compressed differently.
  const std::optional<std::string> bytes = ReadFile(file);
  Require(saved != nullptr && bytes, "the saved casing does not load");
  return {{"ok", true},
          {"width", saved->GetWidth()},
          {"height", saved->GetHeight()},
          {"rgb", PixelDigest(BitmapRgbBytes(*saved))},
          {"file_bytes", bytes->size()},
          {"file", PixelDigest(std::vector<std::uint8_t>(bytes->begin(), bytes->end()))}};
}

Json FadeRampImage(const Json& input) {
  const Json ramp = GeneratorHookL11("BeamFadeRamp", input);
  // The null test must come first: the lookups below use operator[] on a constant object, which
  // needs the key to be there.
  Require(!ramp.is_null(), "no fade ramp");
  // BitmapToJson writes no alpha_row0 for a bitmap without an alpha channel; 255, fully opaque,
  // stands for that case.
  return {
      {"fnv1a64", ramp["rgba"]}, {"alpha_row0", ramp.value("alpha_row0", 255)}, {"bitmap", ramp}};
}

Json ScreenTileImage(const Json& input) {
  const Json tile = GeneratorHookL11("ScreenFillTile", input);
  Require(!tile.is_null(), "no screen tile");
  return {{"fnv1a64", tile["rgba"]}, {"bitmap", tile}};
}

// Unlike the two functions above, this one passes a null from the hook on as the result's bitmap
// and does not throw.
Json SolidTileImage(const Json& input) {
  return {{"bitmap", GeneratorHookL11("IcSolidTile", input)}};
}

Json NameBandImage(const Json& input) {
  const Json texture = GeneratorHookL11("IcNameBand", input);
  // A null texture gives a null digest, and the test keeps the nested lookup away from it. The
  // digest is the band's "rgb", not "rgba" as for the ramp and the tile.
  return {{"fnv1a64", texture.is_null() ? Json() : texture["band"]["rgb"]}, {"texture", texture}};
}

// Shades a single pixel from plain numbers, without a scene or a bitmap. The fragments keep the
// order of the case's list.
Json ShadePixel(const Json& input) {
  const Json& rgb = input.at("rgb");
  FloatPixel pixel = {rgb.at(0), rgb.at(1), rgb.at(2)};
  std::vector<ValueSample> fragments;
  for (const Json& fragment : input.at("fragments")) {
    fragments.push_back({fragment.at(0), fragment.at(1)});
  }
  LumaShading shading;
  shading.range_min = JsonNumberAt(input, "range_min");
  shading.span = JsonNumberAt(input, "span");
  shading.opacity = static_cast<float>(JsonNumberAt(input, "opacity"));
  shading.show_unlit = JsonFlagAt(input, "show_unlit");
  shading.linear = JsonFlagAt(input, "linear");
  // Called in a statement of its own, so that the pixel's colour is read for the result only after
  // the shading.
  const bool changed = LumaShadePixel(pixel, fragments, shading);
  return {{"changed", changed}, {"rgb", {pixel.r, pixel.g, pixel.b}}};
}

// Registered although it can only throw: the case then fails with this reason and not as an
// unknown function.
Json RefuseNameBandText(const Json&) {
  throw std::runtime_error("not replayable: C4D keeps the band's pixels, not the text it shows");
}

Json RefuseCasingPixels(const Json&) {
  throw std::runtime_error(
      "not replayable: C4D draws its casing at 2048 px, RGB, top row first (see CasingShader)");
}

Json WhiteIcon(const Json& input) {
  const DragIcon icon{JsonIntegerOrFlag(input.at("which"))};
  const std::int32_t size = JsonIntegerOrFlag(input.at("size"));
  // Without an icon, BitmapToJson returns null and so "bitmap" is null. The temporary icon lives
  // until the statement ends, which is long enough for the pointer from get().
  return {{"bitmap", BitmapToJson(ManagerColumnIcon(icon, size).get())}};
}

}  // namespace

// Looks the name up in the table and runs the calculation with the input. Two pairs of names share
// a function: the fade ramp and the name band can each be asked for in two ways. The lambdas go
// straight to GeneratorHookL11, whose own names differ from those of the cases, as with
// GoboBakeSize and GoboEdge. A new calculation can be reached only once it has a row here.
Json ParityLevelL11(const std::string& name, const Json& input) {
  static constexpr Calculation kCalculations[] = {
      {"CardParams", CardParams},
      {"RenderTestCard", RenderTestCard},
      {"CardSamples", CardSamples},
      {"CardModelBehind", [](const Json& in) { return GeneratorHookL11("ModelBehind", in); }},
      {"CardRatioText", CardRatio},
      {"CardBakeSize", ReplayCardBakeSize},
      {"GoboCardWindow", [](const Json& in) { return GeneratorHookL11("GoboWindow", in); }},
      {"GoboBakeSize", [](const Json& in) { return GeneratorHookL11("GoboEdge", in); }},
      {"BeamFadeAlpha", BeamFadeAlpha},
      {"BeamFadeGradient", BeamFadeGradient},
      {"BeamFadePrefRows", BeamFadePrefRows},
      {"BeamFadeRampImage", FadeRampImage},
      {"BeamFadeRamp", FadeRampImage},
      {"ScreenFillTile", ScreenTileImage},
      {"IcSolidTile", SolidTileImage},
      {"NameBandImage", NameBandImage},
      {"IcNameBand", NameBandImage},
      {"WhiteIcon", WhiteIcon},
      {"CasingShader", ReplayCasingShader},
      {"CasingSave", ReplayCasingSave},
      {"LumaShadePixel", ShadePixel},
      {"NameBandText", RefuseNameBandText},
      {"ProceduralCasingTexturePixels", RefuseCasingPixels},
  };
  return Calculate(kCalculations, "unknown L11 function ", name, input);
}

}  // namespace kavel
