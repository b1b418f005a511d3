// The document file format: a header, the document's container, the materials with their shaders,
// the objects with their tags, render settings with their video posts, scene hooks and views. Each
// node is preceded by its type. Objects are in pre-order, each with its depth.

#include <unordered_map>
#include <unordered_set>

#include "host/plugins/node_data.h"
#include "host/scene/document.h"
#include "host/scene/node_keeper.h"
#include "host/system/files.h"
#include "host/values/hyper_file.h"
#include "host/viewport/view_list.h"

namespace host {
namespace {

// Read compares this string before it looks at anything else, so a file of another kind is refused
// at once.
const String kFileKind = "host document";
// Read accepts this number alone. Raising it makes files already saved unreadable, and changing
// the layout without raising it lets old files be misread.
constexpr std::int32_t kVersion = 2;
// Depth limit that guards against damaged files.
constexpr std::int32_t kDeepest = 10000;

// Writes the number of siblings, then each node as its type, its state and its nested lists. A
// null `first` gives a count of 0, which ReadNodes takes as an empty list. The recursion puts a
// material's shaders and a render setting's video posts directly behind their owner, where the
// reader expects them.
template <class Node>
bool WriteNodes(Node* first, HyperFile& file) {
  std::int32_t count = 0;
  for (Node* node = first; node != nullptr; node = node->GetNext()) ++count;
  bool written = file.WriteInt32(count);
  for (Node* node = first; written && node != nullptr; node = node->GetNext()) {
    written = file.WriteInt32(node->GetType()) && NodeKeeper::Write(*node, file);
    if constexpr (std::is_same_v<Node, BaseMaterial>) {
      written = written && WriteNodes(node->GetFirstShader(), file);
    } else if constexpr (std::is_same_v<Node, RenderData>) {
      // The active flag sits between the settings and their video posts; ReadRenderData reads it
      // at the same place.
      written = written && file.WriteBool(node == node->GetDocument()->GetActiveRenderData()) &&
                WriteNodes(node->GetFirstVideoPost(), file);
    }
  }
  return written;
}

// Stores the tree as a flat pre-order list. For A with a child B, followed by A's sibling C, the
// depths are 0, 1, 0, which is enough for ReadObjects to rebuild the hierarchy.
bool WriteObjects(const BaseDocument& document, HyperFile& file) {
  std::int32_t count = 0;
  for (BaseObject* each = document.GetFirstObject(); each != nullptr; each = NextInWalk(each)) {
    ++count;
  }
  if (!file.WriteInt32(count)) return false;
  for (BaseObject* each = document.GetFirstObject(); each != nullptr; each = NextInWalk(each)) {
    std::int32_t depth = 0;
    for (BaseObject* above = each->GetUp(); above != nullptr; above = above->GetUp()) ++depth;
    // The reader has the same depth limit, so a deeper tree fails here instead of producing a file
    // that cannot be loaded.
    if (depth > kDeepest || !file.WriteInt32(depth) || !file.WriteInt32(each->GetType()) ||
        !NodeKeeper::Write(*each, file) || !WriteNodes(each->GetFirstTag(), file)) {
      return false;
    }
  }
  return true;
}

}  // namespace

class DocumentFile {
 public:
  // The order of this chain is the file layout, and the chain in Read has to match it step by
  // step. The first failure ends the writing.
  static bool Write(BaseDocument& document, HyperFile& file) {
    return file.WriteString(kFileKind) && file.WriteInt32(kVersion) &&
           file.WriteContainer(document.data_) && WriteNodes(document.GetFirstMaterial(), file) &&
           WriteObjects(document, file) && WriteNodes(document.GetFirstRenderData(), file) &&
           WriteNodes(document.GetFirstSceneHook(), file) && document.Views().Write(file);
  }

  // Called after a successful load or save, the two moments when the document and its file agree.
  static void SetFile(BaseDocument& document, const Filename& file) {
    document.file_ = file;
    document.changed_ = false;
  }

