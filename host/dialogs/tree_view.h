// The rows of a tree view, which a module provides: one column, a frame, alternating backgrounds
// and one selected row. The host asks for the rows anew at every draw and click and keeps none of
// them. Main thread.
#pragma once

#include <cstdint>

#include "host/values/string.h"

namespace host {

// A row is whatever the module points to; null is no row.
using TreeRow = void*;

class TreeViewFunctions {
 public:
  virtual ~TreeViewFunctions() = default;

  virtual TreeRow GetFirst() = 0;
  virtual TreeRow GetNext(TreeRow row) = 0;
  // The first child, which is shown while the row is opened.
  virtual TreeRow GetDown(TreeRow /*row*/) { return nullptr; }
  virtual bool IsOpened(TreeRow /*row*/) { return false; }
  virtual void Open(TreeRow /*row*/, bool /*opened*/) {}

  virtual String GetName(TreeRow row) = 0;
  virtual int GetLineHeight(int font_height) { return font_height + 4; }
  virtual bool IsSelected(TreeRow row) = 0;
  // Null clears the selection.
  virtual void Select(TreeRow row) = 0;
  // `row` is null below the last one. May close the dialog. A left click that this does not handle
  // selects the row.
  virtual bool MouseDown(TreeRow /*row*/, std::int32_t /*button*/) { return false; }
};

}  // namespace host
