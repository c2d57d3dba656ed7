#include "script/cinematics/CKCinematicSceneData.h"

#include "core/CKClass.h"
#include "engine/CKHkBase.h"
#include "render/CAnimationDictionary.h"

static const CKClassDescriptor<CKCinematicSceneData> s_Descriptor;

void CKCinematicSceneData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pObject, m_pAnimations, m_ui8Flags, m_Beacon);
    if (!a_rIo.IsReading())
        return;
    m_pShadowCaster = nullptr;
    m_bTransformSaved = false;
}
