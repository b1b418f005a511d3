/*
 * Turns the numbers and labels of a ProjectorSpec into texts for two kinds of sheet.
 * MakeSpecSheetTexts formats a spec that its caller supplies and shows a dash where nothing is
 * known. SpecSheetRows builds the spec from the database, leaves such values empty and ends with
 * rows for the chosen frame. Both draw on the same small formatters, some of which return a dash
 * and others an empty text when there is nothing to show, so a caller has to pick the kind that
 * suits its sheet.
 */
#include "engine/display/spec_sheet.h"

#include <algorithm>
#include <initializer_list>

#include "engine/base/number_text.h"
#include "engine/catalogue/labels.h"
#include "engine/catalogue/queries.h"
#include "engine/display/image_ratio.h"
#include "engine/placement/choice_ids.h"

namespace kavel {
namespace {

// Limit in bytes for the whole text of SpecRealText, suffix included.
constexpr std::size_t kLongestRealText = 63;

// Stands for a figure that the maker does not publish. The catalogue stores those as negative.
constexpr char kUnpublished[] = "N.C";

// The comparison is also false for NaN, which therefore reads as unpublished too. Zero counts as a
// published figure, and the unit is left off when there is no number.
std::string Figure(double value, int decimals, std::string_view unit = "") {
  return value >= 0 ? FixedNumberText(value, decimals).append(unit) : kUnpublished;
}

std::string Joined(std::initializer_list<double> values, int decimals, std::string_view separator) {
  std::string text;
  for (const double value : values) {
    if (!text.empty()) text += separator;
    text += Figure(value, decimals);
  }
  return text;
}

// "-" unless one of the values is positive.
std::string FiguresOrDash(std::initializer_list<double> values, int decimals,
                          std::string_view separator, std::string_view suffix) {
  // Zeros and negatives together still give the dash. One positive value is enough to print them
  // all, and the suffix then follows once at the end: -1 and 80 with " / " and " W" become "N.C /
  // 80 W".
  if (std::ranges::none_of(values, [](double value) { return value > 0; })) return "-";
  return Joined(values, decimals, separator).append(suffix);
}

std::string MatrixWithDriveText(const ProjectorSpec& spec) {
  std::string native = SpecMatrixText(spec.MatrixH, spec.MatrixV);
  // An unknown native matrix hides the drive's matrix as well, and the caller turns the empty text
  // into a dash. 1920 by 1200 driven to 3840 by 2400 gives "1920 x 1200 -> 3840 x 2400 (XPR)".
  if (native.empty() || !spec.HasQuadPixelDrive) return native;
  return native + " -> " + SpecMatrixText(spec.QuadMatrixH, spec.QuadMatrixV) + " (XPR)";
}

std::string ChipSizeText(const ProjectorSpec& spec) {
  if (!(spec.ChipSizeD > 0 || spec.ChipSizeL > 0)) return "-";
  // The inch mark goes through Figure, so an unpublished measure stays without one.
  return Figure(spec.ChipSizeD, 2, "\"") + " diag / " + Figure(spec.ChipSizeL, 2, "\"");
}

std::string InclinationText(const ProjectorSpec& spec) {
  if (!(spec.VInclination > 0 || spec.HInclination > 0)) return "-";
  return Figure(spec.VInclination, 0, "°") + " / " + Figure(spec.HInclination, 0, "°");
}

std::string FNumbersText(const ProjectorSpec& spec) {
  if (!(spec.MinFValue > 0 || spec.MaxFValue > 0)) return "-";
  // Drops the F for an unpublished end, so that -1 and 2.5 read "N.C - F2.5".
  const auto stop = [](double value) { return (value >= 0 ? "F" : "") + Figure(value, 1); };
  return stop(spec.MinFValue) + " - " + stop(spec.MaxFValue);
}

std::string RatioText(const ProjectorSpec& spec) {
  // Both parts must be positive, which also keeps the division away from zero.
  if (!(spec.ImageRatioH > 0 && spec.ImageRatioV > 0)) return {};
  return FixedNumberText(spec.ImageRatioH / spec.ImageRatioV, 2) + ":1";
}

std::string SizeInCentimetres(const ProjectorSpec& spec) {
  // Stricter than SpecSizeText: one missing side empties the whole text, so "N.C" cannot appear
  // here.
  if (!(spec.Width > 0 && spec.Height > 0 && spec.Depth > 0)) return {};
  return Joined({spec.Width * 100, spec.Height * 100, spec.Depth * 100}, 0, " x ");
}

void AppendFrameRows(const ProjectorDatabase& database, std::int32_t projector,
                     std::int32_t frame_choice, std::vector<SpecSheetRow>& rows) {
  // No return follows. The lookup below still runs for the custom choice and decides whether more
  // rows come.
  if (frame_choice == kCustomFrameChoice) rows.push_back({"FRAME", "Custom Frame"});
  const OfferedFrame offered = FrameOf(database, projector, DatabaseIdFromChoiceId(frame_choice));
  if (offered.frame == nullptr) return;
  // FrameOf has to supply the accessory together with the frame, since only the frame is tested.
  rows.push_back({"FRAME", LabelOr(offered.accessory->Ref, offered.accessory->Label)});
  // A limit of 3 on the table and 0 on the ceiling shows as "3 / N.C". With neither, the row stays
  // and its value is empty.
  rows.push_back({"STACK WITH FRAME (TABLE / CEILING)",
                  JoinSpecTexts({SpecIntText(offered.frame->StackMaxTableMount, ""),
                                 SpecIntText(offered.frame->StackMaxCeilingMount, "")})});
}

}  // namespace

SpecSheetTexts MakeSpecSheetTexts(const ProjectorSpec& spec) {
  if (!spec.Found) return {};
  // Designated initialisers have to keep the declaration order of SpecSheetTexts. The four lens
  // members are left out and keep their default dash unless a lens was found.
  SpecSheetTexts texts{
      .brand = SpecTextOrDash(spec.BrandLabel),
      .model = SpecTextOrDash(spec.DisplayName),
      .reference = SpecTextOrDash(spec.Ref),
      .chip_technology = SpecTextOrDash(spec.ChipTechnologyLabel),
      .lamp_type = SpecTextOrDash(spec.LampTypeLabel),
      .matrix = SpecTextOrDash(MatrixWithDriveText(spec)),
      .image_ratio =
          FormatImageRatio(spec.MatrixH, spec.MatrixV, spec.ImageRatioH, spec.ImageRatioV),
      .quad_pixel_drive = spec.HasQuadPixelDrive ? "Yes" : "No",
      .chip_size = ChipSizeText(spec),
      .refresh_rate = FiguresOrDash({spec.RefreshRate}, 0, "", " Hz"),
      .contrast = SpecTextOrDash(SpecIntText(spec.ContrastRatio, ":1")),
      .normal_lumens = LumenPairText(spec.LumensNormalISO, spec.LumensNormalANSI),
      .eco_lumens = LumenPairText(spec.LumensEcoISO, spec.LumensEcoANSI),
      .size = SpecTextOrDash(SpecSizeText(spec)),
      .weight = FiguresOrDash({spec.Weight}, 1, "", " kg"),
      .chassis_colour = SpecTextOrDash(spec.ChassisColorLabel),
      .lens_mounting = SpecTextOrDash(spec.LensMountingLabel),
      .power = FiguresOrDash({spec.PowerNormal220, spec.PowerEco220, spec.PowerStrike220}, 0, " / ",
                             " W"),
      .inclination = InclinationText(spec),
      .stack_limit = SpecTextOrDash(SpecIntText(spec.StackMaxWNF, ""))};
  if (!spec.LensFound) return texts;
  texts.lens_reference = SpecTextOrDash(spec.LensRef);
  texts.lens_name = SpecTextOrDash(spec.LensDisplayName);
  texts.lens_type = SpecTextOrDash(spec.LensTypeLabel);
  texts.f_numbers = FNumbersText(spec);
  return texts;
}

std::vector<SpecSheetRow> SpecSheetRows(const ProjectorDatabase* database, std::int32_t projector,
                                        std::int32_t frame_choice) {
  if (database == nullptr || projector < 1) return {};
  const ProjectorSpec spec = BuildProjectorSpec(*database, projector, 0, false);
  if (!spec.Found) return {};
  std::vector<SpecSheetRow> rows = {
      {"RESOLUTION", SpecMatrixText(spec.MatrixH, spec.MatrixV)},
      {"RATIO", RatioText(spec)},
      {"CHIP", spec.ChipTechnologyLabel},
      {"LUMENS (ISO / ANSI)", SpecPairText(spec.LumensNormalISO, spec.LumensNormalANSI, " lm")},
      {"ECO (ISO / ANSI)", SpecPairText(spec.LumensEcoISO, spec.LumensEcoANSI, " lm")},
      {"CONTRAST", SpecIntText(spec.ContrastRatio, ":1")},
      {"WEIGHT", SpecRealText(spec.Weight, 1, " kg")},
      {"POWER", SpecRealText(spec.PowerNormal220, 0, " W")},
      {"REFRESH", SpecRealText(spec.RefreshRate, 0, " Hz")},
      {"MAX STACK", SpecIntText(spec.StackMaxWNF, "")},
      {"TILT", SpecRealText(spec.VInclination, 0, " deg")},
      {"SIZE (CM)", SizeInCentimetres(spec)},
  };
  AppendFrameRows(*database, projector, frame_choice, rows);
  return rows;
}

std::string SpecTextOrDash(const std::string& text) {
  return text.empty() ? "-" : text;
}

std::string LumenPairText(double iso, double ansi) {
  return FiguresOrDash({iso, ansi}, 0, " / ", " lm");
}

std::string SpecRealText(double value, int decimals, std::string_view suffix) {
  // The negated test gives an empty text for NaN as well. Zero passes, unlike in SpecIntText,
  // where it counts as unpublished.
  if (!(value >= 0)) return {};
  return FixedNumberText(value, decimals).append(suffix).substr(0, kLongestRealText);
}

std::string SpecIntText(std::int32_t value, std::string_view suffix) {
  return value > 0 ? std::to_string(value).append(suffix) : std::string();
}

std::string SpecMatrixText(std::int32_t width, std::int32_t height) {
  if (width < 1 || height < 1) return {};
  return std::to_string(width) + " x " + std::to_string(height);
}

std::string SpecSizeText(const ProjectorSpec& spec) {
  if (!(spec.Width > 0 || spec.Height > 0 || spec.Depth > 0)) return {};
  // Sides of 0.5, -1 and 0.4 give "0.500 x N.C x 0.400 m".
  return Joined({spec.Width, spec.Height, spec.Depth}, 3, " x ") + " m";
}

std::string JoinSpecTexts(std::initializer_list<std::string> texts) {
  if (std::ranges::all_of(texts, &std::string::empty)) return {};
  std::string joined;
  for (const std::string& text : texts) {
    // Works as a test for the first item because an empty text is replaced before it is added, so
    // joined has content after one round.
    if (!joined.empty()) joined += " / ";
    joined += text.empty() ? kUnpublished : text;
  }
  return joined;
}

std::string SpecPairText(double first, double second, std::string_view suffix) {
  std::string text = JoinSpecTexts({SpecRealText(first, 0, ""), SpecRealText(second, 0, "")});
  // A half-known pair gets no unit: 500 and -1 give "500 / N.C", where LumenPairText gives "500 /
  // N.C lm". The test also keeps the suffix from standing alone when both are negative.
  if (first >= 0 && second >= 0) text += suffix;
  return text;
}

}  // namespace kavel
