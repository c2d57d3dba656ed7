#include "render/CSpawnPoolRenderParam.h"

#include "core/CKClass.h"
#include "engine/CKSavingManager.h"

static const CKClassDescriptor<CSpawnPoolRenderParam> s_Descriptor;

void CSpawnPoolRenderParam::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fFadeDistanceSq, m_fMaxDistanceSq);
}

void CSpawnPoolRenderParam::RegisterForSave(CKLoadContext a_eSave)
{
    if (a_eSave == CKLoadContext::Level)
        Pages().m_pSavingManager->AddObject(this);
}

u8 CSpawnPoolRenderParam::GetAlpha(f32 a_fDistanceSq) const
{
    if (a_fDistanceSq <= m_fFadeDistanceSq)
        return 255;
    const f32 left = 1.0f - (a_fDistanceSq - m_fFadeDistanceSq) / (m_fMaxDistanceSq - m_fFadeDistanceSq);
    return left > 0.0f && left <= 1.0f ? u8(255.0f * left) : 0;
}
