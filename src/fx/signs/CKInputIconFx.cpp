#include "fx/signs/CKInputIconFx.h"

#include "camera/CKSrvCamera.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "fx/signs/Facing.h"
#include "game/CKCommonGameManager.h"
#include "input/CKInput.h"
#include "input/CKInputBlock.h"
#include "platform/gfx/Font.h"
#include "render/CGeometry.h"
#include "render/CMaterial.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "render/CSGSectorRoot.h"
#include "render/CViewManager.h"
#include "render/TextureIo.h"
#include "ui/CManager2d.h"

#include <cmath>

static const CKClassDescriptor<CKInputIconFxData> s_DataDescriptor;
static const CKClassDescriptor<CKInputIconNodeFx> s_NodeDescriptor;

namespace
{
constexpr f32 k_fBlink = 0.25f; // seconds between the key and the pressed one
}

void CKInputIconFxData::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_i32Font, m_ui32IconKey, m_vSize, m_vFarSize, m_fNearDistance, m_fFarDistance, m_fLift, m_vOffset,
                     m_pTexture, m_bProjected);
}

CKFullClassId CKInputIconFxData::GetNodeFxClassId() const
{
    return CKInputIconNodeFx::k_FullClassId;
}

// It is shown with the next update, which gives it its picture.
void CKInputIconNodeFx::Prepare()
{
    Super::Prepare();
    SetFxFlags(k_HiddenByCaller, false);
    m_pInputBlock = nullptr;
    m_i32Step = k_i32CurrentStep;
    m_ui32Player = k_ui32PlayerOfData;
    m_fBlinkTime = 0.0f;
    SetPositionWithOffset({});
    if (CMaterial* pMaterial = GetMaterial())
        pMaterial->m_ui32Flags |= CMaterial::k_Alpha | CMaterial::k_Blending;
    AttachToScene(nullptr);
}

void CKInputIconNodeFx::Stop()
{
    Super::Stop();
    Hide();
    if (m_pFxData)
        AttachToScene(nullptr);
    m_pFxData = nullptr;
}

void CKInputIconNodeFx::UnfreezeEffect()
{
    if (!(m_ui8FxFlags & k_HiddenByCaller))
        Show();
}

void CKInputIconNodeFx::OnSectorUnload(u32 a_ui32Sector)
{
    if (!IsIdle() && a_ui32Sector != 0 && m_pNode && m_pNode->GetSectorNumber() == i32(a_ui32Sector))
        Stop();
}

void CKInputIconNodeFx::PlaceAtMatrix(const CKMatrix& a_rMatrix)
{
    m_vPosition = m_pFxData ? TransformPoint(a_rMatrix, GetData().m_vOffset) : a_rMatrix.position;
}

void CKInputIconNodeFx::SetPositionWithOffset(const CKVector3& a_vPosition)
{
    m_vPosition = m_pFxData ? a_vPosition + GetData().m_vOffset : a_vPosition;
}

void CKInputIconNodeFx::SetHidden(bool a_bHidden)
{
    SetFxFlags(k_HiddenByCaller, a_bHidden);
    if (a_bHidden)
        Hide();
    else if (!IsIdle())
        Show();
}

