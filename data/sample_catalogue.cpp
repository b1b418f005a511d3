/*
 * Converts the entry tree into the rows of the catalogue database. BuildSampleCatalogue reads the
 * text, opens one transaction on a temporary file and lets SampleCatalogue walk materials, brands,
 * series and models; the finished file then replaces the old one and gets its manifest. A model
 * writes its projector first, then its lenses and last the body's accessories, because later rows
 * need earlier ids. Lenses, accessories, textures and 3D models can be shared, so maps remember
 * what has been written. A failure before the commit throws and leaves the old file in place.
 */
#include "data/sample_catalogue.h"

#include <cmath>
#include <map>
#include <set>
#include <sstream>
#include <stdexcept>

#include "data/accessory_model.h"
#include "data/entry.h"
#include "data/lens_figures.h"
#include "data/lens_model.h"
#include "data/mesh_document.h"
#include "engine/base/number_text.h"
#include "engine/base/read_file.h"
#include "engine/catalogue/manifest.h"
#include "engine/catalogue/storage/database_writer.h"
#include "engine/catalogue/storage/manifest_writer.h"
#include "engine/catalogue/storage/schema.h"

namespace kavel {
namespace {

// The error is taken by reference, so a message stored by the writer call in the same argument
// list is seen here whichever argument is evaluated first.
void Check(bool done, const std::string& error) {
  if (!done) throw std::runtime_error("the catalogue's file: " + error);
}

// The catalogue's value for a figure that the maker does not state.
constexpr double kUnknown = -1;

// The text has to say "unknown" outright; a missing key still fails.
double NumberOrUnknown(const Entry& entry, std::string_view key) {
  return entry.Text(key) == "unknown" ? kUnknown : entry.Number(key);
}

// Rounds to a whole number. Unknown if either figure is.
double PercentOf(double value, double percent) {
  // Without the test, 500 watts at an unknown percentage would give 500 * -1 / 100 = -5.
  return value == kUnknown || percent == kUnknown ? kUnknown : std::round(value * percent / 100);
}

struct Chip {
  std::int32_t columns;
  std::int32_t rows;
  double diagonal;  // inches

  // Splits the diagonal in proportion to the pixels: 1 inch with 1920 x 1200 is 1920 / 2264.16 =
  // 0.848 inches wide.
  double Width() const { return diagonal * columns / std::hypot(columns, rows); }
  double Aspect() const { return static_cast<double>(rows) / columns; }
};

Chip ReadChip(const Entry& scope) {
  // The scope may be a model or a lens; for a lens this finds the chip that applies where the lens
  // is defined, not that of the model using it.
  const Entry& chip = scope.Get("chip");
  const std::vector<double> pixels = chip.Numbers("pixels", 2);
  return {static_cast<std::int32_t>(pixels[0]), static_cast<std::int32_t>(pixels[1]),
          chip.Number("diagonal")};
}

std::string DrawnAs(const Entry& part) {
  // The nearest setting counts, so one entry on an outer level can serve many parts.
  return part.Choice("drawn", {"mesh", "preset", "no"});
}

BodyShape ReadBody(const Entry& body) {
  const std::vector<double> size = body.Numbers("size", 3);
  const std::vector<double> mount = body.Numbers("mount", 2);
  return {size[0], size[1], size[2], mount[0], mount[1], body.Number("opening", 0)};
}

// Writes one tree through a writer whose transaction the caller has opened and later commits. Some
// maps are keyed by entry address, so the tree must outlive the object.
class SampleCatalogue {
 public:
  SampleCatalogue(std::filesystem::path source, ProjectorDatabaseWriter& writer)
      : source_(std::move(source)), writer_(writer) {}

  void Write(const Entry& root) {
    // Materials go first wherever they stand in the text, since projectors, lenses and accessories
    // look up their ids.
    for (const Entry* material : root.All("material")) AddMaterial(*material);
    for (const Entry* brand : root.All("brand")) {
      const std::int32_t id = Id(writer_.InsertBrand(brand->value, &error_));
      for (const Entry* series : brand->All("series")) AddSeries(*series, id);
    }
  }

 private:
  std::int32_t Id(std::int32_t id) {
    Check(id > 0, error_);
    return id;
  }
  void Add(const std::string& table, const RowValues& row) {
    Check(writer_.Run(InsertRow(table, row), &error_), error_);
  }
  std::int32_t Lookup(const std::string& table, const std::string& label) {
    return Id(writer_.GetOrCreateLookupRow(table, label, &error_));
  }

