// Takes the snapshot of a document that the report is made from. Main thread.
#pragma once

#include <string>

#include "engine/report/report_scene.h"
#include "host/scene/document.h"

namespace kavel {

// Has every projector, lit or not, as of the document's last evaluation.
ReportScene CaptureReportScene(const host::BaseDocument& document);

std::string ProjectorCameraId(const host::BaseObject& projector);
std::string SceneCameraId(const host::BaseObject& camera);

}  // namespace kavel
