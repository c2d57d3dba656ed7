// What friends tell whoever comes to a place where he has something to do.

#include "authoring/Scripts.h"
#include "mechanisms/CKHkDoor.h"
#include "sample/levels/hill/Hill.h"
#include "script/speech/CKSekens.h"

static ScriptTrigger AddHint(Workshop& a_rShop, CKTriggerDomain& a_rWhile, CKEventList& a_rComes,
                             const SpokenLine& a_rWords, const SpeechRules& a_rRules)
{
    CKSekens* pHint = a_rShop.m_rLevel.m_Speech.Add({{a_rWords}}, a_rRules);
    return Scripts(a_rShop.m_rLevel).AddTrigger(a_rWhile).When(a_rComes).Send(*pHint, CKSekens::k_MessagePlay);
}

ScriptTrigger AddHillHint(Workshop& a_rShop, CKTriggerDomain& a_rWhile, CKEventList& a_rComes,
                          const SpokenLine& a_rWords, f32 a_fCoolDown)
{
    return AddHint(a_rShop, a_rWhile, a_rComes, a_rWords, {.m_fCoolDown = a_fCoolDown});
}

CKTimeCounter& AddYardHint(Workshop& a_rShop, CKTriggerDomain& a_rWhile, CKEventList& a_rComes, CKHkDoor& a_rDoor,
                           const Words& a_raWords, CKDetectorEvent* a_pZone, bool a_bOccupied)
{
    constexpr f32 k_fPatience = 35.0f, k_fCoolDown = 20.0f;
    CKTimeCounter& rPatience = Scripts(a_rShop.m_rLevel).AddTimer(k_fPatience, 0);
    ScriptTrigger hint = AddHint(a_rShop, a_rWhile, a_rComes, {k_Pell, a_raWords},
                                 {.m_fCoolDown = k_fCoolDown, .m_ui32Flags = k_ui32ToItsEnd});
    hint.When(rPatience.m_PeriodEvents)
        .If(a_rDoor, CKHkDoor::k_ui32IsClosed)
        .Send(rPatience, CKCounterBase::k_MsgRunReset);
    if (a_pZone)
        hint.If(*a_pZone, CKDetectorEvent::k_ui32IsOccupied, a_bOccupied);
    return rPatience;
}
