// The gadget that shows the data sheet of the selected projectors' model. Main thread.
#pragma once

#include <memory>

#include "engine/display/info_sheet.h"
#include "plugin/configuration/gadget_area.h"

namespace kavel {

class InfoSheetArea final : public GadgetArea<InfoSheetData> {
 public:
  InfoSheetArea();

  bool InitValues() override;
  host::Size GetMinSize() override;
  bool CoreMessage(std::int32_t id, const host::BaseContainer& message) override;

 private:
  void RecordChanged() override { RefreshInfoSheet(); }
  void RefreshInfoSheet();
  InfoSheetRequest CurrentRequest() const;
  InfoSheet MakeSheet() const;

  void Draw() override;
  void DrawHeader();
  // Returns the y below it.
  int DrawSection(const InfoSheetSection& section, int top);

  // What the sheet was made from.
  InfoSheetRequest request_;
  std::shared_ptr<const ProjectorDatabase> database_;
  InfoSheet sheet_;
};

}  // namespace kavel
