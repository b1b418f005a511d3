// Keeps the document in step with a projector between builds: its materials, its casing, its
// accessories. The functions that take a pointer ignore anything but a projector. Unless noted,
// they change nothing off the main thread.
#pragma once

#include "host/scene/document.h"
#include "plugin/projector/parameters/records.h"

namespace kavel {

// The first execution step: makes the projector's materials, unless nothing they depend on has
// changed. Off the main thread it only asks the main thread for an evaluation.
void SyncProjectorMaterials(host::BaseObject& object, RecordCache& cache, Upkeep& upkeep,
                            host::BaseDocument& document);

// Makes or updates the slide material. A null `document` stands for the object's own.
void UpdateSlideMaterial(host::BaseObject& object, RecordCache& cache,
                         host::BaseDocument* document = nullptr);
// For a projector that was loaded or pasted, before its slide is updated: keeps what the user set
// on the test card. Makes the slide if that of the copied projector is in another document.
void AdoptArrivedCard(host::BaseObject& object, ProjectorRecords& records,
                      host::BaseDocument* document);
// The slide material and every other material that the projector needs.
void RefreshSlideMaterial(host::BaseObject* object);
void RefreshAllSlideMaterials(host::BaseDocument* document);
// Follows a change of the projector's name.
void SyncSlideTestPattern(host::BaseObject* object);
// Follows the manager's switches, the slide strength, and whether the slide is mapped.
void SyncSlideMaterialState(host::BaseObject* object);
// The test card of the projector's slide, shown or not; null if it has none. Any thread.
host::BaseShader* SlideCardShader(const host::BaseObject& object);
// Writes settings under the card's own ids. The others stay.
void WriteCardSettings(host::BaseShader& card, const host::BaseContainer& settings);

// Notes an edit of a custom casing. Its material follows once the edits have paused.
void NoteCasingEdit(host::BaseObject& object, Upkeep& upkeep);

// Both ask the user for the file and report the outcome.
void SaveCustomProjectorPreset(host::BaseObject& object);
void LoadCustomProjectorPreset(host::BaseObject& object, Upkeep& upkeep);

// Notices a new lens that collides with the chosen frame or accessory, and has them removed once
// the mouse button is up. The cache must be current.
void WatchAccessoryClashes(host::BaseObject& object, const RecordCache& cache, Upkeep& upkeep);

// Deletes the plug-in's materials that no projector needs. Returns false when it could not run or
// had to leave one that a texture tag still uses.
bool PurgeOrphanedPluginMaterials(host::BaseDocument* document);

}  // namespace kavel
