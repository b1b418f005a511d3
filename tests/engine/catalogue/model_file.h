// A catalogue file that holds nothing but 3D models and textures, for tests that read them.
#pragma once

#include <string>

#include "tests/engine/catalogue/scratch_catalogue.h"

namespace kavel {

class ModelFile : public ScratchCatalogue {
 public:
  ModelFile()
      : ScratchCatalogue(
            "CREATE TABLE Model3D (Model3DName TEXT, FileFormat TEXT, ModelFile TEXT);"
            "CREATE TABLE Texture (IdTexture INTEGER, FileName TEXT, MimeType TEXT, "
            "FileData BLOB);") {}

  // No text may hold an apostrophe.
  void AddModel(const std::string& name, const std::string& document,
                const std::string& format = "json") const {
    Run("INSERT INTO Model3D VALUES ('" + name + "', '" + format + "', '" + document + "')");
  }
};

}  // namespace kavel
