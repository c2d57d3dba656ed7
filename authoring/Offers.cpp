#include "authoring/Offers.h"

#include "authoring/Scripts.h"
#include "engine/CKLocTextAccessor.h"
#include "levelobjects/CKHkHeroActivator.h"

CKHkHeroActivator& AddOffer(CKLevelDraft& a_rLevel, const CKSphere& a_rPlace, CKLocText* a_pPrompt)
{
    auto& rOffer = *a_rLevel.AddMeca<CKHkHeroActivator>();
    rOffer.m_ui32Flags |= CKHkHeroActivator::k_Offers;
    rOffer.m_pDetector = &Scripts(a_rLevel).AddZone(a_rPlace);
    rOffer.m_pDetector->m_ui32Flags |= CKDetectorBase::k_AskedByOwner;
    rOffer.m_pPrompt = a_rLevel.New<CKLocTextAccessor>();
    rOffer.m_pPrompt->m_apTexts = {a_pPrompt};
    return rOffer;
}
