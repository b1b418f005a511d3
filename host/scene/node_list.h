// An intrusive list that owns its nodes.
#pragma once

#include <memory>
#include <utility>

namespace host {

// An owning pointer to a host node; a node in a document is owned by the document. Used for what
// the host allocates and may free in its own way. A module's own instances use std::unique_ptr.
template <class T>
using Owned = std::unique_ptr<T>;

template <class T>
class NodeList;

// A node's links within its list.
template <class T>
class ListMember {
 public:
  T* GetNext() const { return next_; }
  T* GetPred() const { return pred_; }

 protected:
  bool IsListed() const { return list_ != nullptr; }
  NodeList<T>* List() const { return list_; }

 private:
  friend class NodeList<T>;
  NodeList<T>* list_ = nullptr;
  T* next_ = nullptr;
  T* pred_ = nullptr;
};

template <class T>
class NodeList {
 public:
  NodeList() = default;
  ~NodeList() { Clear(); }
  NodeList(const NodeList&) = delete;
  NodeList& operator=(const NodeList&) = delete;

  T* First() const { return first_; }
  T* Last() const { return last_; }

  // Inserts right after `pred`, or at the head if `pred` is null or in another list. Returns null
  // if `node` is null.
  T* Insert(Owned<T> node, T* pred) {
    if (node == nullptr) return nullptr;
    if (pred != nullptr && Member(pred).list_ != this) pred = nullptr;
    T* const placed = node.release();
    ListMember<T>& member = *placed;
    member.list_ = this;
    member.pred_ = pred;
    T*& from_pred = pred == nullptr ? first_ : Member(pred).next_;
    member.next_ = std::exchange(from_pred, placed);
    (member.next_ == nullptr ? last_ : Member(member.next_).pred_) = placed;
    return placed;
  }
  T* Append(Owned<T> node) { return Insert(std::move(node), last_); }

  Owned<T> Take(T* node) {
    ListMember<T>& member = *node;
    (member.pred_ == nullptr ? first_ : Member(member.pred_).next_) = member.next_;
    (member.next_ == nullptr ? last_ : Member(member.next_).pred_) = member.pred_;
    member = ListMember<T>();
    return Owned<T>(node);
  }
  // Moves all of `other`'s nodes to the end of this list.
  void AppendAll(NodeList& other) {
    while (other.first_ != nullptr) Append(other.Take(other.first_));
  }
  void Clear() {
    while (first_ != nullptr) Take(first_);
  }

 private:
  static ListMember<T>& Member(T* node) { return *node; }

  T* first_ = nullptr;
  T* last_ = nullptr;
};

}  // namespace host
