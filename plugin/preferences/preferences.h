// The plug-in's page in the host's preferences. The settings themselves are read through
// plugin/base/preferences.h. Main thread.
#pragma once

namespace kavel {

// Also stores the defaults that the preferences lack.
[[nodiscard]] bool RegisterPrefsPage();

}  // namespace kavel
