#include "engine/CKGameVideo.h"

#include "core/CKClass.h"
#include "render/CKVideoPlayerBase.h"

static const CKClassDescriptor<CKGameVideo> s_Descriptor;

// The film stands before the owner.
void CKGameVideo::TransferData(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pVideo);
    Super::TransferData(a_rIo);
    a_rIo.Fields(m_i32Value);
}

bool CKGameVideo::IsItemOf(const CKBaseObject* a_pObject) const
{
    return m_pVideo && m_pVideo == a_pObject;
}
