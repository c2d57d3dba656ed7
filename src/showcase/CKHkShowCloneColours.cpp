#include "showcase/CKHkShowCloneColours.h"

#include "core/CKClass.h"
#include "render/CCloneManager.h"
#include "render/CKGraphic.h"
#include "render/CNode.h"
#include "render/CRenderer.h"
#include "render/TextureIo.h"

static const CKClassDescriptor<CKHkShowCloneColours> s_Descriptor;

void CKHkShowCloneColours::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pCloth);
    a_rIo.CountedRecords<u32>(m_aWearers,
                              [](CKBodyIo& r, Wearer& a_rWearer) { r.Fields(a_rWearer.m_pClone, a_rWearer.m_Colour); });
}

void CKHkShowCloneColours::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    CCloneManager& rClones = *Pages().m_pGraphic->m_pRenderer->m_pCloneManager;
    for (const Wearer& rWearer : m_aWearers)
        rClones.SetInstanceValue(rWearer.m_pClone, m_pCloth.Get(), rWearer.m_Colour);
}
