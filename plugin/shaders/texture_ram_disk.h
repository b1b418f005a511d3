// A process-wide in-memory folder for generated bitmaps that scene objects refer to by URL, such as
// gobos. It is created on first use, and again after a release or a failure. Any thread.
#pragma once

#include <optional>

#include "host/pictures/bitmap.h"
#include "host/system/ram_disk.h"

namespace kavel {

// The URL of the file of that name, whether it exists or not.
host::Result<host::Url> RamDiskTextureUrl(const host::String& name);

// Returns the URL's text, to be used as a texture path, or nullopt on failure. Only the first
// failure of a run is reported on the console, and a null bitmap never is.
[[nodiscard]] std::optional<host::String> WriteRamDiskTexture(const host::BaseBitmap* bitmap,
                                                              const host::String& name,
                                                              host::ImageFormat format);

// Neither of these creates the disk.
bool RamDiskTextureExists(const host::String& name);
// Ignores failures.
void DeleteRamDiskTexture(const host::String& name);

// Drops the disk and all its files.
void ReleaseTextureRamDisk();

}  // namespace kavel
