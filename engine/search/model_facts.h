// Readers of one catalogue model that the tables of fields, columns and card rows share. An empty
// text and a negative number mean unknown. Thread-safe.
#pragma once

#include <string>

#include "engine/catalogue/projector_database.h"

namespace kavel {

using ModelText = std::string (*)(const ProjectorDatabase& database, const ProjectorRow& model);
using ModelNumber = double (*)(const ProjectorDatabase& database, const ProjectorRow& model);

template <auto Member>
std::string StoredText(const ProjectorDatabase&, const ProjectorRow& model) {
  return model.*Member;
}

template <auto Member>
double StoredNumber(const ProjectorDatabase&, const ProjectorRow& model) {
  return model.*Member;
}

// The labels of the rows that the model refers to.
std::string BrandLabelOf(const ProjectorDatabase& database, const ProjectorRow& model);
std::string SeriesLabelOf(const ProjectorDatabase& database, const ProjectorRow& model);
std::string ChipLabelOf(const ProjectorDatabase& database, const ProjectorRow& model);
std::string LampLabelOf(const ProjectorDatabase& database, const ProjectorRow& model);
std::string ChassisLabelOf(const ProjectorDatabase& database, const ProjectorRow& model);
std::string MountLabelOf(const ProjectorDatabase& database, const ProjectorRow& model);

// `text` after the brand's label and a hyphen; alone if either is empty.
std::string WithBrandLabel(const ProjectorDatabase& database, const ProjectorRow& model,
                           const std::string& text);

// The lens's label, else its reference, else "Lens".
std::string LensNameOf(const LensRow& lens);

}  // namespace kavel