  explicit DocumentFile(std::string bytes) : file_(HyperFile::OfHost(std::move(bytes))) {}

  // Null when the file is damaged.
  Owned<BaseDocument> Read() {
    // Works in two phases: first all nodes are created and placed in the document, then links and
    // class records are completed. A failure in the first phase drops the half-filled document
    // along with its nodes.
    Owned<BaseDocument> document = BaseDocument::Alloc();
    String kind;
    std::int32_t version = 0;
    // The final AtEnd check also refuses a file with bytes left over after the views.
    if (document == nullptr || !file_.ReadString(kind) || kind != kFileKind ||
        !file_.ReadInt32(version) || version != kVersion || !file_.ReadContainer(document->data_) ||
        !ReadMaterials(*document) || !ReadObjects(*document) || !ReadRenderData(*document) ||
        !ReadSceneHooks(*document) || !document->Views().Read(file_) || !file_.AtEnd()) {
      return nullptr;
    }
    // A link may point to a node that comes later in the file, so links are resolved only when
    // every node is known.
    ResolveLinks(document->data_);
    for (std::int32_t i = 0; i < document->GetBaseDrawCount(); ++i) {
      ResolveLinks(document->GetBaseDraw(i)->Data());
    }
    for (const auto& [node, record] : nodes_) ResolveLinks(NodeKeeper::Data(*node));
    // This needs a loop of its own after the one above: a class that reads its record then finds
    // the links in all containers already resolved.
    for (const auto& [node, record] : nodes_) NodeKeeper::ReadClassRecord(*node, record);
    return document;
  }

 private:
  // Null when the node cannot be read.
  template <class Node>
  Owned<Node> ReadNode() {
    std::int32_t type = 0;
    ClassRecord record;
    if (!file_.ReadInt32(type)) return nullptr;
    Owned<Node> node = NodeKeeper::MakeOrKeep<Node>(type);
    if (node == nullptr || !NodeKeeper::Read(*node, file_, record)) return nullptr;
    // If two nodes carry the same GUID, try_emplace keeps the first, and links lead to that one.
    by_guid_.try_emplace(node->GetGUID(), node.get());
    nodes_.emplace_back(node.get(), std::move(record));
    return node;
  }

  // Reads a count and that many nodes, and passes each to `place`.
  template <class Node, class Place>
  bool ReadNodes(const Place& place) {
    std::int32_t count = 0;
    // A negative count can only come from a damaged file and is refused before the loop.
    if (!file_.ReadInt32(count) || count < 0) return false;
    for (std::int32_t i = 0; i < count; ++i) {
      Owned<Node> node = ReadNode<Node>();
      if (node == nullptr || !place(std::move(node))) return false;
    }
    return true;
  }

  // Passing the last material as `pred` appends. Without it each material would go to the head of
  // the list and the order would be reversed. `last` does the same for the shaders.
  bool ReadMaterials(BaseDocument& document) {
    return ReadNodes<BaseMaterial>([&](Owned<BaseMaterial> read) {
      BaseMaterial* material = document.InsertMaterial(std::move(read), document.materials_.Last());
      BaseShader* last = nullptr;
      return ReadNodes<BaseShader>([&](Owned<BaseShader> shader) {
        last = material->InsertShader(std::move(shader), last);
        return true;
      });
    });
  }

  // The settings are cleared first; otherwise the default set of a new document would remain
  // beside those from the file.
  bool ReadRenderData(BaseDocument& document) {
    document.ClearRenderData();
    return ReadNodes<RenderData>([&](Owned<RenderData> read) {
      RenderData* settings =
          document.InsertRenderData(std::move(read), document.Settings().list.Last());
      bool active = false;
      if (!file_.ReadBool(active)) return false;
      if (active) document.SetActiveRenderData(settings);
      BaseVideoPost* last = nullptr;
      return ReadNodes<BaseVideoPost>([&](Owned<BaseVideoPost> post) {
        last = settings->InsertVideoPost(std::move(post), last);
        return true;
      });
    });
  }

