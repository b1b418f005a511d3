/*
 * Answers the manager's calculations by running the plugin's own functions on data built from
 * JSON. ManagerHookL16 tries the tallies first, which read what they need from the input, and
 * otherwise parses "table", applies the named group operation and returns the new table. Functions
 * that work on objects get nulls whose parameters hold the flags of the case; ScratchNulls owns
 * them and has to outlive each use of its pointers.
 */
#include "calculations/manager/manager_level.h"

#include <stdexcept>
#include <vector>

#include "calculations/calculation.h"
#include "calculations/scratch/objects.h"
#include "plugin/manager/stored_groups.h"
#include "plugin/manager/tallies.h"

namespace kavel {
namespace {

// Null objects that stand in for projectors.
class ScratchNulls {
 public:
  // Returns the new null's own parameters, so flags set through the reference are what the plugin
  // later reads from Objects().
  host::BaseContainer& Add() {
    owned_.push_back(AllocScratchNull());
    objects_.push_back(owned_.back().get());
    return *objects_.back()->GetDataInstance();
  }
  const std::vector<host::BaseObject*>& Objects() const { return objects_; }

 private:
  // Keeps the nulls alive for objects_, which lists the same ones in the same order.
  std::vector<host::Owned<host::BaseObject>> owned_;
  std::vector<host::BaseObject*> objects_;
};

// Each state is an array in the order active, lamp, muted, such as [true, false, false]. A shorter
// array throws, and so does a number in place of a boolean.
std::vector<ProjectorManagerState> ParseStates(const Json& list) {
  std::vector<ProjectorManagerState> states;
  for (const Json& flags : list) {
    states.push_back({.active = flags.at(0).get<bool>(),
                      .lamp = flags.at(1).get<bool>(),
                      .muted = flags.at(2).get<bool>()});
  }
  return states;
}

const char* TriStateText(TriState state) {
  return state == TriState::kAll ? "All" : state == TriState::kMixed ? "Mixed" : "None";
}

Json Count(const Json& input) {
  const LitCount count = CountManager(ParseStates(input.at("states")));
  return {{"live", count.live}, {"total", count.total}, {"all_cut", count.NoneLit()}};
}

Json CutAllTarget(const Json& input) {
  ScratchNulls nulls;
  for (const ProjectorManagerState& state : ParseStates(input.at("states"))) {
    host::BaseContainer& data = nulls.Add();
    Set(data, MANAGER_ACTIVE, state.active);
    Set(data, MANAGER_LAMP, state.lamp);
    Set(data, MANAGER_MUTED, state.muted);
  }
  return {{"value", ManagerCutAllTarget(nulls.Objects())}};
}

// Uses the active switch as the sample; the parameter set and the one passed on have to be the
// same.
Json ToggleTarget(const Json& input) {
  ScratchNulls nulls;
  for (const Json& on : input.at("switch_on")) Set(nulls.Add(), MANAGER_ACTIVE, on.get<bool>());
  return {{"value", SwitchToggleTarget(nulls.Objects(), MANAGER_ACTIVE)}};
}

Json OneTriState(const Json& input) {
  const std::int32_t on = JsonIntegerAt(input, "on");
  return {{"tri", TriStateText(GroupTriState(on, JsonIntegerAt(input, "count")))}};
}

Json BothTriStates(const Json& input) {
  const GroupSwitches switches = GroupTriStates(ParseStates(input.at("members")));
  return {{"active", TriStateText(switches.active)}, {"lamp", TriStateText(switches.lamp)}};
}

constexpr Calculation kTallies[] = {
    {"CountManager", Count},           {"ManagerCutAllTarget", CutAllTarget},
    {"GroupTriState", OneTriState},    {"SwitchToggleTarget", ToggleTarget},
    {"GroupTriStates", BothTriStates},
};

std::vector<std::string> MemberGroupsIn(const Json& input) {
  return input.at("member_groups").get<std::vector<std::string>>();
}

struct GroupOperation {
  std::string_view name;
  GroupList (*apply)(const GroupList& table, const Json& input);
};

// The lambdas capture nothing, so they convert to the plain function pointer `apply`, which also
// fixes their parameter types.
constexpr GroupOperation kGroupOperations[] = {
    {"PruneEmptyGroups",
     [](auto& table, auto& input) { return PruneEmptyGroups(table, MemberGroupsIn(input)); }},
    {"ReconcileGroups",
     [](auto& table, auto& input) { return ReconcileGroups(table, MemberGroupsIn(input)); }},
    {"AddGroup",
     [](auto& table, auto& input) { return AddGroup(table, JsonTextAt(input, "name")); }},
    {"DeleteGroup",
     [](auto& table, auto& input) { return DeleteGroup(table, JsonTextAt(input, "name")); }},
    {"ToggleGroupCollapsed",
     [](auto& table, auto& input) {
       return ToggleGroupCollapsed(table, JsonTextAt(input, "name"));
     }},
    {"RenameGroup",
     [](auto& table, auto& input) {
       // Read in a statement of its own, since the order in which arguments are evaluated is
       // unspecified: if both names are missing, the error is about "old".
       const std::string old_name = JsonTextAt(input, "old");
       return RenameGroup(table, old_name, JsonTextAt(input, "new"));
     }},
    {"MoveGroup",
     [](auto& table, auto& input) {
       const std::string name = JsonTextAt(input, "name");
       return MoveGroup(table, name, JsonIntegerAt(input, "delta")).groups;
     }},
};

GroupList ParseTable(const Json& table) {
  GroupList groups;
  for (const Json& pair : table) {
    groups.push_back({pair.at(0).get<std::string>(), pair.at(1).get<bool>()});
  }
  return groups;
}

Json TableToJson(const GroupList& groups) {
  // Starts as an array, so that an empty group list is written as [] and not as null.
  Json table = Json::array();
  for (const ManagerGroup& group : groups) {
    table.push_back(Json::array({group.name, group.collapsed}));
  }
  return table;
}

}  // namespace

Json ManagerHookL16(const std::string& name, const Json& input) {
  if (const Calculation* tally = FindByName(kTallies, name)) return tally->answer(input);

  const GroupList table = ParseTable(input.at("table"));
  const GroupOperation* operation = FindByName(kGroupOperations, name);
  if (operation == nullptr) throw std::runtime_error("manager: no L16 function " + name);
  return {{"table", TableToJson(operation->apply(table, input))}};
}

Json ReconcileSoloOnNulls(const Json& solo) {
  ScratchNulls nulls;
  for (const Json& on : solo) Set(nulls.Add(), MANAGER_SOLO, on.get<bool>());
  // Writes the muted flags into the nulls, from which the loop below reads them back in the order
  // of `solo`.
  ApplySoloMuting(nulls.Objects());
  Json muted = Json::array();
  for (const host::BaseObject* object : nulls.Objects()) {
    muted.push_back(Get(object->Data(), MANAGER_MUTED));
  }
  return muted;
}

std::string UniqueGroupNameInScratchDocument(const Json& taken, const std::string& wanted) {
  const auto document = AllocScratchDocument("no document");
  GroupList groups;
  for (const Json& name : taken) groups.push_back({name.get<std::string>()});
  WriteManagerGroups(document.get(), groups);
  // Makes sure that the name is derived from a document that really holds the groups, as a table
  // lost on the way would make a taken name look free.
  if (ReadManagerGroups(document.get()).size() != DeleteGroup(groups, "").size()) {
    throw std::runtime_error("the group table did not reach the scratch document");
  }
  return UniqueGroupName(document.get(), wanted);
}

}  // namespace kavel
