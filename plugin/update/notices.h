// Texts that both the start-up check and the command show.
#pragma once

namespace kavel {

inline constexpr char kNewerPluginNotice[] =
    "A newer projector database is available, but it requires a newer version of the Kavel Engine "
    "plugin.\n\nYour current database keeps working. Update the plugin to receive the latest "
    "projector data.";

}  // namespace kavel
