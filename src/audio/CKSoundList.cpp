#include "audio/CKSoundList.h"

#include "audio/CKSound.h"
#include "core/CKClass.h"

static const CKClassDescriptor<CKSoundList> s_Descriptor;

void CKSoundList::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Counted<u32>(m_apSounds);
}
