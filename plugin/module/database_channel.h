// Which server the catalogue's updates come from. Fixed when the module is loaded.
#pragma once

namespace kavel {

bool UsesBetaDatabase();

}  // namespace kavel