void CKInputIconNodeFx::AttachToScene(CSGBranch* a_pParent)
{
    if (!m_pNode || !m_pFxData)
        return;
    const bool flat = GetData().IsFlat();
    for (CGeometry* pGeometry = m_pNode->m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
    {
        pGeometry->SetPass(flat ? CGeometry::Pass::Flat : CGeometry::Pass::Main);
        pGeometry->SetFixedList(flat ? GetData().m_ui8FlatList : k_ui32RenderList);
        pGeometry->SetColor(GetData().m_Colour);
    }
    CSGBranch* pWorld = flat ? static_cast<CSGBranch*>(Pages().m_pPersistentSceneRoot) : Pages().m_pGlobalSectorRoot;
    CSGBranch* pParent = a_pParent ? a_pParent : pWorld;
    if (pParent && m_pNode->m_pParent != pParent)
        pParent->AddChild(*m_pNode);
}

void CKInputIconNodeFx::UpdateEffect(const CKTimer& a_rTimer)
{
    m_fBlinkTime = std::fmod(m_fBlinkTime + a_rTimer.m_afFrameTime[CKTimer::k_RealTime], 2.0f * k_fBlink);
    if (!m_pNode || !ChoosePicture())
        return Stop();
    const bool seen = Place();
    m_pNode->SetHidden(!seen || (m_ui8FxFlags & k_HiddenByCaller));
}

bool CKInputIconNodeFx::ChoosePicture()
{
    constexpr gfx::UvRect k_Whole = {0.0f, 0.0f, 1.0f, 1.0f};
    const CKInputIconFxData& rData = GetData();
    if (rData.m_pTexture)
    {
        SetPicture(rData.m_pTexture, k_Whole, 1.0f);
        return true;
    }
    const gfx::Font* pFont = Pages().m_pManager2d->GetFont(rData.m_i32Font);
    if (!pFont || (!m_pInputBlock && !Pages().m_pInput->GetInputIconFrame(rData.m_ui32IconKey)))
        return false;
    if (const gfx::Font::Glyph* pGlyph = pFont->Find(m_pInputBlock ? FindStepGlyph() : FindGlyph()))
        SetPicture(pGlyph->m_pTexture, pGlyph->m_Uv, pGlyph->m_fWidth);
    else
        SetPicture(nullptr, k_Whole, 1.0f);
    return true;
}

u16 CKInputIconNodeFx::FindGlyph() const
{
    const CKInputIconFrame frame = *Pages().m_pInput->GetInputIconFrame(GetData().m_ui32IconKey);
    const u32 player = m_ui32Player != k_ui32PlayerOfData ? m_ui32Player : GetData().m_ui32Player;
    const auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const CKInput& rInput = *Pages().m_pInput;
    const u32 action = pGame ? pGame->MapIconAction(frame, rInput.GetActor(player)) : frame.m_ui32Action;
    return rInput.GetActionIconGlyph(frame.m_ui32SetHash, action, frame.m_ui32Variant);
}

// While the block waits for it, the key goes up and down.
u16 CKInputIconNodeFx::FindStepGlyph() const
{
    const CKInputStep* pStep = nullptr;
    const u16 glyph = m_i32Step == k_i32CurrentStep ? m_pInputBlock->GetCurrentStepGlyph(pStep)
                                                    : m_pInputBlock->FindStepGlyph(u32(m_i32Step), pStep);
    if (glyph == k_ui16NoGlyph || !pStep)
        return glyph;
    const bool pressed = pStep->IsWaiting() ? m_fBlinkTime >= k_fBlink : pStep->IsHeldOrDone();
    return u16(glyph + pressed);
}

bool CKInputIconNodeFx::IsStepDone() const
{
    const CKInputStep* pStep = nullptr;
    if (m_pInputBlock && m_i32Step != k_i32CurrentStep)
        m_pInputBlock->FindStepGlyph(u32(m_i32Step), pStep);
    return pStep && pStep->IsDone();
}

void CKInputIconNodeFx::SetPicture(gfx::Ref<gfx::Texture> a_pTexture, const gfx::UvRect& a_rUv, f32 a_fWidth)
{
    m_fWidth = a_fWidth;
    CMaterial* pMaterial = GetMaterial();
    if (!pMaterial)
        return;
    pMaterial->SetTexture(std::move(a_pTexture));
    if (CKMatrix* pUv = pMaterial->GetUVTransformMatrix())
    {
        SetMatrixRight(*pUv, {a_rUv.right - a_rUv.left, 0.0f, 0.0f});
        SetMatrixUp(*pUv, {0.0f, a_rUv.bottom - a_rUv.top, 0.0f});
        SetMatrixPosition(*pUv, {a_rUv.left, a_rUv.top, 0.0f});
    }
}

CMaterial* CKInputIconNodeFx::GetMaterial() const
{
    return m_pNode && m_pNode->m_pFirstGeometry ? m_pNode->m_pFirstGeometry->m_pMaterial : nullptr;
}

bool CKInputIconNodeFx::Place()
{
    const CKInputIconFxData& rData = GetData();
    if (rData.m_bOnScreen)
        PlaceOnScreen({m_vPosition.x, m_vPosition.y}, IsStepDone() ? rData.m_vFarSize : rData.m_vSize);
    else if (!rData.m_bProjected)
        PlaceInWorld();
    else
    {
        const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
        CKVector2 vScreen;
        if (DotVector3(m_vPosition - rCamera.m_vEye, rCamera.m_vAt) <= 0.0f ||
            !Pages().m_pViewManager->ProjectToScreen(m_vPosition, vScreen, false))
            return false;
        PlaceOnScreen({vScreen.x, 1.0f - vScreen.y}, GetSizeAt(m_vPosition));
    }
    return true;
}

void CKInputIconNodeFx::PlaceOnScreen(const CKVector2& a_vPlace, const CKVector2& a_vSize)
{
    m_pNode->SetScale(a_vSize.x * m_fWidth * Pages().m_pViewManager->m_fAspect, a_vSize.y, 1.0f);
    m_pNode->SetPosition({a_vPlace.x, a_vPlace.y, 0.0f});
}

void CKInputIconNodeFx::PlaceInWorld()
{
    CSGBranch* pParent = m_pNode->m_pParent;
    const bool carried = pParent && pParent != Pages().m_pGlobalSectorRoot;
    if (carried)
        pParent->UpdateWorldMatrix();
    CKVector3 vPlace = carried ? TransformPoint(pParent->GetWorldMatrix(), m_vPosition) : m_vPosition;
    CKVector3 vToEye = Pages().m_pSrvCamera->m_vEye - vPlace;
    NormalizeVector3(vToEye);
    vPlace += vToEye * GetData().m_fLift;

    CKMatrix frame = MakeFacingFrame(vPlace);
    const CKVector2 vSize = GetSizeAt(vPlace);
    ScaleMatrixAxesXYZ(frame, vSize.x * m_fWidth, vSize.y, 1.0f);
    if (carried)
    {
        CKMatrix toParent;
        InvertMatrix(toParent, pParent->GetWorldMatrix());
        ConcatMatrixAfter(frame, toParent);
    }
    m_pNode->SetModellingMatrix(frame);
}

CKVector2 CKInputIconNodeFx::GetSizeAt(const CKVector3& a_vPlace) const
{
    const CKInputIconFxData& rData = GetData();
    const f32 distance = DistanceVector3(Pages().m_pSrvCamera->m_vEye, a_vPlace);
    const f32 share = GetDistanceShare(distance, rData.m_fNearDistance, rData.m_fFarDistance);
    return rData.m_vSize + (rData.m_vFarSize - rData.m_vSize) * share;
}