  void AddMaterial(const Entry& material) {
    // Ids follow the map's size, so they run 1, 2, 3 as long as the names differ.
    const auto id = static_cast<std::int32_t>(materials_.size() + 1);
    materials_[material.value] = id;
    const std::string glow = material.Text("glow", "");
    // A # would start a comment in the source text, so colours are written there without it and
    // get it here. TextureOf runs while the row is built, so a new texture's row precedes the
    // material's.
    Add("PbrMaterial", {{"IdPbrMaterial", id},
                        {"Label", material.value},
                        {"AlbedoTextureId", OptionalId(TextureOf(material))},
                        {"AlbedoColor", "#" + material.Text("colour")},
                        {"RoughnessValue", material.Number("roughness")},
                        {"MetalnessValue", material.Number("metalness", 0)},
                        {"EmissiveColor", glow.empty() ? SqlValue() : SqlValue("#" + glow)},
                        {"EmissiveIntensity", glow.empty() ? 0.0 : 1.0}});
  }

  std::int32_t TextureOf(const Entry& material) {
    const std::string name = material.Text("texture", "");
    if (name.empty()) return 0;
    // The new id is computed before the insertion, so the first texture gets 1. For a known name
    // the stored id is kept and the file is not read again.
    const auto [known, is_new] =
        textures_.try_emplace(name, static_cast<std::int32_t>(textures_.size() + 1));
    if (is_new) {
      const auto bytes = ReadFile(source_ / "textures" / name);
      if (!bytes) material.Get("texture").Fail("no file textures/" + name);
      Add("Texture", {{"IdTexture", known->second},
                      {"FileName", name},
                      {"MimeType", "image/png"},
                      {"FileData", SqlBlob{*bytes}}});
    }
    return known->second;
  }

  std::int32_t MaterialOf(const Entry& user, const std::string& name) {
    const auto material = materials_.find(name);
    if (material == materials_.end()) user.Fail("no material " + name);
    return material->second;
  }

  void AddSeries(const Entry& series, std::int32_t brand) {
    // Reading the year makes it required and marks it as used, which CheckAllUsed insists on.
    series.Get("year");  // not stored, but tests check the models against it
    const std::int32_t id = ++series_;
    Add("Series", {{"IdSerie", id}, {"IdBrand", brand}, {"Label", series.value}});
    for (const Entry* model : series.All("model")) AddModel(*model, brand, id);
  }

  void AddModel(const Entry& model, std::int32_t brand, std::int32_t series) {
    const Entry& body = model.Get("body");
    const std::int32_t projector = AddProjector(model, body, brand, series);
    // Models that refer to the same list get the same Entry objects, which lets LensOf recognise a
    // lens.
    const std::vector<const Entry*> lenses = model.Get("lenses").All("lens");
    for (std::size_t i = 0; i < lenses.size(); ++i) {
      AddRelation(model, projector, *lenses[i], brand, static_cast<std::int32_t>(i + 1));
    }
    // Runs after the lenses, because AddConflicts looks up ids that AddRelation has stored in
    // lenses_.
    for (const char* kind : {"frame", "accessory"}) {
      for (const Entry* accessory : body.All(kind)) {
        const std::int32_t id = AccessoryOf(*accessory, body, brand);
        Check(writer_.UpsertProjectorAccessory({projector, id}, &error_), error_);
        AddConflicts(*accessory, id, projector, lenses);
      }
    }
  }

