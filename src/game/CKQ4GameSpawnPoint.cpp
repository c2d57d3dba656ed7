#include "game/CKQ4GameSpawnPoint.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKQ4GameSpawnPoint> s_Descriptor;
