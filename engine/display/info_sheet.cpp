/*
 * Builds the text of a projector's specification sheet from the catalogue. LayoutInfoSheet gathers
 * one ProjectorSpec for the projector and its lens, and the cell functions each turn a part of it
 * into pairs of caption and text. The frame is looked up separately and affects both the heading
 * and the physical section. For an unknown projector the sheet carries only the reason why it is
 * empty.
 */
#include "engine/display/info_sheet.h"

#include "engine/catalogue/labels.h"
#include "engine/catalogue/projector_database.h"
#include "engine/catalogue/projector_spec.h"
#include "engine/catalogue/stack_frames.h"
#include "engine/display/image_ratio.h"
#include "engine/display/numbers.h"
#include "engine/display/spec_sheet.h"
#include "engine/optics/lens_choice.h"

namespace kavel {
namespace {

std::string RealPair(double first, double second, int decimals, std::string_view suffix = {}) {
  return JoinSpecTexts(
      {SpecRealText(first, decimals, suffix), SpecRealText(second, decimals, suffix)});
}

// The dash appears only between two labels; a single one stands alone.
std::string Subtitle(const ProjectorSpec& spec) {
  const bool both = !spec.BrandLabel.empty() && !spec.SerieLabel.empty();
  return spec.BrandLabel + (both ? " - " : "") + spec.SerieLabel;
}

// The unit is added once, after the joined figures, and not at all if there are none, so that no
// lone "W" appears.
std::string Power(const ProjectorSpec& spec) {
  const std::string watts = JoinSpecTexts({SpecRealText(spec.PowerStrike220, 0, ""),
                                           SpecRealText(spec.PowerNormal220, 0, ""),
                                           SpecRealText(spec.PowerEco220, 0, "")});
  return watts.empty() ? watts : watts + " W";
}

// Equal losses at both ends are shown as one figure instead of a pair.
std::string LightLoss(const ProjectorSpec& spec) {
  if (spec.LuminosityLossW == spec.LuminosityLossT) {
    return SpecRealText(spec.LuminosityLossW, 1, " %");
  }
  return RealPair(spec.LuminosityLossW, spec.LuminosityLossT, 1, " %");
}

std::string LossAtCurrentThrow(const ProjectorSpec& spec, const InfoSheetRequest& request) {
  // Comes before the other checks, so it is shown even for a lens without loss figures.
  if (request.live_several) return "Multiple";
  // One figure of 0 or more is enough; 0 is a real loss, and only negative values count as
  // missing.
  const bool published = spec.LuminosityLossW >= 0 || spec.LuminosityLossT >= 0;
  // Written as a negated comparison so that NaN is refused along with zero and negative ratios.
  if (!spec.RelationFound || !published || !(request.live_tr > 0)) return {};
  // Pairs the wide loss with the smallest ratio and the tele loss with the largest.
  const LensLossFigures figures = {spec.LuminosityLossW, spec.LuminosityLossT,
                                   spec.CommercialRatioMin, spec.CommercialRatioMax};
  return SpecRealText(LensLightLossPercent(figures, request.live_tr).percent, 1, " %");
}

// Without a longest ratio the text is empty, even if the shortest is known. 1.2 and 1.8 give a
// range; 1.2 and 1.2, or 0 and 1.2, give a single ratio.
std::string ThrowRatios(const ProjectorSpec& spec) {
  const double low = spec.CommercialRatioMin;
  const double high = spec.CommercialRatioMax;
  if (!spec.RelationFound || !(high > 0)) return {};
  const std::string longest = FormatNumber(kThreeDecimals, high);
  return low > 0 && low != high ? FormatNumber(kThreeDecimals, low) + " - " + longest : longest;
}

std::vector<InfoSheetCell> ImagingCells(const ProjectorSpec& spec) {
  return {{"CHIP TECHNOLOGY", spec.ChipTechnologyLabel},
          {"LAMP TYPE", spec.LampTypeLabel},
          {spec.QuadPixelActive ? "ENHANCED RESOLUTION" : "NATIVE RESOLUTION",
           SpecMatrixText(spec.EffectiveMatrixH, spec.EffectiveMatrixV)},
          {"IMAGE RATIO",
           InfoSheetRatio(spec.MatrixH, spec.MatrixV, spec.ImageRatioH, spec.ImageRatioV)},
          {"CHIP SIZE", SpecRealText(spec.ChipSizeD, 2, " in")},
          {"REFRESH RATE", SpecRealText(spec.RefreshRate, 0, " Hz")},
          {"CONTRAST", SpecIntText(spec.ContrastRatio, ":1")},
          {"QUAD PIXEL DRIVE", spec.HasQuadPixelDrive ? "Yes" : "No"}};
}

// The catalogue has no figure for the centre.
std::vector<InfoSheetCell> LuminosityCells(const ProjectorSpec& spec) {
  return {{"CENTER LUMENS", ""},
          {"NORMAL (ISO / ANSI)", RealPair(spec.LumensNormalISO, spec.LumensNormalANSI, 0)},
          {"ECO (ISO / ANSI)", RealPair(spec.LumensEcoISO, spec.LumensEcoANSI, 0)}};
}

// The row for stacking with a frame is added last, and only if a frame was found.
std::vector<InfoSheetCell> PhysicalCells(const ProjectorSpec& spec, const FrameChoice& frame) {
  std::vector<InfoSheetCell> cells = {
      {"DIMENSIONS (W x H x D)", SpecSizeText(spec)},
      {"WEIGHT", SpecRealText(spec.Weight, 1, " kg")},
      {"CHASSIS COLOUR", spec.ChassisColorLabel},
      {"LENS MOUNTING", spec.LensMountingLabel},
      {"POWER (STRIKE / NORMAL / ECO)", Power(spec)},
      {"MAX TILT (V / H)", RealPair(spec.VInclination, spec.HInclination, 0, " deg")},
      {"STACK MAX WITH NO FRAME", SpecIntText(spec.StackMaxWNF, "")}};
  if (frame.Found) {
    cells.push_back({"WITH FRAME (TABLE / CEILING)",
                     JoinSpecTexts({SpecIntText(frame.StackMaxTableMount, ""),
                                    SpecIntText(frame.StackMaxCeilingMount, "")})});
  }
  return cells;
}

std::vector<InfoSheetCell> LensCells(const ProjectorSpec& spec, const InfoSheetRequest& request) {
  // Two blank rows keep the section in place when there is no lens.
  if (!spec.LensFound) return {{"MODEL", ""}, {"REFERENCE", ""}};
  std::vector<InfoSheetCell> cells = {{"MODEL", LabelOr(spec.LensLabel, spec.LensModel3DName)},
                                      {"REFERENCE", spec.LensRef},
                                      {"TYPE", spec.LensTypeLabel},
                                      {"F-VALUE", RealPair(spec.MinFValue, spec.MaxFValue, 1)}};
  // The loss rows are left out altogether when not requested, and otherwise come before the throw
  // ratio.
  if (request.loss_shown) {
    cells.push_back({"LIGHT LOSS (WIDE / TELE)", LightLoss(spec)});
    cells.push_back({"AT CURRENT THROW", LossAtCurrentThrow(spec, request)});
  }
  cells.push_back({"THROW RATIO", ThrowRatios(spec)});
  return cells;
}

}  // namespace

InfoSheet LayoutInfoSheet(const InfoSheetRequest& request, const ProjectorDatabase& database) {
  // Unpacked by position, so this depends on the order of the fields in `ids`.
  const auto [projector, lens, frame_ref] = request.ids;
  const ProjectorSpec spec = BuildProjectorSpec(database, projector, lens, request.quad_pixel);
  InfoSheet sheet;
  // Must come before any other use of the spec, as the rest of the sheet assumes a projector that
  // exists.
  if (!spec.Found) {
    sheet.empty_reason = "Model " + std::to_string(projector) + " is not in this database.";
    return sheet;
  }
  sheet.title = LabelOr(spec.Label, spec.Model3DName, "Reference " + std::to_string(projector));
  sheet.subtitle = Subtitle(spec);

  // Only a positive reference is looked up; otherwise the default FrameChoice stands in.
  const FrameChoice frame =
      frame_ref > 0 ? ResolveFrameChoice(database, projector, 0, frame_ref) : FrameChoice();
  const AccessoryRow* accessory = frame.Found ? database.FindAccessory(frame.IdAccessory) : nullptr;
  // The heading names a catalogue frame only if its accessory row exists too. The custom frame
  // needs no row, and in the remaining cases caption and name stay unset.
  if (accessory != nullptr || frame_ref == InfoSheetData::kCustomFrame) {
    sheet.frame_caption = "Frame";
    sheet.frame_name =
        accessory != nullptr ? LabelOr(accessory->Ref, accessory->Label) : "Custom Frame";
  }

  // Sections are listed in display order, and all four are present even when their cells are
  // blank.
  sheet.sections = {{"IMAGING", ImagingCells(spec)},
                    {"LUMINOSITY", LuminosityCells(spec)},
                    {"PHYSICAL AND ELECTRICAL", PhysicalCells(spec, frame)},
                    {"LENS", LensCells(spec, request)}};
  return sheet;
}

// Differs from FormatImageRatio in using a slash and in leaving an unknown ratio empty. With no
// given ratio, 1920 x 1200 becomes "16/10".
std::string InfoSheetRatio(std::int32_t matrix_h, std::int32_t matrix_v, double ratio_h,
                           double ratio_v) {
  const ImageRatio ratio = ImageRatioPair(matrix_h, matrix_v, true, ratio_h, ratio_v);
  if (ratio.width == 0 || ratio.height == 0) return {};
  return std::to_string(ratio.width) + "/" + std::to_string(ratio.height);
}

}  // namespace kavel
