// Base class for the plug-in code behind a node. Every method has a default that does nothing and
// succeeds.
#pragma once

#include <cstdint>
#include <optional>

#include "host/scene/node.h"
#include "host/values/hyper_file.h"

namespace host {

class Description;

class NodeData {
 public:
  virtual ~NodeData() = default;

  // Sets the defaults. Returning false cancels the node's creation.
  virtual bool Init(BaseList2D& node);
  // Read and write the state that the class keeps outside the container. `level` is the disk level
  // that the class was registered with when it wrote the data.
  virtual bool Read(BaseList2D& node, HyperFile& file, std::int32_t level);
  virtual bool Write(const BaseList2D& node, HyperFile& file) const;
  // Called for clones and for undo, after the container was copied.
  virtual bool CopyTo(NodeData& destination, const BaseList2D& source,
                      BaseList2D& destination_node) const;
  virtual bool Message(BaseList2D& node, std::int32_t type, void* data);

  // Fills the description that the attribute manager shows. Returning false shows nothing.
  virtual bool GetDDescription(BaseList2D& node, Description& description);
  // Returns a value that the class computes itself, or nullopt to let the host read the container.
  virtual std::optional<GeData> GetDParameter(const BaseList2D& node, const DescId& id) const;
  // Returns true if the class handled the value; otherwise the host writes it to the container.
  virtual bool SetDParameter(BaseList2D& node, const DescId& id, const GeData& value);
  // Returns false to grey the parameter out.
  virtual bool GetDEnabling(const BaseList2D& node, const DescId& id) const;

  BaseList2D* GetNode() const { return node_; }

 private:
  friend class NodeKeeper;
  BaseList2D* node_ = nullptr;
};

}  // namespace host
