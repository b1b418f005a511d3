// System services for modules: the module's folder, the console, stored preferences, configuration
// variables.
#pragma once

#include <cstdint>
#include <initializer_list>

#include "host/values/container.h"

namespace host {

// The module's folder; empty when it is not known.
const Filename& GeGetPluginPath();

// Prints one line to the host's console. Any thread.
void ConsolePrint(const String& line);
void ConsoleWarn(const String& line);
// Notes that a task of the command line failed. A host without a user prints the reason when it
// ends, and exits with code 1; the application does neither. Main thread.
void FailCommandLine(const String& reason);
// Replaces each "@" in `format` with the next value.
String FormatText(const String& format, std::initializer_list<String> values);

// A plug-in's own container in the host's preferences, saved with them and editable in place. The
// pointer stays valid until the host ends. Null when nothing was stored.
BaseContainer* GetWorldPluginData(std::int32_t id);
// Replaces the whole container. Returns false if the host refuses.
bool SetWorldPluginData(std::int32_t id, const BaseContainer& data);

enum WorldPreferences : std::int32_t {
  WORLD_VIEW_LIGHTS = 1072,         // how many lights a view may use
  WORLD_VIEW_SHADOW_LIGHTS = 1073,  // and how many of them may cast shadows
};
// The host's own preferences, saved and editable in the same way. Null when they are unavailable.
// Main thread.
BaseContainer* GetWorldContainerInstance();

// Declares a variable and returns its value for this run: that of the command-line switch or the
// environment variable of the same name, or else `fallback`.
bool RegisterConfigurationVariable(const char* name, bool fallback, const char* help,
                                   const char* category);

}  // namespace host
