#include "contests/CKContestVoice.h"

#include "core/CKUtils.h"
#include "script/speech/CKSekensLauncherCpnt.h"

#include <utility>

void CKContestVoice::Say(u8 a_ui8Comment)
{
    m_ui8Comment = a_ui8Comment;
    if (m_pLauncher)
        m_pLauncher->PlaySekens(a_ui8Comment);
}

void CKContestVoice::SayOneOf(std::initializer_list<u8> a_aui8Comments)
{
    Say(a_aui8Comments.begin()[u32(RandInt()) * a_aui8Comments.size() / (k_i32RandMax + 1)]);
}

void CKContestVoice::Stop()
{
    if (const u8 ui8Comment = std::exchange(m_ui8Comment, k_ui8None); ui8Comment != k_ui8None && m_pLauncher)
        m_pLauncher->StopSekens(ui8Comment, true);
}

bool CKContestVoice::IsSilent() const
{
    return !HasSpoken() || !IsSaying(m_ui8Comment);
}

bool CKContestVoice::IsSaying(u8 a_ui8Comment) const
{
    return m_pLauncher && !m_pLauncher->IsSekensIdle(a_ui8Comment);
}
