#include "showcase/CKHkShowEvening.h"

#include "audio/CKMusicPlayList.h"
#include "audio/CKSrvMusic.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "engine/CKMessages.h"
#include "fx/CKFxDataBase.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "platform/gfx/Camera.h"
#include "render/CColorizedScreenFx.h"
#include "render/CNode.h"
#include "render/CParticleGeometry.h"
#include "render/CViewManager.h"
#include "showcase/CShowLamplight.h"

#include <algorithm>
#include <cmath>
#include <utility>

static const CKClassDescriptor<CKHkShowEvening> s_Descriptor;

void CKHkShowEvening::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fSeconds, m_pShade, m_ShadeColour, m_pSky, m_pSun, m_pMusic);
    a_rIo.Counted<u32>(m_aLamps);
}

i32 CKHkShowEvening::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOn && a_ui16Message != k_MsgSwitchOff)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    Switch(a_ui16Message == k_MsgSwitchOn);
    return k_Handled;
}

void CKHkShowEvening::Switch(bool a_bOn)
{
    m_bSwitched = true;
    m_bOn = a_bOn;
}

void CKHkShowEvening::SetEnabled(bool a_bEnabled)
{
    Switch(a_bEnabled);
    m_fShare = a_bEnabled ? 1.0f : 0.0f;
    ShowShade();
    ShowLamps();
}

void CKHkShowEvening::Deactivate()
{
    Super::Deactivate();
    CShowLamplight::s_fEvening = 0.0f;
}

void CKHkShowEvening::Update(const CKTimer& a_rTimer)
{
    if (std::exchange(m_bSwitched, false))
    {
        if (m_pSun)
            SendMessage(*m_pSun, m_bOn ? CKFxDataBase::k_MsgStopOnScreen : CKFxDataBase::k_MsgPlay);
        if (m_pMusic && m_bOn)
            Pages().m_pSrvMusic->RequestPlayList(m_pMusic, CKSrvMusic::k_CrossFade);
        else if (m_pMusic)
            Pages().m_pSrvMusic->ReleasePlayList(m_pMusic);
    }
    const f32 goal = m_bOn ? 1.0f : 0.0f;
    const bool bChanges = m_fShare != goal;
    if (bChanges)
    {
        const f32 step = m_fSeconds > 0.0f ? a_rTimer.FrameTime() / m_fSeconds : 1.0f;
        m_fShare = std::clamp(m_fShare + (m_bOn ? step : -step), 0.0f, 1.0f);
        ShowShade();
    }
    m_fTime = std::fmod(m_fTime + a_rTimer.FrameTime(), 100.0f);
    if (bChanges || m_fShare > 0.0f)
        ShowLamps();
}

void CKHkShowEvening::ShowShade()
{
    using Shade = CColorizedScreenFx;
    const f32 share = m_fShare * m_fShare * (3.0f - 2.0f * m_fShare);
    if (m_pSky)
    {
        m_pSky->SetHidden(share <= 0.0f);
        for (CGeometry* pGeometry = m_pSky->m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
            pGeometry->SetAlpha(u8(255.0f * share));
    }
    if (!m_pShade)
        return;
    const auto get = [=](u8 a_ui8Whole) { return u8(f32(a_ui8Whole) * share); };
    const CKColour colour = {get(m_ShadeColour.r), get(m_ShadeColour.g), get(m_ShadeColour.b), 255};
    m_pShade->Start(colour, CDrawMode::Subtractive, Shade::Layer::UnderEffects, Shade::Fade::None, colour, 0.0f, 0.0f);
    m_pShade->SetOn(share > 0.0f);
}

// 1: it stands right between the eye and a player's hero, and would dazzle.
static f32 FindDazzle(const CKSphere& a_rLamp, const CKVector3& a_vEye, const CKHeroAccess& a_rHero)
{
    constexpr f32 k_fMost = 0.85f;
    CKVector3 vAhead = a_rHero.GetPosition() + k_vWorldUp - a_vEye;
    const f32 distance = NormalizeVector3(vAhead);
    const CKVector3 vWay = a_rLamp.centre - a_vEye;
    const f32 along = DotVector3(vWay, vAhead);
    if (along < 0.0f || along > distance + a_rLamp.radius)
        return 0.0f;
    const f32 aside = LengthVector3(vWay - vAhead * along);
    return k_fMost * std::clamp(2.0f - aside / a_rLamp.radius, 0.0f, 1.0f);
}

static f32 FindDazzle(const CKSphere& a_rLamp, const CKVector3& a_vEye)
{
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    f32 most = 0.0f;
    if (pHeroes)
        for (const CKHeroAccess* pHero : pHeroes->GetControlledHeroes())
            most = std::max(most, FindDazzle(a_rLamp, a_vEye, *pHero));
    return most;
}

// A lantern that gives way to the view takes its glow along.
static f32 GetSeenShare(const CKSphere& a_rLamp, const CKVector3& a_vEye)
{
    constexpr f32 k_fChest = 1.0f; // of a figure that would give way there
    const gfx::Camera& rCamera = *Pages().m_pViewManager->m_pMainCamera;
    const f32 thinning = rCamera.FindThinning(a_rLamp.centre - k_vWorldUp * k_fChest);
    return (1.0f - thinning) * (1.0f - FindDazzle(a_rLamp, a_vEye));
}

// They glow one after the other, in front of the glass.
void CKHkShowEvening::ShowLamps()
{
    constexpr f32 k_fInFront = 0.35f;
    constexpr f32 k_fOwnTime = 2.4f; // of each: no two flicker alike
    constexpr u32 k_ui32Arrays =
        gfx::ParticleTank::k_Positions | gfx::ParticleTank::k_Sizes | gfx::ParticleTank::k_Colours;
    gfx::ParticleTank* pTank = CParticleGeometry::FindTank(m_pNode, k_ui32Arrays);
    if (!pTank)
        return;
    const CSGMovable* pCamera = Pages().m_pViewManager->m_pCameraNode;
    const u32 count = std::min(u32(m_aLamps.size()), pTank->GetCapacity());
    for (u32 i = 0; i < count; ++i)
    {
        const CKSphere& rLamp = m_aLamps[i];
        const f32 lit = std::clamp(m_fShare * 4.0f - 2.0f - f32(i % 7) / 7.0f, 0.0f, 1.0f);
        const f32 flicker = 0.9f + 0.1f * std::sin(9.0f * m_fTime + k_fOwnTime * f32(i)) * std::sin(4.3f * m_fTime);
        CKVector3 vToEye = pCamera ? pCamera->GetWorldPosition() - rLamp.centre : k_vWorldUp;
        const f32 distance = NormalizeVector3(vToEye);
        pTank->m_aPositions[i] = rLamp.centre + vToEye * k_fInFront;
        pTank->m_aSizes[i] = CKVector2{2.0f, 2.0f} * rLamp.radius;
        // Right before it there is no haze to shine in.
        const f32 haze = std::clamp((distance - 2.0f) / 8.0f, 0.0f, rLamp.radius < 0.7f ? 0.32f : 0.7f);
        const f32 seen = pCamera ? GetSeenShare(rLamp, pCamera->GetWorldPosition()) : 1.0f;
        pTank->m_aColours[i] = {255, 190, 92, u8(255.0f * lit * flicker * haze * seen)};
    }
    pTank->m_ui32Active = m_fShare > 0.0f ? count : 0;
    m_pNode->SetHidden(m_fShare <= 0.0f);
    CShowLamplight::s_fEvening = std::clamp(2.0f * m_fShare - 1.0f, 0.0f, 1.0f); // comes in the second half
}
