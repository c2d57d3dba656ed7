#include "levelobjects/CKGrpQ4LevelPotion.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKGrpQ4LevelPotion> s_Descriptor;

void CKGrpQ4LevelPotion::StartEffect() {}

f32 CKGrpQ4LevelPotion::GetRatio() const
{
    return 0.0f;
}
