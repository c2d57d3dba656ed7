#include "game/progress/CKGameSekens.h"

#include "core/CKClass.h"
#include "script/speech/CKSekens.h"

static const CKClassDescriptor<CKGameSekens> s_Descriptor;

void CKGameSekens::TransferLevelData(CKBodyIo& a_rIo)
{
    Super::TransferLevelData(a_rIo);
    a_rIo.Fields(m_pSekens);
}

bool CKGameSekens::IsItemOf(const CKBaseObject* a_pObject) const
{
    return m_pSekens && m_pSekens == a_pObject;
}

void CKGameSekens::ApplyData()
{
    if (m_pSekens)
        m_pSekens->SetPlayed(IsDone());
}