  // A second hook of the same type is refused because PlaceSceneHook would replace the first, to
  // which `nodes_` still points.
  bool ReadSceneHooks(BaseDocument& document) {
    std::unordered_set<std::int32_t> types;
    return ReadNodes<BaseSceneHook>([&](Owned<BaseSceneHook> hook) {
      if (!types.insert(hook->GetType()).second) return false;
      document.PlaceSceneHook(std::move(hook));
      return true;
    });
  }

  bool ReadObjects(BaseDocument& document) {
    std::int32_t count = 0;
    if (!file_.ReadInt32(count) || count < 0) return false;
    // With depths 0, 1, 1, 0 the path holds 1, 2, 2 and 1 objects after each step. A depth may
    // exceed the previous one by at most 1, since a parent must already be on the path: 2 straight
    // after 0 is refused.
    std::vector<BaseObject*> path;  // from the top level down to the object read last
    for (std::int32_t i = 0; i < count; ++i) {
      std::int32_t depth = 0;
      if (!file_.ReadInt32(depth) || depth < 0 || depth > kDeepest ||
          static_cast<std::size_t>(depth) > path.size()) {
        return false;
      }
      Owned<BaseObject> read = ReadNode<BaseObject>();
      if (read == nullptr) return false;
      // Cuts the path back to the ancestors of the new object, so that its last entry is the
      // parent.
      path.resize(depth);
      BaseObject* object =
          depth == 0 ? document.InsertObject(std::move(read), nullptr, document.objects_.Last())
                     : path.back()->InsertLast(std::move(read));
      path.push_back(object);
      if (!ReadTags(*object)) return false;
    }
    return true;
  }

  bool ReadTags(BaseObject& object) {
    BaseTag* last = nullptr;
    return ReadNodes<BaseTag>([&](Owned<BaseTag> tag) {
      last = object.InsertTag(std::move(tag), last);
      return true;
    });
  }

  // A link whose target is not in the file stays empty.
  void ResolveLinks(BaseContainer& data) const {
    data.RedirectLinks([this](const BaseLink& link) {
      const auto found = by_guid_.find(link.TargetGuid());
      return found == by_guid_.end() ? BaseLink() : BaseLink(found->second);
    });
  }

  HyperFile file_;
  // Every node in reading order, with the class record that waits until the links are resolved.
  std::vector<std::pair<BaseList2D*, ClassRecord>> nodes_;
  std::unordered_map<std::uint64_t, const BaseList2D*> by_guid_;
};

// The file name is set before the objects hear of their arrival, so a handler that asks the
// document for its file gets the right one.
Owned<BaseDocument> LoadDocument(const Filename& file) {
  std::optional<std::string> bytes = ReadFile(file);
  if (!bytes.has_value()) return nullptr;
  Owned<BaseDocument> document = DocumentFile(std::move(*bytes)).Read();
  if (document == nullptr) return nullptr;
  DocumentFile::SetFile(*document, file);
  document->VisitObjects([&document](BaseObject& object) {
    DocumentInfo arrived = {DOCUMENT_INFO_ARRIVED, document.get(), nullptr};
    object.Message(MSG_DOCUMENT_INFO, &arrived);
  });
  return document;
}

// The document is first written to memory, so a node that cannot be written leaves the file on
// disk untouched. The name and the changed flag are updated only after the file is written; a
// failed save leaves both as they were.
bool SaveDocument(BaseDocument& document, const Filename& file) {
  HyperFile written = HyperFile::OfHost();
  if (!DocumentFile::Write(document, written) || !WriteFile(file, written.Bytes())) return false;
  DocumentFile::SetFile(document, file);
  return true;
}

}  // namespace host
