// The plug-in's side of a node. Every call has a default that succeeds and does nothing.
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

  // Sets the defaults. False: the node is not made.
  virtual bool Init(BaseList2D& node);
  // What the class keeps beside the container, at the level it was registered with.
  virtual bool Read(BaseList2D& node, HyperFile& file, std::int32_t level);
  virtual bool Write(const BaseList2D& node, HyperFile& file) const;
  // For copies of the node and for undo, after the container was copied.
  virtual bool CopyTo(NodeData& destination, const BaseList2D& source,
                      BaseList2D& destination_node) const;
  virtual bool Message(BaseList2D& node, std::int32_t type, void* data);

  // Fills the description that the attribute manager shows. False: nothing is shown.
  virtual bool GetDDescription(BaseList2D& node, Description& description);
  // A value that the class answers itself; nothing: the host reads the container.
  virtual std::optional<GeData> GetDParameter(const BaseList2D& node, const DescId& id) const;
  // True when the class took the value; else the host writes the container.
  virtual bool SetDParameter(BaseList2D& node, const DescId& id, const GeData& value);
  // False: greyed out.
  virtual bool GetDEnabling(const BaseList2D& node, const DescId& id) const;

  BaseList2D* Get() const { return node_; }

 private:
  friend class NodeKeeper;
  BaseList2D* node_ = nullptr;
};

}  // namespace host
