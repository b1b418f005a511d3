// The update channel: which server the catalogue is updated from. Safe on any thread.
#pragma once

namespace kavel {

// The first call, made when the module is loaded, registers the host's configuration variable and
// fixes the result.
bool UsesBetaDatabase();

}  // namespace kavel
