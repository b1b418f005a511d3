// Takes the snapshot of a document that the report is made from. Main thread.
#pragma once

#include <string>

#include "engine/report/report_scene.h"
#include "host/scene/document.h"

namespace kavel {

// Evaluates the document. The snapshot has every projector, lit or not.
ReportScene CaptureReportScene(host::BaseDocument& document);

std::string ProjectorCameraId(const host::BaseObject& projector);
std::string SceneCameraId(const host::BaseObject& camera);

}  // namespace kavel
