#include "ui/CManager2d.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CManager2d> s_Descriptor;

void CManager2d::Init() {}
void CManager2d::Shutdown() {}
void CManager2d::Unload() {}
void CManager2d::TransferBody(CKBodyIo& a_rIo) {}
void CManager2d::RequestRender(gfx::Camera& a_rCamera) {}
void CManager2d::RenderPending() {}
void CManager2d::UpdateMenus(const CKTimer& a_rTimer) {}
void CManager2d::OnLanguageLoaded(u32 a_ui32Value, u32 a_ui32Unused) {}
void CManager2d::OnLanguageUnloading() {}
void CManager2d::Update(const CKTimer& a_rTimer) {}
void CManager2d::QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq) {}
void CManager2d::Draw(const CKTimer& a_rTimer) {}
void CManager2d::NotifyEvent(CEvent2d::Kind a_eKind, bool a_bImmediately) {}
void CManager2d::NotifyNow(CEvent2d& a_rEvent) {}
const gfx::Font* CManager2d::GetFont(i32 a_i32Index) const
{
    return nullptr;
}
const std::string& CManager2d::GetFontName(i32 a_i32Index) const
{
    static const std::string s_None;
    return s_None;
}
