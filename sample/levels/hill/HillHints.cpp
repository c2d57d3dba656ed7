// What Pell tells whoever comes into a yard whose door is shut, and again when he doesn't get on.

#include "authoring/Scripts.h"
#include "mechanisms/CKHkDoor.h"
#include "sample/levels/hill/Hill.h"
#include "script/speech/CKSekens.h"

void AddYardHint(Workshop& a_rShop, CKTriggerDomain& a_rWhile, CKEventList& a_rComes, CKHkDoor& a_rDoor,
                 const Words& a_raWords)
{
    constexpr f32 k_fPatience = 35.0f, k_fCoolDown = 20.0f;
    CKSekens* pHint = a_rShop.m_rLevel.m_Speech.Add({{{k_Pell, a_raWords}}}, {.m_fCoolDown = k_fCoolDown});
    Scripts scripts(a_rShop.m_rLevel);
    CKTimeCounter& rPatience = scripts.AddTimer(k_fPatience, 0);
    scripts.AddTrigger(a_rWhile)
        .When(a_rComes)
        .If(a_rDoor, CKHkDoor::k_ui32IsClosed)
        .Send(*pHint, CKSekens::k_MessagePlay)
        .Send(rPatience, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(a_rWhile)
        .When(rPatience.m_PeriodEvents)
        .If(a_rDoor, CKHkDoor::k_ui32IsClosed)
        .Send(*pHint, CKSekens::k_MessagePlay);
}
