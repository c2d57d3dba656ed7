#include "game/hud/HudParts.h"

#include "core/CKYellowPages.h"
#include "hero/CKHeroAccess.h"
#include "render/CSGLeaf.h"
#include "render/CSGMovable.h"
#include "render/CViewManager.h"
#include "ui/menu/CKMenuInterfaceBase.h"
#include "ui/movie/CFlashHotSpot.h"
#include "ui/movie/CKFlashText.h"
#include "ui/widgets/CWidget2dBase.h"

#include <algorithm>
#include <charconv>

namespace
{
// Answers what the function does with the entry's offset.
template <class Function>
void WithOffset(const CKMenuBoundObject& a_rBound, Function a_Function)
{
    if (!a_rBound.m_pHotSpot || !a_rBound.m_pObject)
        return;
    for (CFlashHotSpot::Widget& rEntry : a_rBound.m_pHotSpot->m_aWidgets)
        if (rEntry.m_pWidget == a_rBound.m_pObject)
            a_Function(rEntry.m_vOffset);
    for (CFlashHotSpot::Node& rEntry : a_rBound.m_pHotSpot->m_aNodes)
        if (rEntry.m_pNode == a_rBound.m_pObject)
            a_Function(rEntry.m_vOffset);
}
} // namespace

void SetBoundOffset(const CKMenuBoundObject& a_rBound, CKVector2 a_vOffset)
{
    WithOffset(a_rBound,
               [=](auto& a_rvOffset)
               {
                   a_rvOffset.x = a_vOffset.x;
                   a_rvOffset.y = a_vOffset.y;
               });
}

CKVector2 GetBoundOffset(const CKMenuBoundObject& a_rBound)
{
    CKVector2 vResult;
    WithOffset(a_rBound, [&](const auto& a_rvOffset) { vResult = {a_rvOffset.x, a_rvOffset.y}; });
    return vResult;
}

void SetBoundScale(CKMenuInterfaceBase& a_rScreen, u32 a_ui32Bound, f32 a_fScale)
{
    if (CKMenuWidgetAnim* pAnim = FindBoundAnim(a_rScreen, a_ui32Bound))
        pAnim->m_fBase = a_fScale;
    else if (auto* pWidget = a_rScreen.GetBoundObject<CWidget2dBase>(a_ui32Bound))
        pWidget->m_vScale = {a_fScale, a_fScale};
}

void ShowBound(const CKMenuInterfaceBase& a_rScreen, u32 a_ui32Bound, bool a_bShow)
{
    CWidget2dBase* pWidget = a_rScreen.GetBoundObject<CWidget2dBase>(a_ui32Bound);
    if (pWidget && pWidget->IsVisible() != a_bShow)
        a_bShow ? pWidget->Show() : pWidget->Hide();
}

CKMenuWidgetAnim* FindBoundAnim(CKMenuInterfaceBase& a_rScreen, u32 a_ui32Bound)
{
    return a_rScreen.m_Animations.FindWidgetAnim(a_rScreen.m_BoundObjects[a_ui32Bound].m_pObject);
}

void AddMarker(CKMenuInterfaceBase& a_rScreen, u32 a_ui32Group, u32 a_ui32Place, CKVector2 a_vOffset)
{
    a_rScreen.m_Animations.m_MarkerGroups[a_ui32Group].Add(a_rScreen.m_OutMessages[a_ui32Place], a_vOffset);
}

void WriteNumber(CKMenuInterfaceBase& a_rScreen, u32 a_ui32Text, i64 a_i64Number)
{
    CKFlashText* pText = a_rScreen.GetText(a_ui32Text);
    if (!pText)
        return;
    std::array<char, 24> acDigits;
    const char* pEnd = std::to_chars(acDigits.begin(), acDigits.end(), a_i64Number).ptr;
    pText->SetTextA({acDigits.data(), pEnd});
}

CKVector2 GetScreenPointAbove(const CKHeroAccess& a_rHero, f32 a_fHeight)
{
    const CViewManager& rView = *Pages().m_pViewManager;
    const CKVector3 vPoint = a_rHero.GetPosition() + k_vWorldUp * (a_rHero.GetStandingHeight() + a_fHeight);
    CKVector2 vScreen;
    if (!rView.ProjectToScreen(vPoint, vScreen, false) || !rView.m_pCameraNode)
        return {};
    vScreen.y = 1.0f - vScreen.y;
    const CKMatrix& rCamera = rView.m_pCameraNode->GetWorldMatrix();
    return DotVector3(vPoint - rCamera.position, rCamera.at) < 0.0f ? vScreen * -1.0f : vScreen;
}
