#pragma once

// What a game would ask of the objects that files have brought, where no game object does so yet. The answers don't
// matter.

#include "engine/CKLoadTables.h"

void UseObjectsOfGame();
void UseObjectsOf(CKLevelFile a_eFile);
// Ground, walls, paths and the view, as they are now.
void AskServices();
// Sends what scripts can send, and asks what they can ask. The game may go elsewhere then.
void RunScripts();
