// What the host offers a module besides scenes: its folder, the console, stored preferences,
// configuration variables.
#pragma once

#include <cstdint>
#include <initializer_list>

#include "host/values/container.h"

namespace host {

// The module's folder; empty when it is not known.
const Filename& GeGetPluginPath();

// One line on the host's console. Any thread.
void ConsolePrint(const String& line);
void ConsoleWarn(const String& line);
// `format` with its "@" filled in order.
String FormatText(const String& format, std::initializer_list<String> values);

// A plug-in's own container in the host's preferences, saved with them and editable in place. The
// pointer stays good until the host ends. Null when nothing was stored.
BaseContainer* GetWorldPluginData(std::int32_t id);
// Replaces it whole. False when the host refuses.
bool SetWorldPluginData(std::int32_t id, const BaseContainer& data);

// Declares a variable and answers the value that it has for this run: that of the switch or the
// environment variable of the same name, else `fallback`.
bool RegisterConfigurationVariable(const char* name, bool fallback, const char* help,
                                   const char* category);

}  // namespace host