  std::int32_t AddProjector(const Entry& model, const Entry& body, std::int32_t brand,
                            std::int32_t series) {
    const Chip chip = ReadChip(model);
    const std::vector<double> ratio = model.Get("chip").Numbers("ratio", 2);
    const BodyShape shape = ReadBody(body);
    const double lumens = model.Number("lumens"), watts = NumberOrUnknown(model, "watts");
    // The first percentage is for light, the second for power; a single number serves both.
    const std::vector<double> eco = model.Numbers("eco", 2);
    const std::vector<double> tilt = model.Numbers("tilt", 2);
    const bool has_iso = model.Choice("measured", {"ISO", "ANSI"}) == "ISO";

    ProjectorRow row;
    row.IdBrand = brand;
    row.Label = model.parent->value + " " + model.value;
    row.Ref = model.Text("code") + "-" + model.value;
    row.MatrixH = chip.columns;
    row.MatrixV = chip.rows;
    row.Width = shape.width;
    row.Height = shape.height;
    row.Depth = shape.depth;
    row.Model3DName = BodyModel(body, shape);
    row.StackMaxWNF = static_cast<std::int32_t>(body.Number("stack", 1));
    if (row.StackMaxWNF > 1) row.StackHeightWNF = shape.height;
    row.IdChipTechnology =
        std::to_string(Lookup("ChipTechnology", model.Get("chip").Text("technology")));
    row.ChipSizeD = chip.diagonal;
    row.ChipSizeL = Rounded(chip.Width(), 2);
    row.IdLampType = std::to_string(Lookup("LampType", model.Text("lamp")));
    // ISO lumens are converted to ANSI by the stated percentage, but ANSI lumens leave ISO
    // unknown. With 10000 ISO lumens, 90 percent for ANSI and 80 for eco, the four values are
    // 10000, 9000, 8000 and 7200.
    row.LumensNormalISO = has_iso ? lumens : kUnknown;
    row.LumensNormalANSI = has_iso ? PercentOf(lumens, model.Number("ansi")) : lumens;
    row.LumensEcoISO = PercentOf(row.LumensNormalISO, eco[0]);
    row.LumensEcoANSI = PercentOf(row.LumensNormalANSI, eco[0]);
    row.ImageRatioH = ratio[0];
    row.ImageRatioV = ratio[1];
    row.Weight = NumberOrUnknown(model, "weight");
    row.PowerNormal220 = watts;
    row.PowerEco220 = PercentOf(watts, eco[1]);
    row.HasQuadPixelDrive = model.Text("quad", "no") == "yes";
    row.IdPbrMaterial = MaterialOf(model, "Casing " + model.Text("colour"));
    row.RefreshRate = model.Number("hertz");
    row.ContrastRatio = static_cast<std::int32_t>(model.Number("contrast"));
    row.VInclination = tilt[0];
    row.HInclination = tilt[1];
    row.PowerStrike220 = PercentOf(watts, model.Number("strike", kUnknown));
    row.IdChassisColor = Lookup("ChassisColor", model.Text("colour"));
    row.IdLensMounting = Lookup("LensMounting", model.Text("mounting", "Interchangeable"));
    row.IdSerie = series;
    return Id(writer_.InsertProjector(row, &error_));
  }

  void AddRelation(const Entry& model, std::int32_t projector, const Entry& lens,
                   std::int32_t brand, std::int32_t position) {
    const Chip chip = ReadChip(model);
    // The same lens throws a wider picture from a larger chip.
    const double scale = ReadChip(lens).Width() / chip.Width();
    const std::vector<double> ratio = lens.Numbers("throw", 2);

    RelationRow row;
    row.IdProjector = projector;
    row.IdLens = LensOf(lens, brand);
    // With a lens chip 0.8 wide and a model chip 1 wide the scale is 0.8, and a throw of 1.2 to
    // 1.8 becomes 0.96 to 1.44.
    row.CommercialRatioMin = Rounded(ratio[0] * scale, 2);
    row.CommercialRatioMax = Rounded(ratio[1] * scale, 2);
    const ThrowFormulas wide = FormulasOf(lens, row.CommercialRatioMin, chip.columns, chip.rows);
    const ThrowFormulas tele = FormulasOf(lens, row.CommercialRatioMax, chip.columns, chip.rows);
    row.FormulaRatioLWSW = wide.from_width;
    row.FormulaRatioLTSW = tele.from_width;
    row.FormulaRatioLWL = wide.from_distance;
    row.FormulaRatioLTL = tele.from_distance;
    // The outline depends on the model's aspect, so it is stored for the pair of projector and
    // lens, not with the shared lens.
    row.ImageCirclePolygon = ImageCircleText(lens, chip.Aspect());
    row.IsDefault = position == 1;
    row.CenterLensX = lens.Number("aside", 0) / 100;
    // The rise is a percentage of picture height, stored in picture widths: 50 percent at an
    // aspect of 0.625 gives 0.3125.
    row.CenterLensY = Rounded(lens.Number("rise", 0) / 100 * chip.Aspect(), 6);
    row.PriorityLensesRange = static_cast<std::int32_t>(lens.Number("rank", position));
    // The loss must be stated; "unknown" keeps the row's default values.
    if (lens.Text("loss") != "unknown") {
      const std::vector<double> loss = lens.Numbers("loss", 2);
      row.LuminosityLossW = loss[0];
      row.LuminosityLossT = loss[1];
    }
    Check(writer_.UpsertRelation(row, &error_), error_);
    for (const Entry* accessory : lens.All("accessory")) {
      const std::int32_t id = AccessoryOf(*accessory, model.Get("body"), brand);
      Check(writer_.UpsertRelationAccessory({projector, row.IdLens, id}, &error_), error_);
    }
  }

