#include "ui/movie/CKFlashUI.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKFlashUI> s_Descriptor;

CKFlashUI::CKFlashUI() = default;
CKFlashUI::~CKFlashUI() = default;
void CKFlashUI::Unload() {}
void CKFlashUI::TransferBody(CKBodyIo& a_rIo) {}
void CKFlashUI::AfterLoad(CKLoadContext a_eContext) {}
void CKFlashUI::Start(bool a_bVisible) {}
void CKFlashUI::Hold() {}
void CKFlashUI::Unhold() {}
void CKFlashUI::Stop(bool a_bHide) {}
void CKFlashUI::ResetToIdle() {}
void CKFlashUI::Rewind(bool a_bHide) {}
void CKFlashUI::HideHotSpots() {}
bool CKFlashUI::IsLoaded() const
{
    return false;
}
bool CKFlashUI::IsReady() const
{
    return false;
}
void CKFlashUI::SetFlag(u32 a_ui32Flag, bool a_bOn) {}
void CKFlashUI::PostMessage(i32 a_i32Button) {}
void CKFlashUI::Update(const CKTimer& a_rTimer) {}
void CKFlashUI::Render(const CKTimer& a_rTimer) {}
void CKFlashUI::Layout() {}
void CKFlashUI::ApplyFonts() {}
void CKFlashUI::RefreshTexts() {}
