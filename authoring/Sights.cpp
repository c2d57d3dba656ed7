#include "authoring/Sights.h"

#include "camera/CKSight.h"
#include "events/CKComparedData.h"

ScriptTrigger WaitUntilSeen(CKLevelDraft& a_rLevel, ScriptTrigger a_Words, const CKVector3& a_vPlace, f32 a_fFarthest)
{
    const auto& rConditions = *static_cast<const CKCombiner*>(a_Words.m_rTrigger.m_pCondition);
    for (const CKConditionBase* pEvent : static_cast<const CKCombiner*>(rConditions.m_apChildren.front())->m_apChildren)
        static_cast<const CKComparator*>(pEvent)->m_apOperands.front()->m_bStaysFired = true;
    a_Words.m_rTrigger.m_bAlways = true;
    auto* pSight = a_rLevel.New<CKSight>();
    pSight->m_vPlace = a_vPlace;
    pSight->m_fFarthest = a_fFarthest;
    return a_Words.If(*pSight, CKSight::k_ui32IsSeen);
}