  std::int32_t LensOf(const Entry& lens, std::int32_t brand) {
    // A new map element starts at 0, which means not written yet. The reference stays valid
    // because std::map does not move its elements. A lens that several brands share keeps the
    // brand of its first use.
    std::int32_t& id = lenses_[&lens];
    if (id > 0) return id;
    const std::vector<double> ratio = lens.Numbers("throw", 2), aperture = lens.Numbers("f", 2);
    // Exact comparison works, because a single number in the text is copied to both ends.
    const bool fixed = ratio[0] == ratio[1];
    LensRow row;
    row.Ref = lens.value;
    row.Label = lens.value + " " + ShortNumberText(ratio[0]) +
                (fixed ? "" : "-" + ShortNumberText(ratio[1])) + ":1";
    row.Model3DName = LensModel(lens);
    row.IdBrand = brand;
    row.Weight = lens.Number("weight", kUnknown);
    row.IdPbrMaterial = materials_.at("LensBody");
    row.IdLensType = Lookup("LensType", LensTypeOf(ratio[0], ratio[1]));
    row.MinFValue = aperture[0];
    row.MaxFValue = aperture[1];
    return id = Id(writer_.InsertLens(row, &error_));
  }

  std::int32_t AccessoryOf(const Entry& accessory, const Entry& body, std::int32_t brand) {
    // As in LensOf, 0 means not written yet. The 3D model is made for the body of the first use
    // and shared afterwards.
    std::int32_t& id = accessories_[&accessory];
    if (id > 0) return id;
    const bool is_frame = accessory.key == "frame";
    AccessoryRow row;
    row.Label = accessory.value;
    row.Ref = accessory.Text("code") + "-" + accessory.value;
    row.IdAccessoryType =
        Lookup("AccessoryType", is_frame ? "Stacking frame" : accessory.Text("type"));
    row.IdBrand = brand;
    row.Weight = accessory.Number("weight");
    row.IdPbrMaterial = MaterialOf(accessory, accessory.Text("surface"));
    row.Model3DName = AccessoryModel(accessory, body, row.Ref);
    // Stored before the frame row, which refers to the accessory by this id.
    id = Id(writer_.InsertAccessory(row, &error_));
    if (!is_frame) return id;

    AccessoryFrameRow frame;
    frame.IdAccessory = id;
    frame.IdFrameType = Lookup("FrameType", accessory.Text("type"));
    frame.StackMaxTableMount = static_cast<std::int32_t>(accessory.Number("table", kUnknown));
    frame.StackMaxCeilingMount = static_cast<std::int32_t>(accessory.Number("truss", kUnknown));
    frame.StackHeight = accessory.Number("pitch");
    Check(writer_.UpsertAccessoryFrame(frame, &error_), error_);
    return id;
  }

  void AddConflicts(const Entry& accessory, std::int32_t id, std::int32_t projector,
                    const std::vector<const Entry*>& lenses) {
    for (const auto& [key, type] :
         {std::pair{"shadowed", kShadowed}, std::pair{"collides", kCollides}}) {
      // The value is a list of lens names separated by blanks. A name that is not in this model's
      // list is skipped, as a body can be shared by models with different lenses.
      std::istringstream names(accessory.Text(key, ""));
      for (std::string name; names >> name;) {
        for (const Entry* lens : lenses) {
          if (lens->value != name) continue;
          const RelationAccessoryConflictRow row = {projector, lenses_.at(lens), id, type};
          Check(writer_.UpsertRelationAccessoryConflict(row, &error_), error_);
        }
      }
    }
  }

  // Writes a 3D model once and returns its name, which is empty if there is no model.
  std::string Model(const std::string& name, const char* format, const std::string& document) {
    // The name alone decides: a second document under a known name is dropped.
    if (models_.insert(name).second) {
      Add("Model3D", {{"Model3DName", name}, {"FileFormat", format}, {"ModelFile", document}});
    }
    return name;
  }

  std::string BodyModel(const Entry& body, const BodyShape& shape) {
    const std::string drawn = DrawnAs(body), name = body.Text("code") + "-" + body.value;
    if (drawn == "no") return "";
    if (drawn == "mesh") {
      const BodyLook* look = FindBodyLook(body.Text("look"));
      if (look == nullptr) body.Get("look").Fail("no look " + body.Text("look"));
      return Model(name, "json", MeshDocument(BuildBody(shape, *look)));
    }
    return Model(name, "procedural",
                 WriteProceduralPreset({.kind = ProceduralPreset::kProjector,
                                        .name = name,
                                        .width = shape.width,
                                        .height = shape.height,
                                        .depth = shape.depth,
                                        .offsetX = shape.mount_x,
                                        .offsetY = shape.mount_y}));
  }

