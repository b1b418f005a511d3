/*
 * Holds the constant table of searchable fields and finds entries in it by key. An entry couples a
 * key and a menu label with the one reader that suits its kind: a function pointer, a member
 * pointer or a lens test. Readers therefore look at the kind first and then at the matching
 * member. The table is fixed at compile time, so pointers to its entries stay valid, and
 * IndexOfField turns such a pointer back into a position.
 */
#include "engine/search/fields.h"

#include <algorithm>
#include <string>

namespace kavel {
namespace {

using Row = ProjectorRow;

std::string MatrixText(const ProjectorDatabase&, const Row& model) {
  // A matrix of 3840 by 2160 gives "3840x2160", the form that the label of this field shows.
  return std::to_string(model.MatrixH) + "x" + std::to_string(model.MatrixV);
}

constexpr SearchField Text(std::string_view key, std::string_view label, ModelText text) {
  return {.key = key, .kind = SearchFieldKind::kText, .label = label, .text = text};
}

template <auto Member>
constexpr SearchField Number(std::string_view key, std::string_view unit, std::string_view label) {
  // The values are positional and must follow the order of the members in SearchField; the null
  // fills `text`, which stands before `number`.
  return {key, SearchFieldKind::kNumber, unit, label, nullptr, StoredNumber<Member>};
}

constexpr SearchField YesNo(std::string_view key, std::string_view label, bool Row::* flag) {
  return {.key = key, .kind = SearchFieldKind::kYesNo, .label = label, .flag = flag};
}

constexpr SearchField Lens(std::string_view key, std::string_view label, LensTest test) {
  return {.key = key, .kind = SearchFieldKind::kLens, .label = label, .lens_test = test};
}

// Keys must be distinct and in lower case, since the lookup compares them exactly and takes the
// first match. The order of the entries is the one that IndexOfField reports.
constexpr SearchField kFields[] = {
    Text(kBrandKey, "Brand", BrandLabelOf),
    Text("serie", "Commercial series", SeriesLabelOf),
    Text("label", "Projector label", StoredText<&Row::Label>),
    Text("ref", "Reference", StoredText<&Row::Ref>),
    Text("model", "Model name", StoredText<&Row::Model3DName>),
    Text("chip", "Chip technology", ChipLabelOf),
    Text("lamp", "Lamp type", LampLabelOf),
    Text("chassis", "Chassis color", ChassisLabelOf),
    Text("mount", "Lens mounting", MountLabelOf),
    Text("res", "Resolution (e.g. 3840x2160)", MatrixText),
    Number<&Row::LumensNormalISO>(kLumensKey, "lm", "Brightness normal ISO (lm)"),
    Number<&Row::LumensNormalANSI>("lumensansi", "lm", "Brightness normal ANSI (lm)"),
    Number<&Row::LumensEcoISO>("ecolumens", "lm", "Brightness eco ISO (lm)"),
    Number<&Row::Weight>("weight", "kg", "Weight (kg)"),
    Number<&Row::ContrastRatio>("contrast", "", "Contrast ratio"),
    Number<&Row::PowerNormal220>("power", "W", "Power normal (W)"),
    Number<&Row::Width>("width", "m", "Width (m)"),
    Number<&Row::Height>("height", "m", "Height (m)"),
    Number<&Row::Depth>("depth", "m", "Depth (m)"),
    Number<&Row::RefreshRate>("refresh", "Hz", "Refresh rate (Hz)"),
    Number<&Row::StackMaxWNF>("stack", "", "Max stack"),
    Number<&Row::MatrixH>("hpix", "px", "Horizontal pixels"),
    Number<&Row::MatrixV>("vpix", "px", "Vertical pixels"),
    YesNo("quad", "Quad Pixel Drive (yes/no)", &Row::HasQuadPixelDrive),
    Lens("lens", "Compatible lens name", LensTest::kLensName),
    Lens("lenstype", "Lens type", LensTest::kLensType),
    Lens("throw", "Throw ratio (e.g. <0.8, 1.2-2.0)", LensTest::kThrowRatio),
    Lens("fvalue", "Lens aperture f/ (e.g. <2.8)", LensTest::kAperture),
};

struct Alias {
  std::string_view alias;
  std::string_view key;
};

// An alias is resolved once only, so its key must be one from kFields and not another alias.
constexpr Alias kAliases[] = {
    {"tr", "throw"},      {"f", "fvalue"},      {"series", "serie"},    {"resolution", "res"},
    {"chiptech", "chip"}, {"lamptype", "lamp"}, {"lensmount", "mount"}, {"qpd", "quad"},
};

}  // namespace

std::span<const SearchField> SearchFields() {
  return kFields;
}

std::size_t IndexOfField(const SearchField& field) {
  // `field` must be an element of kFields itself. A copy has an unrelated address, for which the
  // subtraction is undefined.
  return static_cast<std::size_t>(&field - kFields);
}

const SearchField* FindSearchField(std::string_view key) {
  // An alias replaces the key before the table is searched: "tr" becomes "throw", while "throw"
  // matches no alias and goes on unchanged.
  const Alias* alias = std::ranges::find(kAliases, key, &Alias::alias);
  if (alias != std::end(kAliases)) key = alias->key;
  const SearchField* field = std::ranges::find(kFields, key, &SearchField::key);
  return field != std::end(kFields) ? field : nullptr;
}

}  // namespace kavel
