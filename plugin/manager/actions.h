// What the manager's areas ask of their dialog. The value of a list action is a row index. Plain
// values.
#pragma once

#include <cstdint>

namespace kavel {

// A hit region carries the action of its column. The list turns a press on some of them into a
// gesture, which sends the actions that follow.
enum ManagerAction : std::int32_t {
  kCutAll = 1,
  kFoldGroup = 2,
  kSelectRow = 3,  // the index -1 stands for the empty part of the list
  kToggleActive = 4,
  kToggleLamp = 5,
  kToggleLock = 6,
  kToggleSolo = 7,
  kPickColour = 8,
  kFocusProjector = 9,
  kBeginValueDrag = 10,
  kDragWidth = 11,     // value2: centimetres
  kDragBanking = 12,   // value2: hundredths of a degree
  kEndValueDrag = 13,  // value2: whether Escape ended it
  kResetBanking = 14,
  kBeginMoveDrag = 15,
  kMoveDragStep = 16,  // value2, value3: pixels since the press
  kEndMoveDrag = 17,   // value2: whether Escape ended it
  kToggleCamera = 18,
  kGroupSelection = 20,
  kUngroupSelection = 21,
  kCommitRename = 22,
  kDropRows = 23,    // value2: the target's index, -1 below all rows
  kPaintFirst = 24,  // value2: the column's toggle action
  kPaintNext = 25,   // the same; value3: the new state
  kEndPaint = 26,
};

}  // namespace kavel