  std::string LensModel(const Entry& lens) {
    const std::string drawn = DrawnAs(lens);
    if (drawn == "no") return "";
    // The preset serves both ways of drawing: a mesh is built from it, or it is stored itself as
    // parameters.
    ProceduralPreset preset{.kind = ProceduralPreset::kLens, .name = lens.value};
    const std::vector<double> barrel = lens.Numbers("barrel", 2);
    preset.lens.diameter = barrel[0];
    preset.lens.l1 = barrel[1];
    if (lens.Find("arm") != nullptr) {
      const std::vector<double> arm = lens.Numbers("arm", 2);
      preset.lens.type = kLensBent180;
      preset.lens.l2 = arm[0];
      preset.lens.l3 = arm[1];
    }
    if (drawn == "mesh") {
      // Has to come before Model, which adds the name to models_; afterwards the slots would be
      // skipped.
      if (!models_.contains(lens.value)) AddLensSlots(lens.value);
      return Model(lens.value, "json", MeshDocument(BuildLens(preset.lens)));
    }
    return Model(lens.value, "procedural", WriteProceduralPreset(preset));
  }

  // The indices have to match the mesh's slot order, because faces refer to their slot by number.
  // Slot 1 carries two materials, the second in a column of its own.
  void AddLensSlots(const std::string& model) {
    Add("Model3DMaterial", {{"Model3DName", model},
                            {"SlotIndex", 0},
                            {"SlotName", "LensOff"},
                            {"IdPbrMaterial", materials_.at("LensBody")}});
    Add("Model3DMaterial", {{"Model3DName", model},
                            {"SlotIndex", 1},
                            {"SlotName", "LensOn"},
                            {"IdPbrMaterial", materials_.at("LensOff")},
                            {"IdPbrMaterialOn", materials_.at("LensOn")}});
  }

  std::string AccessoryModel(const Entry& accessory, const Entry& body, const std::string& name) {
    // The accessory follows the body's setting, so an undrawn body has no drawn accessories.
    if (DrawnAs(body) == "no") return "";
    const std::string type = accessory.Text("type");
    ModelMesh mesh;
    if (accessory.key == "frame") {
      mesh = BuildFrame(ReadBody(body), accessory.Number("pitch"), type == "Full frame");
    } else if (type == "Cap") {
      mesh = BuildRing(accessory.Number("ring"));
    } else {
      mesh = BuildAccessory(type, ReadBody(body));
    }
    // A mesh without faces leaves the accessory without a model.
    return mesh.faces.empty() ? "" : Model(name, "json", MeshDocument(mesh));
  }

  const std::filesystem::path source_;
  ProjectorDatabaseWriter& writer_;
  std::string error_;
  std::int32_t series_ = 0;
  std::map<std::string, std::int32_t> materials_;
  std::map<std::string, std::int32_t> textures_;
  std::map<const Entry*, std::int32_t> lenses_;
  std::map<const Entry*, std::int32_t> accessories_;
  std::set<std::string> models_;
};

}  // namespace

void BuildSampleCatalogue(const std::filesystem::path& source,
                          const std::filesystem::path& database) {
  const auto root = ReadEntries(source / "catalogue");
  // Built under another name, so the old database stays in place until the rename.
  const std::filesystem::path unfinished = database.string() + ".new";
  std::string error;
  // Remove the leftovers of an interrupted build, including its write-ahead log.
  for (const char* end : {"", "-wal", "-shm"}) {
    std::filesystem::remove(unfinished.string() + end);
  }
  Check(CreateEmptyCatalogue(unfinished, &error), error);
  ProjectorDatabaseWriter writer(unfinished);
  Check(writer.Open(&error) && writer.BeginTransaction(&error), error);
  SampleCatalogue(source, writer).Write(*root);
  // Read before CheckAllUsed, which would otherwise report the version as unread.
  const std::string version = root->Text("version");
  // Comes before the commit, so a misspelt key leaves the old database untouched.
  CheckAllUsed(*root);
  Check(writer.Commit(&error), error);
  // Closed first, so that the writer no longer holds the file when it is renamed.
  writer.Close();
  std::filesystem::rename(unfinished, database);
  // The manifest is made for the final path, so it follows the rename.
  Check(WriteUnencryptedManifest(database, ManifestPathFor(database), version, &error), error);
}

}  // namespace kavel
