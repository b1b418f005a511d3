/*
 * Evaluates a document in three steps: executions up to the generator priority, the building of
 * caches, then the remaining executions. Scene hooks and objects first enter themselves in a list,
 * which is sorted by priority and turned into links. The cache builder then visits the generators
 * in document order and goes on into the caches they produce. Since plugin code may free nodes at
 * any step, both the executions and the generators are looked up through links just before use.
 */
#include "host/scene/evaluation.h"

#include <algorithm>

#include "host/plugins/guard.h"
#include "host/plugins/object_data.h"
#include "host/plugins/scene_hook_data.h"
#include "host/scene/host_types.h"
#include "host/scene/node_keeper.h"

namespace host {
namespace {

// The priority at which generators build. Lower priorities run before the build; higher ones see
// the new caches.
constexpr std::int32_t kGeneratorPriority = 5000;

// Holds its node by link, because one node may free another while it executes.
struct Execution {
  BaseLink node;
  std::int32_t priority = 0;
};

std::vector<Execution> CollectExecutions(BaseDocument& document) {
  PriorityList entries;
  for (BaseSceneHook* hook = document.GetFirstSceneHook(); hook; hook = hook->GetNext()) {
    if (SceneHookData* plugin = SceneHookDataOf(*hook)) {
      CallModule("SceneHookData::AddToExecution",
                 [&] { return plugin->AddToExecution(*hook, entries); });
    }
  }
  for (BaseObject* object = document.GetFirstObject(); object != nullptr;
       object = NextInWalk(object)) {
    if ((object->GetInfo() & OBJECT_CALL_ADDEXECUTION) == 0 || ObjectDataOf(*object) == nullptr) {
      continue;
    }
    CallModule("ObjectData::AddToExecution",
               [&] { return ObjectDataOf(*object)->AddToExecution(*object, entries); });
  }
  // The sort must be stable: entries of equal priority keep the order of collection, hooks before
  // objects and objects in document order.
  std::ranges::stable_sort(entries, {}, &ExecutionEntry::priority);
  std::vector<Execution> executions;
  executions.reserve(entries.size());
  for (const ExecutionEntry& entry : entries) {
    executions.push_back({BaseLink(entry.node), entry.priority});
  }
  return executions;
}

// A node freed by an earlier execution gives a null link here and is skipped.
void Execute(BaseDocument& document, const Execution& execution) {
  BaseList2D* node = execution.node.GetLink(&document);
  if (node == nullptr) return;
  if (node->IsInstanceOf(Obase)) {
    auto& object = static_cast<BaseObject&>(*node);
    if (ObjectDataOf(object) == nullptr) return;
    ++NodeKeeper::Log(object).executions;
    CallModule("ObjectData::Execute",
               [&] { ObjectDataOf(object)->Execute(object, document, execution.priority); });
  } else if (auto* hook = dynamic_cast<BaseSceneHook*>(node)) {
    CallModule("SceneHookData::Execute",
               [&] { SceneHookDataOf(*hook)->Execute(*hook, document, execution.priority); });
  }
}

class CacheBuilder {
 public:
  CacheBuilder(BaseDocument& document, std::int32_t build_flags) : help_{&document, build_flags} {}

  void BuildDocument() {
    // Links, because one generator may free another.
    std::vector<BaseLink> generators;
    // The list is complete before the first build, so inserting or removing objects during a build
    // cannot disturb the walk.
    for (BaseObject* each = help_.document->GetFirstObject(); each; each = NextInWalk(each)) {
      if (IsGenerator(*each)) generators.emplace_back(each);
    }
    for (const BaseLink& link : generators) {
      if (BaseList2D* object = link.GetLink(help_.document)) {
        Visit(static_cast<BaseObject&>(*object));
      }
    }
  }

 private:
  static bool IsGenerator(const BaseObject& object) {
    return (object.GetInfo() & OBJECT_GENERATOR) != 0;
  }

  // CheckDirty comes first because the plugin may mark its object dirty there, which decides
  // `asked`. The cache is visited even if the object itself was not asked, since a generator
  // inside it may need a build. FinishBuild follows only when the object was asked.
  void Visit(BaseObject& object) {
    if (ObjectData* plugin = ObjectDataOf(object)) {
      CallModule("ObjectData::CheckDirty", [&] { plugin->CheckDirty(object, *help_.document); });
    }
    // Objects with OBJECT_CALL_ADDEXECUTION are asked in every pass, dirty or not.
    const bool asked = !NodeKeeper::WasBuilt(object) ||
                       object.IsDirty(DIRTYFLAGS_DATA | DIRTYFLAGS_CACHE) ||
                       (object.GetInfo() & OBJECT_CALL_ADDEXECUTION) != 0;
    if (asked) Ask(object);
    VisitCache(object);
    if (asked) NodeKeeper::FinishBuild(object);
  }

  void Ask(BaseObject& object) {
    VirtualObjects answer = Build(object);
    // A kept cache is not counted as a build. Any other answer replaces the old cache, even one
    // with neither a tree nor siblings.
    if (answer.keep_cache) return;
    ++NodeKeeper::Log(object).builds;
    NodeList<BaseObject> built;
    if (answer.tree != nullptr) built.Append(std::move(answer.tree));
    for (Owned<BaseObject>& sibling : answer.siblings) built.Append(std::move(sibling));
    NodeKeeper::ReplaceCache(object, built);
  }

  VirtualObjects Build(BaseObject& object) {
    ObjectData* plugin = ObjectDataOf(object);
    if (plugin == nullptr) return BuildHostObject(object);
    return CallModule("ObjectData::GetVirtualObjects",
                      [&] { return plugin->GetVirtualObjects(object, &help_); });
  }

  // Builds the generators inside a cache as well.
  void VisitCache(BaseObject& object) {
    for (BaseObject* inside = object.GetCache(); inside != nullptr; inside = NextInWalk(inside)) {
      if (IsGenerator(*inside)) Visit(*inside);
    }
  }

  HierarchyHelp help_;
};

}  // namespace

// Looks at fewer flags than Visit: after a change of DIRTYFLAGS_DATA alone, a built object is
// asked, yet this returns false.
bool HierarchyHelp::CheckCache(const BaseObject& object) const {
  return !NodeKeeper::WasBuilt(object) || object.IsDirty(DIRTYFLAGS_CACHE);
}

void Evaluate(BaseDocument& document, const Passes& passes) {
  std::vector<Execution> executions;
  if (passes.expressions) executions = CollectExecutions(document);
  // The list is sorted, so this one position splits it: priority 5000 still runs before the build,
  // 5001 after it. With expressions off the list is empty and neither loop runs.
  const auto after_caches = std::ranges::find_if(
      executions, [](const Execution& each) { return each.priority > kGeneratorPriority; });

  for (auto each = executions.begin(); each != after_caches; ++each) Execute(document, *each);
  if (passes.caches) CacheBuilder(document, passes.build_flags).BuildDocument();
  for (auto each = after_caches; each != executions.end(); ++each) Execute(document, *each);
}

}  // namespace host
