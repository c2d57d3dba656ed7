#include "render/CSectorAnimation.h"

#include "core/CKClass.h"
#include "core/CKSavingManager.h"
#include "render/ClipIo.h"

static const CKClassDescriptor<CSectorAnimation> s_Descriptor;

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
