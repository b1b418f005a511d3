// A document that goes through a file, as from one day to the next.
#pragma once

#include <gtest/gtest.h>

#include "host/scene/document.h"
#include "tests/support/scratch_folder.h"

namespace kavel {

// Saves and closes the document. Returns what the file gives, as the active document.
inline host::BaseDocument* Reopened(host::BaseDocument* document) {
  const ScratchFolder folder;
  const auto file = folder.Path() / "scene";
  EXPECT_TRUE(host::SaveDocument(*document, file));
  host::CloseDocument(document);
  host::BaseDocument* loaded = host::InsertDocument(host::LoadDocument(file));
  host::SetActiveDocument(loaded);
  return loaded;
}

}  // namespace kavel
