#include "mechanisms/CKHkCrumblyZoneAnimated.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"

static const CKClassDescriptor<CKHkCrumblyZoneAnimated> s_Descriptor;

void CKHkCrumblyZoneAnimated::Unload()
{
    Super::Unload();
    m_pAnimClips = nullptr;
}

void CKHkCrumblyZoneAnimated::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pAnimClips, m_fAnimSpeed);
}

void CKHkCrumblyZoneAnimated::Activate()
{
    Super::Activate();
    if (CAnimatedNode* pFigure = IsWhole() && m_pAnimClips ? GetFigure() : nullptr)
        pFigure->SetAnimationNow(m_pAnimClips->GetAnimation(0, 0));
}

void CKHkCrumblyZoneAnimated::Update(const CKTimer& a_rTimer)
{
    Super::Update(a_rTimer);
    if (CAnimatedNode* pFigure = IsWhole() && m_pAnimClips ? GetFigure() : nullptr)
        pFigure->AdvanceAnimationTime(a_rTimer.FrameTime() * m_fAnimSpeed);
}
