// What friends tell whoever comes to a place where he has something to do.

#include "authoring/Scripts.h"
#include "mechanisms/CKHkDoor.h"
#include "sample/levels/hill/Hill.h"
#include "script/speech/CKSekens.h"

ScriptTrigger AddHillHint(Workshop& a_rShop, CKTriggerDomain& a_rWhile, CKEventList& a_rComes,
                          const SpokenLine& a_rWords, f32 a_fCoolDown)
{
    CKSekens* pHint = a_rShop.m_rLevel.m_Speech.Add({{a_rWords}}, {.m_fCoolDown = a_fCoolDown});
    return Scripts(a_rShop.m_rLevel).AddTrigger(a_rWhile).When(a_rComes).Send(*pHint, CKSekens::k_MessagePlay);
}

CKTimeCounter& AddYardHint(Workshop& a_rShop, CKTriggerDomain& a_rWhile, CKEventList& a_rComes, CKHkDoor& a_rDoor,
                           const Words& a_raWords, CKDetectorEvent* a_pZone, bool a_bOccupied)
{
    constexpr f32 k_fPatience = 35.0f, k_fCoolDown = 20.0f;
    Scripts scripts(a_rShop.m_rLevel);
    CKTimeCounter& rPatience = scripts.AddTimer(k_fPatience, 0);
    CKSekens& rHint = *a_rShop.m_rLevel.m_Speech.Add({{{k_Pell, a_raWords}}},
                                                     {.m_fCoolDown = k_fCoolDown, .m_ui32Flags = k_ui32ToItsEnd});
    ScriptTrigger hint = scripts.AddTrigger(a_rWhile).When(a_rComes).Send(rHint, CKSekens::k_MessagePlay);
    hint.When(rPatience.m_PeriodEvents)
        .If(a_rDoor, CKHkDoor::k_ui32IsClosed)
        .Send(rPatience, CKCounterBase::k_MsgRunReset);
    if (!a_pZone)
        return rPatience;
    hint.If(*a_pZone, CKDetectorEvent::k_ui32IsOccupied, a_bOccupied);
    scripts
        .AddTrigger(a_rWhile) // the next ones needn't wait for words that are no longer true
        .When(a_bOccupied ? a_pZone->m_ExitedEvents : a_pZone->m_EnteredEvents)
        .Send(rHint, CKSekens::k_MessageStop);
    return rPatience;
}
