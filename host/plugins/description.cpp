/*
 * Reads the module's JSON parameter descriptions and hands out copies of them. GeResource::Init
 * parses the files and stores each result under its file name without the extension.
 * RegisterDescription can then tie a plug-in id to a stored name, so it has to come after Init.
 * LoadDescription turns an id into a name, copies the stored description and resolves custom data
 * types in the copy. All of this shares one Resources object, which Free empties.
 */
#include "host/plugins/description.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "host/plugins/registry.h"
#include "host/plugins/tools.h"
#include "host/system/faults.h"
#include "host/system/files.h"
#include "host/system/system.h"
#include "host/values/custom_data.h"

namespace host {
namespace {

using Json = nlohmann::json;

// `by_name` is keyed by file stem: "res/description/cube.json" is found as "cube". `of_plugin`
// holds just the assignments made by RegisterDescription; ResourceOf finds the name for other
// plug-ins.
struct Resources {
  std::map<std::string, Description> by_name;
  std::map<std::int32_t, std::string> of_plugin;
};

Resources& TheResources() {
  static Resources resources;
  return resources;
}

const std::map<std::string, ParameterType> kTypes = {
    {"group", ParameterType::kGroup},       {"text", ParameterType::kStaticText},
    {"button", ParameterType::kButton},     {"bool", ParameterType::kBool},
    {"int32", ParameterType::kInt32},       {"float", ParameterType::kFloat},
    {"vector", ParameterType::kVector},     {"string", ParameterType::kString},
    {"filename", ParameterType::kFilename}, {"link", ParameterType::kLink},
    {"custom", ParameterType::kCustom},
};

// kNone has no spelling: a parameter without a unit leaves "unit" out.
const std::map<std::string, ParameterUnit> kUnits = {
    {"length", ParameterUnit::kLength},
    {"angle", ParameterUnit::kAngle},
    {"percent", ParameterUnit::kPercent},
    {"colour", ParameterUnit::kColour},
};

// Throws for an unknown name. ReadResource catches the exception, so one misspelt name drops the
// whole file, not just the entry.
template <class T>
T Named(const std::map<std::string, T>& names, const std::string& name) {
  const auto found = names.find(name);
  if (found == names.end()) throw std::runtime_error("unknown name \"" + name + "\"");
  return found->second;
}

// Each choice is a pair of id and label: [[0, "Off"], [1, "On"]] maps 0 to "Off" and 1 to "On". A
// pair that is too short makes at() throw.
BaseContainer ReadCycle(const Json& choices) {
  BaseContainer cycle;
  for (const Json& choice : choices) {
    cycle.SetData(choice.at(0).get<std::int32_t>(), String(choice.at(1).get<std::string>()));
  }
  return cycle;
}

// Reads one member of an entry other than "id", "type" and "entries".
void ReadSetting(const std::string& key, const Json& value, BaseContainer& settings) {
  static const std::map<std::string, std::int32_t> numbers = {
      {"min", DESC_MINIMUM}, {"max", DESC_MAXIMUM}, {"step", DESC_STEP}};
  static const std::map<std::string, std::int32_t> switches = {
      {"hide", DESC_HIDE}, {"scale_h", DESC_HORIZONTAL_SCALING}};
  static const std::map<std::string, std::int32_t> texts = {{"name", DESC_NAME},
                                                            {"short_name", DESC_SHORT_NAME},
                                                            {"data_type", DESC_DATA_TYPE},
                                                            {"gui", DESC_CUSTOM_GUI}};
  // A "data_type" is stored as its symbol text for now; LoadDescription replaces it with the
  // type's id.
  if (texts.contains(key)) {
    settings.SetData(texts.at(key), String(value.get<std::string>()));
  } else if (key == "unit") {
    const auto unit = Named(kUnits, value.get<std::string>());
    settings.SetData(DESC_UNIT, static_cast<std::int32_t>(unit));
  } else if (key == "cycle") {
    settings.SetData(DESC_CYCLE, ReadCycle(value));
  } else if (key == "columns") {
    settings.SetData(DESC_COLUMNS, value.get<std::int32_t>());
  } else if (switches.contains(key)) {
    settings.SetData(switches.at(key), value.get<bool>());
  } else {
    // This branch also rejects unknown keys, because Named throws unless the key is "min", "max"
    // or "step". Limits are read as doubles even for an int32 parameter, so a minimum of 1 is
    // passed on as 1.0.
    settings.SetData(Named(numbers, key), value.get<double>());
  }
}

// Flattens the tree depth first. A group is added before the recursion into its members, because
// AddEntry accepts a member only if its group is already there. If group 10 contains 11 and is
// followed by 12, the entries are 10, 11, 12 and their `group` fields 0, 10, 0.
void ReadEntries(const Json& entries, std::int32_t group, Description& description) {
  for (const Json& member : entries) {
    DescriptionEntry entry;
    entry.id = member.at("id").get<std::int32_t>();
    entry.type = Named(kTypes, member.at("type").get<std::string>());
    entry.group = group;
    for (const auto& [key, value] : member.items()) {
      if (key != "id" && key != "type" && key != "entries") {
        ReadSetting(key, value, entry.settings);
      }
    }
    // Both values are taken now because the entry is moved away below.
    const std::int32_t id = entry.id.id;
    const bool is_group = entry.type == ParameterType::kGroup;
    // The enclosing group is already in the list or is 0, so a failure can only mean a taken id.
    // Ids must be unique in the whole file, not just within a group.
    if (!description.AddEntry(std::move(entry))) {
      throw std::runtime_error("the id " + std::to_string(id) + " is used twice");
    }
    if (!member.contains("entries")) continue;
    if (!is_group) throw std::runtime_error(std::to_string(id) + " has entries but is not a group");
    ReadEntries(member["entries"], id, description);
  }
}

// The resource name given to RegisterDescription, or else the one in the class's registration.
std::string ResourceOf(std::int32_t plugin_id) {
  const auto found = TheResources().of_plugin.find(plugin_id);
  if (found != TheResources().of_plugin.end()) return found->second;
  // The first kind that has a class with this id decides; tools are asked last.
  for (const NodeKind kind : {NodeKind::kObject, NodeKind::kShader, NodeKind::kVideoPost}) {
    if (const NodeClass* node = FindNodeClass(kind, plugin_id)) return node->description.Utf8();
  }
  if (const Tool* tool = FindTool(plugin_id)) return tool->data->GetResourceSymbol().Utf8();
  return {};
}

// Fills a local description and stores it only once the whole file has been read, so a broken file
// leaves no partial entry. The error becomes a warning, and Init goes on with the next file.
void ReadResource(const Filename& file) {
  try {
    const std::optional<std::string> text = ReadFile(file);
    if (!text) throw std::runtime_error("it cannot be opened");
    Description description;
    ReadEntries(Json::parse(*text), 0, description);
    TheResources().by_name[file.stem().string()] = std::move(description);
  } catch (const std::exception& error) {
    ConsoleWarn(FormatText("The description @ cannot be read: @",
                           {file.filename().string(), error.what()}));
  }
}

}  // namespace

bool GeResource::Init() {
  // Also drops the assignments made by RegisterDescription, so these must be made again after a
  // repeated Init.
  Free();
  const Filename folder = GeGetPluginPath() / "res";
  std::error_code error;
  if (GeGetPluginPath().empty() || !std::filesystem::is_directory(folder, error)) return false;
  std::vector<Filename> files;
  // With the error argument, a folder that cannot be opened yields an empty range instead of an
  // exception. Init then succeeds without descriptions.
  for (const auto& file : std::filesystem::directory_iterator(folder / "description", error)) {
    if (file.path().extension() == ".json") files.push_back(file.path());
  }
  // The order of a directory listing is unspecified; sorting keeps the order of the warnings
  // stable between runs.
  std::sort(files.begin(), files.end());
  for (const Filename& file : files) ReadResource(file);
  return true;
}

void GeResource::Free() {
  TheResources() = {};
}

bool RegisterDescription(std::int32_t plugin_id, const std::string& resource) {
  if (FailsNow(Fault::kRegistration, plugin_id)) return false;
  if (!TheResources().by_name.contains(resource)) return false;
  // A second call for the same plug-in replaces its earlier assignment.
  TheResources().of_plugin[plugin_id] = resource;
  return true;
}

bool Description::LoadDescription(std::int32_t plugin_id) {
  return !FailsNow(Fault::kDescription, plugin_id) && LoadDescription(ResourceOf(plugin_id));
}

// On failure the description keeps its previous contents. On success it is an independent copy, so
// edits made through GetParameter do not reach the stored resource.
bool Description::LoadDescription(const std::string& resource) {
  const auto found = TheResources().by_name.find(resource);
  if (found == TheResources().by_name.end()) return false;
  *this = found->second;
  // Resolved only now, because the files are read before the module registers its types.
  for (DescriptionEntry& entry : entries_) {
    // Only the copy gets the id. The stored resource keeps the symbol, so a later load looks it up
    // again and can find a type registered in the meantime.
    if (const GeData* symbol = entry.settings.Find(DESC_DATA_TYPE)) {
      entry.settings.SetData(DESC_DATA_TYPE, FindCustomDataType(symbol->GetString().Utf8()));
    }
  }
  return true;
}

// The result points into `entries_`, so adding an entry or loading another description can
// invalidate it.
BaseContainer* Description::GetParameter(const DescId& id) {
  const auto found = std::find_if(entries_.begin(), entries_.end(),
                                  [&id](const DescriptionEntry& e) { return e.id == id; });
  return found == entries_.end() ? nullptr : &found->settings;
}

bool Description::AddEntry(DescriptionEntry entry) {
  if (GetParameter(entry.id) != nullptr) return false;
  if (entry.group != 0 &&
      std::none_of(entries_.begin(), entries_.end(), [&entry](const DescriptionEntry& e) {
        return e.id == DescId(entry.group) && e.type == ParameterType::kGroup;
      })) {
    return false;
  }
  // The entry goes to the end of the list, whatever its group. The check above is what makes each
  // group precede its members.
  entries_.push_back(std::move(entry));
  return true;
}

}  // namespace host
