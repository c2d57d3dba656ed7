#include "game/CKQ4GameManager.h"

#include "core/CKClass.h"
#include "game/CKQ4GameStructure.h"
#include "game/CKQ4Player.h"

static const CKClassDescriptor<CKQ4GameManager> s_Descriptor;

CKFullClassId CKQ4GameManager::GetPlayerClassId() const
{
    return CKQ4Player::k_FullClassId;
}

CKFullClassId CKQ4GameManager::GetGameStructureClassId() const
{
    return CKQ4GameStructure::k_FullClassId;
}
