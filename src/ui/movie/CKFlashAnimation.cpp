#include "ui/movie/CKFlashAnimation.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKFlashAnimation> s_Descriptor;

void CKFlashAnimation::Entry::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_ui8Value, m_sName);
}
void CKFlashAnimation::Unload() {}
void CKFlashAnimation::TransferBody(CKBodyIo& a_rIo) {}
void CKFlashAnimation::Reset() {}
bool CKFlashAnimation::GetPlacement(CFlashPlacement& a_rPlacement) const
{
    return false;
}
