#include "render/CSectorAnimation.h"

#include "core/CKClass.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSavingManager.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CRenderer.h"
#include "render/ClipIo.h"

static const CKClassDescriptor<CSectorAnimation> s_Descriptor;

void CSectorAnimation::Unload()
{
    if (m_apAnimations.empty())
        return;
    CRenderLock lock;
    for (auto* pController : Pages().m_pLoadingManager->GetObjectsOfClass<CKAnmKeyFrameController>())
        if (Holds(pController->m_pAnimation) || Holds(pController->m_pCurrentAnimation))
            pController->DropAnimation();
    m_apAnimations.clear();
}

void CSectorAnimation::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Counted<u32>(m_apAnimations);
}

void CSectorAnimation::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::Level)
        Pages().m_pSavingManager->AddObject(this);
}

bool CSectorAnimation::Holds(const gfx::Clip* a_pClip) const
{
    return a_pClip && std::ranges::count(m_apAnimations, a_pClip, &std::unique_ptr<gfx::Clip>::get) != 0;
}
