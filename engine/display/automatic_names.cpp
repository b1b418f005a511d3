/*
 * Builds a projector's automatic name from catalogue labels and carries a changed model or lens
 * over into a name that the user may have edited. The name is composed afresh, then compared with
 * the parts of the remembered one, and only the parts that differ are replaced in the current
 * text.
 */
#include "engine/display/automatic_names.h"

#include <string_view>

#include "engine/base/text.h"
#include "engine/catalogue/labels.h"

namespace kavel {
namespace {

constexpr std::string_view kSeparator = " \u2013 ";
constexpr std::string_view kPlainSeparator = " - ";

}  // namespace

AutoName MakeAutoName(const AutoNameLabels& labels) {
  AutoName name;
  name.model = LabelOr(labels.model, labels.model_fallback, "Projector");
  if (labels.with_lens) name.lens = LabelOr(labels.lens, labels.lens_fallback, "Lens");
  // Without a brand the head is the model alone, with no leading space.
  name.head = labels.brand.empty() ? name.model : labels.brand + " " + name.model;
  return name;
}

AutoName ComposeAutoName(const ProjectorDatabase& database, std::int32_t projector,
                         std::int32_t lens) {
  const ProjectorRow* row = projector > 0 ? database.FindProjector(projector) : nullptr;
  if (row == nullptr) return {};
  AutoNameLabels labels;
  labels.brand = LabelOf(database.FindBrand(row->IdBrand));
  labels.model = row->Label;
  labels.model_fallback = row->Ref;
  // An id of 0 or below, or one not found, leaves with_lens false, so the name ends after the head
  // instead of showing a placeholder.
  if (const LensRow* lens_row = lens > 0 ? database.FindLens(lens) : nullptr) {
    labels.with_lens = true;
    labels.lens = lens_row->Label;
    labels.lens_fallback = lens_row->Ref;
  }
  return MakeAutoName(labels);
}

std::string AutoNameFull(const AutoName& name) {
  if (name.lens.empty()) return name.head;
  return name.head + std::string(kSeparator) + name.lens;
}

AutoName SplitAutoName(const std::string& name) {
  // The en dash is tried over the whole name first, and the hyphen counts only if there is none:
  // "A – B - C" gives the head "A" and the lens "B - C".
  for (const std::string_view separator : {kSeparator, kPlainSeparator}) {
    const std::size_t found = name.rfind(separator);
    if (found == std::string::npos) continue;
    return {name.substr(0, found), {}, name.substr(found + separator.size())};
  }
  return {name, {}, {}};
}

AutoRename RenameWithAutoName(const std::string& current, const std::string& remembered,
                              const AutoName& fresh) {
  if (fresh.head.empty()) return {};
  const std::string full = AutoNameFull(fresh);
  // There are no known user words to keep here, so the whole name is replaced.
  if (remembered.empty() || current == remembered) return {true, full, full};
  const AutoName old = SplitAutoName(remembered);
  // With "Left Acme X1 – ZL-2" as the current name, "Acme X1 – ZL-2" remembered, and the fresh
  // parts "Acme X2" and "ZL-3", the lens step gives "Left Acme X1 – ZL-3" and the head step "Left
  // Acme X2 – ZL-3".
  AutoRename result = {true, current, full};
  if (!fresh.lens.empty() && fresh.lens != old.lens) {
    result.new_name = ReplaceAll(result.new_name, old.lens, fresh.lens);
  }
  if ((!old.lens.empty() || fresh.lens.empty()) && old.head != fresh.head) {
    result.new_name = ReplaceAll(result.new_name, old.head, fresh.head);
  }
  // The name still contains the old lens, so remember it for a later lens change to replace.
  if (fresh.lens.empty() && !old.lens.empty()) result.remember = remembered;
  return result;
}

}  // namespace kavel
