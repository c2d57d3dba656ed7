#include "ui/widgets/CBillboard2d.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CBillboard2d> s_Descriptor;

void CBillboard2d::Unload()
{
    Release();
    Super::Unload();
}

void CBillboard2d::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    CBillboardPart2d::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pVisibilityMaster);
}

void CBillboard2d::OnNotify(CEvent2d& a_rEvent) {}
void CBillboard2d::Render(const CKTimer& a_rTimer) {}
void CBillboard2d::SetAlpha(u8 a_ui8Alpha) {}
