// The columns that the catalogue's records are written to. Plain values; thread-safe.
#pragma once

#include "engine/catalogue/records.h"
#include "engine/catalogue/storage/row_statement.h"

namespace kavel {

RowValues ProjectorValues(const ProjectorRow& row);
RowValues LensValues(const LensRow& row);
RowValues RelationValues(const RelationRow& row);
RowValues AccessoryValues(const AccessoryRow& row);

}  // namespace kavel
