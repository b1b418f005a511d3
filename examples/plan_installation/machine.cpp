/*
 * Puts a projector's body and lens into a document as separate, painted objects. AddMachine works
 * out one shift that brings the light's exit point to the wanted place and gives it to both parts,
 * so that they keep their position to each other. Meshes from the settings are used where there
 * are any; otherwise the part is generated from dimensions, which BuiltLens settles for the lens.
 * Builder inserts each part first and paints it afterwards, and writes the textures to files on
 * the way.
 */
#include "machine.h"

#include <filesystem>
#include <stdexcept>

#include "engine/base/save_file.h"
#include "engine/catalogue/textures.h"
#include "plugin/base/host_values.h"
#include "plugin/base/part_objects.h"
#include "plugin/base/scene_objects.h"

namespace kavel {
namespace {

// Refers to the document and the database, which must outlive it; the folder's path is its own
// copy.
class Builder {
 public:
  Builder(host::BaseDocument& document, const ProjectorDatabase& database,
          const std::filesystem::path& textures)
      : document_(document), database_(database), textures_(textures) {}

  // The shift is added to the offset that the part already has. The document takes ownership, so
  // the returned reference is good as long as the object stays in the document.
  host::BaseObject& Add(host::Owned<host::BaseObject> part, const host::Vector& shift) {
    if (!part) throw std::runtime_error("The host could not make a part of the projector.");
    part->SetRelPos(part->GetMl().off + shift);
    AddPhongTag(*part, 80);
    return *document_.InsertObject(std::move(part));
  }

  // A material added later lies beneath earlier ones. `selection` names the faces; empty means all.
  void Paint(host::BaseObject& part, std::int32_t id, const char* selection = "") {
    const PbrMaterialRow* row = database_.FindPbrMaterial(id);
    // An id without a row leaves the part unpainted.
    if (row == nullptr) return;
    host::BaseMaterial* material =
        document_.InsertMaterial(host::BaseMaterial::Alloc(host::Mmaterial));
    // The first character is dropped and the rest read as hexadecimal: "#FF8000" gives red 255,
    // green 128 and blue 0, which become 1, 0.502 and 0.
    const unsigned long rgb = std::stoul(row->AlbedoColor.substr(1), nullptr, 16);
    material->SetParameter(host::MATERIAL_COLOR_COLOR,
                           host::Vector(rgb >> 16, rgb >> 8 & 255, rgb & 255) * (1.0 / 255));
    if (row->AlbedoTextureId > 0) {
      host::BaseShader* shader = material->InsertShader(host::BaseShader::Alloc(host::Xbitmap));
      shader->SetParameter(host::BITMAPSHADER_FILENAME, SaveTexture(row->AlbedoTextureId));
      material->SetParameter(host::MATERIAL_COLOR_SHADER, host::BaseLink(shader));
    }
    auto& tag = static_cast<host::TextureTag&>(*part.MakeTag(host::Ttexture));
    tag.SetMaterial(material);
    tag.SetParameter(host::TEXTURETAG_RESTRICTION, selection);
  }

 private:
  // The host's bitmap shader needs a file.
  std::filesystem::path SaveTexture(std::int32_t id) {
    TextureBlob texture;
    // An empty path means that the texture could not be read or saved. The material keeps its
    // colour in either case.
    if (!database_.ReadTexture(id, texture)) return {};
    std::filesystem::create_directories(textures_);
    const std::filesystem::path file = textures_ / texture.FileName;
    // The size goes along with the pointer, so zero bytes in the image do not end it.
    const auto* bytes = reinterpret_cast<const char*>(texture.FileData.data());
    return SaveFile(file, {bytes, texture.FileData.size()}) ? file : std::filesystem::path();
  }

  host::BaseDocument& document_;
  const ProjectorDatabase& database_;
  std::filesystem::path textures_;
};

// A procedural lens with the catalogue's dimensions, or default ones if it has none.
struct BuiltLens {
  explicit BuiltLens(const ProjectorSettings& settings)
      : casing{settings.CasingBody, settings.CasingLens},
        exit(settings.CasingExit),
        mount(settings.Mount) {
    if (!settings.FallbackLens) return;
    casing = {settings.FallbackBody, settings.FallbackLensParams};
    // Computed from the casing assigned just above, so the order of these lines matters. Casing,
    // exit and mount are replaced together, as they describe one lens.
    exit = ScaledLensExitCm(casing);
    mount = settings.BodyBoxOrigin;
  }

  CasingParametersCm casing;
  LensExitFrame exit;
  Vector3D mount;
};

}  // namespace

double AddMachine(host::BaseDocument& document, const ProjectorDatabase& database,
                  const ProjectorSettings& settings, const host::Vector& lens,
                  const std::filesystem::path& textures) {
  Builder builder(document, database, textures);
  const BuiltLens built_lens(settings);
  // Without a mesh shift, the exit point is the mount plus the exit's offset from it. If that is
  // (0, 12, -30) and `lens` is (0, 300, 0), the shift is (0, 288, 30).
  const host::Vector shift =
      lens + ToHostVector(settings.HasMeshShift ? settings.MeshShift
                                                : -(built_lens.mount + built_lens.exit.LensExit));
  host::BaseObject& body = builder.Add(
      settings.HasBodyMesh ? MakePolygonObjectFromArrays(*settings.BodyMesh)
                           : MakeProceduralBodyObject(ToHostVector(settings.BodySize),
                                                      ToHostVector(settings.BodyBoxOrigin)),
      shift);
  builder.Paint(body, settings.BodyMaterialId);

  if (settings.HasLensMesh) {
    host::BaseObject& mesh = builder.Add(MakePolygonObjectFromArrays(*settings.LensMesh), shift);
    for (const FaceGroup& group : *settings.LensFaceGroups) {
      auto& selection = static_cast<host::SelectionTag&>(*mesh.MakeTag(host::Tpolygonselection));
      // Paint restricts the material to a selection by name, so both must get the same slot name.
      selection.SetName(group.SlotName.c_str());
      for (const std::int32_t face : group.FaceIndices) selection.Select(face);
      builder.Paint(mesh, PickSlotMaterialId(group, false), group.SlotName.c_str());
    }
  } else {
    host::BaseObject& built = builder.Add(
        MakeLensGeneratorObject(built_lens.casing, built_lens.exit, ToHostVector(built_lens.mount)),
        shift);
    // The glass comes first because later materials lie beneath: it keeps its own faces, and the
    // lens material shows on the rest.
    builder.Paint(built, FindLensMaterialIds(database, false).second, kGlassSelection);
    builder.Paint(built, settings.LensMaterialId);
  }
  // The pivot is in the projector's own coordinates. With a shift of 288 and a pivot at -20, the
  // underside is at 268.
  return shift.y + settings.BasePivot.y;
}

}  // namespace kavel
