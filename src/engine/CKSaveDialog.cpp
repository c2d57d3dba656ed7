#include "engine/CKSaveDialog.h"

#include "core/CKFileManager.h"
#include "core/CKSaveDevice.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameLoop.h"
#include "engine/CKMessageBoxBase.h"
#include "engine/CKTrcMessageQueue.h"
#include "engine/CLocManager.h"
#include "render/CManager2dBase.h"

namespace
{
using Box = CKMessageBoxBase;

Box& GetBox()
{
    return *CManager2dBase::Get()->GetMessageBox();
}

const CKLocText* GetText(CKSaveText a_eText)
{
    return Pages().m_pLocManager->GetText(static_cast<u32>(a_eText));
}

bool IsSaveDeviceMissing()
{
    return !Pages().m_pFileManager->m_pSaveDevice->IsPresent();
}

bool IsSaveDeviceGone()
{
    return Pages().m_pFileManager->m_pSaveDevice->HasMediaChanged() || IsSaveDeviceMissing();
}
} // namespace

CKSaveDialog::CKSaveDialog() : m_bAllowedGroupA(Pages().m_pTrcMessageQueue->m_bAllowGroupA.exchange(false)) {}

CKSaveDialog::~CKSaveDialog()
{
    if (m_bAllowedGroupA)
        Pages().m_pTrcMessageQueue->m_bAllowGroupA = true;
}

bool CKSaveDialog::Confirm(const CKLocText* a_pQuestion) const
{
    return GetBox().ShowLocMessage(a_pQuestion, Box::k_YesNo, Box::k_Yes) == Box::k_Yes;
}

bool CKSaveDialog::Allows(CKSaveText a_eQuestion) const
{
    EndNotice();
    return GetBox().ShowLocMessage(GetText(a_eQuestion), Box::k_YesNo, Box::k_No, IsSaveDeviceGone) == Box::k_Yes;
}

bool CKSaveDialog::WantsRetry(CKSaveText a_eQuestion) const
{
    return !Pages().m_pGameLoop->IsQuitting() && GetBox().CanAsk() &&
           GetBox().ShowLocMessage(GetText(a_eQuestion), Box::k_YesNo, Box::k_No) != Box::k_Yes;
}

void CKSaveDialog::Tell(CKSaveText a_eMessage) const
{
    GetBox().ShowLocMessage(GetText(a_eMessage), Box::k_OneButton, Box::k_Ok);
}

void CKSaveDialog::TellNoSpaceAtStart() const
{
    constexpr f32 k_fSeconds = 30.0f;
    GetBox().ShowLocMessage(GetText(CKSaveText::NoSpaceAtStart), Box::k_OneButton, Box::k_Ok, IsSaveDeviceMissing,
                            k_fSeconds);
}

void CKSaveDialog::ShowNotice(CKSaveText a_eNotice) const
{
    GetBox().ShowNotice(static_cast<u32>(a_eNotice), true);
}

void CKSaveDialog::EndNotice() const
{
    GetBox().FinishNotice(IsSaveDeviceGone);
}

void CKSaveDialog::Close() const
{
    GetBox().Release();
}
