#include "showcase/CShowLantern.h"

#include "core/CKClass.h"
#include "engine/CKHkBase.h"
#include "platform/gfx/PointLight.h"
#include "render/CNode.h"
#include "render/CRenderList.h"
#include "showcase/CShowLamplight.h"

static const CKClassDescriptor<CShowLantern> s_Descriptor;

void CShowLantern::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pBearer);
}

CKSphere CShowLantern::GetReach() const
{
    constexpr f32 k_fBelt = 0.75f, k_fReach = 3.0f;
    return {m_pBearer->m_pNode->GetWorldPosition() + k_vWorldUp * k_fBelt, k_fReach};
}

void CShowLantern::QueueForRender(const CRenderView& a_rView, f32)
{
    if (CShowLamplight::s_fEvening > 0.0f && m_pBearer && m_pBearer->m_pNode && !m_pBearer->m_pNode->IsHidden() &&
        a_rView.m_Frustum.Test(GetReach()) != gfx::Overlap::Outside)
        a_rView.m_raLists[k_ui32LateList].Add(*this);
}

// Right behind the shade of the evening: what glows isn't lit.
void CShowLantern::ComputeSortKey()
{
    m_fSortKey = 0.5f * k_fFirstInList;
}

void CShowLantern::Draw(const CKTimer&)
{
    constexpr CKColourF k_Light = {1.0f, 0.7f, 0.32f, 1.0f};
    const f32 evening = CShowLamplight::s_fEvening;
    gfx::DrawPointLight({GetReach(), {k_Light.r * evening, k_Light.g * evening, k_Light.b * evening, 1.0f}});
}
