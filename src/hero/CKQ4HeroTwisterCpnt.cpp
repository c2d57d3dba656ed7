#include "hero/CKQ4HeroTwisterCpnt.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "camera/CKQuakeCameraLauncher.h"
#include "camera/CKSrvCamera.h"
#include "core/CKAngles.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKHkQ4Enemy.h"
#include "fx/CKSrvFx.h"
#include "fx/Chance.h"
#include "fx/effects/CKElectricArcFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/screen/CKHDRFx.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHkHeroBase.h"
#include "input/CKInput.h"
#include "input/CKVibrationData.h"
#include "levelobjects/CKGrpLevelManager.h"
#include "levelobjects/CKHkWeatherCenter.h"
#include "render/CColorizedScreenFx.h"
#include "render/CGeometry.h"
#include "render/CMaterial.h"
#include "render/CSGRootNode.h"

#include <algorithm>

static const CKClassDescriptor<CKQ4HeroTwisterCpnt> s_Descriptor;

// Whoever has left the fight may not exist any more.
static bool IsInPlay(const CKHkEnemyBase* a_pEnemy)
{
    const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get();
    return pEnemies && std::ranges::find(pEnemies->GetActiveEnemies(), a_pEnemy) != pEnemies->GetActiveEnemies().end();
}

static CKHeroAccess* GetHolder()
{
    const auto* pHeroes = CKGrpHeroBase::Get();
    return pHeroes ? pHeroes->GetHero(0) : nullptr;
}

void CKQ4HeroTwisterCpnt::Range::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fMinimum, m_fMaximum);
}

void CKQ4HeroTwisterCpnt::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pFunnelNode, m_pBaseNode, m_ui32Levels, m_pBoltFx, m_pArcFx, m_pBodyFx, m_apParticleNodes,
                 m_pEndBurstNode, m_vParticleOffset, m_vArcOffset, m_fArcPeriod, m_fDuration, m_fWobbleRadius, m_fSpare,
                 m_MoveSpeed, m_TurnRate, m_SpinSpeed, m_Width, m_fWidthRate, m_vMinScroll, m_vMaxScroll, m_pQuake,
                 m_ui8PressesPerLevel, m_OrbitSpeed);
    a_rIo.Counted<u32>(m_afLevelWindows);
    a_rIo.Fields(m_ui8CatchCapacity, m_vProfileBottom, m_vProfileTop, m_CatchRadius, m_RiseSpeed, m_fAttraction,
                 m_fCreditPeriod, m_ui32CreditAmount, m_ui8WeatherPreset, m_fRingScaleRate, m_pRingNode, m_fRingTilt,
                 m_fRingTiltSpeed, m_EndEvents, m_StartEvents, m_pSoundList, m_ui8OverlayMode, m_OverlayColour,
                 m_pVibration, m_pHdrFx, m_pOverlayFx);
}

// --- As the leading hero calls it

void CKQ4HeroTwisterCpnt::StartSpin(const CKVector3& a_vPosition)
{
    constexpr f32 k_fWeatherTime = 1.05f;
    m_fElapsed = 0.0f;
    if (m_pFunnelNode)
        m_pFunnelNode->SetPosition(a_vPosition);
    PlaySound(k_StartSound);
    if (CKHkWeatherCenter* pWeather = CKGrpLevelManager::FindWeatherCenter())
        pWeather->RequestPreset(m_ui8WeatherPreset, k_fWeatherTime, *this);
    if (m_pVibration)
    {
        m_pVibration->m_pOwner = this;
        Pages().m_pInput->StartVibration(*m_pVibration);
    }
    if (m_pOverlayFx)
    {
        m_pOverlayFx->Start(m_OverlayColour, static_cast<CDrawMode>(m_ui8OverlayMode & 3),
                            CColorizedScreenFx::Layer::UnderEffects, CColorizedScreenFx::Fade::None, m_OverlayColour,
                            1.0f, 1.0f);
        m_pOverlayFx->SetOn(true);
    }
    if (m_pHdrFx)
        m_pHdrFx->Push(*this);
}

void CKQ4HeroTwisterCpnt::BeginSpin(const CKVector3& a_vPosition, const CKVector3& a_vDirection)
{
    m_pBolt = nullptr;
    if (!m_pFunnelNode || !m_pBaseNode)
        return;
    m_vFunnel = a_vPosition;
    m_vTravel = a_vDirection;
    m_fSpinAngle = m_fOrbitAngle = 0.0f;
    m_ui32Presses = 0;
    m_fPressTimer = m_fCreditTimer = m_fArcTimer = 0.0f;
    m_pChased = nullptr;
    m_aCaught.clear();
    m_aCaught.reserve(m_ui8CatchCapacity);
    m_WidthNow = {m_Width.m_fMinimum, m_fWidthRate, m_Width.m_fMinimum};
    m_RingScale = {m_CatchRadius.m_fMinimum, m_fRingScaleRate, m_CatchRadius.m_fMinimum};
    m_fRingAngle = 0.0f;
    m_fRingTurn = 1.0f;
    SetLevel(1);
    Turn(a_vPosition, 0.0f);
    Show();
    if (m_pQuake)
        m_pQuake->Launch();
}

CKVector3 CKQ4HeroTwisterCpnt::SteerSpin(const CKVector3& a_vInput, const CKVector3& a_vPosition)
{
    if (m_ui32Level == 0)
        return {};
    const f32 time = CKHkHeroBase::GetFrameTime();
    const CKVector3 vMove = Travel(a_vInput, a_vPosition, time);
    Turn(a_vPosition, time);
    Catch(a_vPosition);
    CreditZone(time);
    LiftCaught(a_vPosition, time);
    StrikeBolt();
    StrikeArc(time);
    TiltRing(time);
    return vMove;
}

void CKQ4HeroTwisterCpnt::EndSpin()
{
    constexpr f32 k_fWeatherTime = 0.5f;
    if (m_ui32Level != 0)
        Hide();
    for (u32 i = 0; i < k_SoundCount; ++i)
        if (CKSound* pSound = GetListItem(m_pSoundList, i); pSound && pSound->m_ui32Flags & CKSound::k_Loop)
            pSound->Stop(false);
    if (m_pOverlayFx)
        m_pOverlayFx->SetOn(false);
    if (m_pHdrFx)
        m_pHdrFx->Remove(*this);
    if (CKHkWeatherCenter* pWeather = CKGrpLevelManager::FindWeatherCenter())
        pWeather->ReleasePreset(m_ui8WeatherPreset, k_fWeatherTime, *this);
    if (m_pVibration)
        Pages().m_pInput->StopVibration(this, m_pVibration->m_ui8Key);
}

// --- Levels

u32 CKQ4HeroTwisterCpnt::GetLevelCount() const
{
    constexpr u32 k_ui32Most = 31;
    return std::max(m_ui32Levels & k_ui32Most, 1u);
}

f32 CKQ4HeroTwisterCpnt::GetShare() const
{
    return static_cast<f32>(m_ui32Level - 1) / static_cast<f32>(GetLevelCount() + 1);
}

f32 CKQ4HeroTwisterCpnt::GetNow(const Range& a_rRange) const
{
    return std::lerp(a_rRange.m_fMinimum, a_rRange.m_fMaximum, GetShare());
}

void CKQ4HeroTwisterCpnt::SetLevel(u32 a_ui32Level)
{
    m_ui32Level = a_ui32Level;
    m_WidthNow.target = GetNow(m_Width);
    m_RingScale.target = GetNow(m_CatchRadius);
}

// Each press counts as long as the next one follows in time. Without any, it sinks level by level.
void CKQ4HeroTwisterCpnt::UpdateSpin(bool a_bBoost)
{
    if (m_ui32Level == 0)
        return;
    const f32 window = m_ui32Level <= m_afLevelWindows.size() ? m_afLevelWindows[m_ui32Level - 1] : 0.0f;
    m_fPressTimer += CKHkHeroBase::GetFrameTime();
    if (m_fPressTimer >= window)
    {
        m_ui32Presses = 0;
        m_fPressTimer = 0.0f;
    }
    else if (a_bBoost)
    {
        ++m_ui32Presses;
        m_fPressTimer = 0.0f;
    }

    const bool bAtTop = IsFullyGrown();
    if (m_ui32Presses > m_ui8PressesPerLevel && !bAtTop)
    {
        SetLevel(m_ui32Level + 1);
        m_ui32Presses = 1;
        if (IsFullyGrown())
            m_pBaseNode->SetHidden(false);
    }
    else if (m_ui32Presses == 0 && m_ui32Level > 1)
    {
        SetLevel(m_ui32Level - 1);
        m_ui32Presses = m_ui8PressesPerLevel;
        if (bAtTop)
            m_pBaseNode->SetHidden(true);
    }
}

// --- What is seen and heard of it

void CKQ4HeroTwisterCpnt::PlaySound(Sound a_eSound)
{
    CKSound* pSound = GetListItem(m_pSoundList, a_eSound);
    if (!pSound)
        return;
    pSound->AttachToNode(m_pFunnelNode);
    pSound->SetLoop(a_eSound == k_LoopSound);
    pSound->SetPitch(1.0f);
    pSound->Play();
}

void CKQ4HeroTwisterCpnt::Show()
{
    m_pFunnelNode->SetHidden(false);
    m_pBaseNode->SetHidden(false);
    const auto show = [this](CParticlesNodeFx* a_pParticles, const CKVector3* a_pPlace = nullptr)
    {
        if (!a_pParticles)
            return;
        m_pFunnelNode->AddChild(*a_pParticles);
        if (a_pPlace)
            a_pParticles->SetPosition(*a_pPlace);
        a_pParticles->SetHidden(false);
        a_pParticles->SetEmitting(true);
    };
    const CKVector3 vFoot;
    show(m_apParticleNodes[0]);
    show(m_apParticleNodes[1], &m_vParticleOffset);
    show(m_apParticleNodes[2], &vFoot);
    show(m_pEndBurstNode, &vFoot); // the last one has left it where it ended
    if (m_pRingNode)
    {
        m_pFunnelNode->AddChild(*m_pRingNode);
        m_pRingNode->SetHidden(false);
        TiltRing(0.0f);
    }
    m_pBody = Pages().m_pSrvFx->Take(m_pBodyFx, this);
    if (m_pBody)
        m_pBody->Show();
    PlaySound(k_ShowSound);
    PlaySound(k_LoopSound);
    m_StartEvents.Send(this);
}

void CKQ4HeroTwisterCpnt::Hide()
{
    m_ui32Level = 0;
    m_pFunnelNode->SetHidden(true);
    m_pBaseNode->SetHidden(true);
    for (CParticlesNodeFx* pParticles : m_apParticleNodes)
        if (pParticles)
        {
            pParticles->SetEmitting(false);
            pParticles->SetHidden(true);
        }
    if (m_pEndBurstNode) // where the funnel was
    {
        Pages().m_pSceneRoot->AddChild(*m_pEndBurstNode);
        m_pEndBurstNode->SetPosition(m_vFunnel);
        m_pEndBurstNode->StartBurst();
    }
    if (m_pBody && m_pBodyFx->IsSingleInstance())
        m_pBody->Stop();
    else if (m_pBody)
        m_pBody->ReleaseAndStop(this);
    if (m_pBolt)
        m_pBolt->ReleaseAndStop(this);
    m_pBody = m_pBolt = nullptr;
    PlaySound(k_EndSound);

    for (const Caught& rCaught : m_aCaught)
        if (IsInPlay(rCaught.m_pEnemy))
            rCaught.m_pEnemy->EnterReleasedState();
    m_aCaught.clear();
    m_EndEvents.Send(this);
}

static void ScrollTexture(const CNode& a_rNode, const CKVector2& a_vStep)
{
    const CGeometry* pGeometry = a_rNode.m_pFirstGeometry;
    CKMatrix* pTransform =
        pGeometry && pGeometry->m_pMaterial ? pGeometry->m_pMaterial->GetUVTransformMatrix() : nullptr;
    if (pTransform)
        SetMatrixPosition(*pTransform, {std::fmod(pTransform->position.x + a_vStep.x, 1.0f),
                                        std::fmod(pTransform->position.y + a_vStep.y, 1.0f), 0.0f});
}

// The funnel circles round the leader.
void CKQ4HeroTwisterCpnt::Turn(const CKVector3& a_vPosition, f32 a_fTime)
{
    m_fSpinAngle = std::fmod(m_fSpinAngle + a_fTime * GetNow(m_SpinSpeed), 360.0f);
    m_fOrbitAngle = WrapAnglePositive(m_fOrbitAngle + a_fTime * GetNow(m_OrbitSpeed));
    m_vFunnel = a_vPosition + CKVector3{std::sin(m_fOrbitAngle), 0.0f, std::cos(m_fOrbitAngle)} * m_fWobbleRadius;

    const f32 width = ApproachValue(m_WidthNow, a_fTime);
    CKMatrix place;
    MakeAxisRotation(place, k_AxisY, m_fSpinAngle * k_fDegreesToRadians);
    ScaleMatrixAxesXYZ(place, width, 1.0f, width);
    SetMatrixPosition(place, m_vFunnel);
    m_pFunnelNode->SetModellingMatrix(place);
    SetMatrixPosition(place, a_vPosition);
    m_pBaseNode->SetModellingMatrix(place);

    const CKVector2 vScroll = (m_vMinScroll + (m_vMaxScroll - m_vMinScroll) * GetShare()) * a_fTime;
    ScrollTexture(*m_pFunnelNode, vScroll);
    ScrollTexture(*m_pBaseNode, vScroll);
}

// It shows how far the whirlwind reaches, however wide the funnel is.
void CKQ4HeroTwisterCpnt::TiltRing(f32 a_fTime)
{
    if (!m_pRingNode)
        return;
    m_fRingAngle += m_fRingTurn * m_fRingTiltSpeed * a_fTime;
    if (m_fRingAngle > m_fRingTilt)
        m_fRingTurn = -1.0f;
    else if (m_fRingAngle < 0.0f)
        m_fRingTurn = 1.0f;
    const f32 radius = ApproachValue(m_RingScale, a_fTime);
    const f32 width = m_WidthNow.current > 0.0f ? m_WidthNow.current : 1.0f;
    CKMatrix place;
    MakeAxisRotation(place, k_AxisX, m_fRingAngle * k_fDegreesToRadians);
    ScaleMatrixAxes(place, radius / width);
    m_pRingNode->SetModellingMatrix(place);
}

// From the ground up, out of the picture.
void CKQ4HeroTwisterCpnt::StrikeBolt()
{
    constexpr f32 k_fHighest = 40.0f;
    CKVector3 vWay = m_vBoltEnd - m_vFunnel;
    const bool bBegins = !m_pBolt;
    if (bBegins)
    {
        m_pBolt = Pages().m_pSrvFx->Take<CKElectricArcNodeFx>(m_pBoltFx, this);
        vWay = {RandSpread(), 1.0f, RandSpread()};
    }
    if (!m_pBolt)
        return;
    NormalizeVector3(vWay);
    const CKFrustumPlane& rTop = Pages().m_pSrvCamera->m_aPlanes[CKSrvCamera::k_TopPlane];
    const f32 slope = DotVector3(vWay, rTop.m_vNormal);
    const f32 distance = std::abs(slope) > 1e-6f ? -rTop.GetDistance(m_vFunnel) / slope : 0.0f;
    m_vBoltEnd = m_vFunnel + vWay * (std::clamp(distance, 0.0f, k_fHighest) + 1.0f);
    m_pBolt->SetEndPoints(m_vFunnel, m_vBoltEnd, this);
    if (bBegins)
        PlaySound(k_BoltSound);
    else if (m_pBolt->IsIdle())
    {
        m_pBolt->Release(this);
        m_pBolt = nullptr;
    }
}

void CKQ4HeroTwisterCpnt::StrikeArc(f32 a_fTime)
{
    m_fArcTimer += a_fTime;
    if (m_fArcTimer <= m_fArcPeriod)
        return;
    m_fArcTimer = 0.0f;
    auto* pArc = Pages().m_pSrvFx->Take<CKElectricArcNodeFx>(m_pArcFx, this);
    if (!pArc)
        return;
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    const f32 side = RandFraction() < 0.5f ? 1.0f : -1.0f;
    const CKVector3 vWay =
        rCamera.m_vRight * side + rCamera.m_vAt * RandFraction() - rCamera.m_vUp * (0.5f * RandFraction());
    const CKVector3 vStart = m_vFunnel + m_vArcOffset;
    pArc->SetEndPoints(vStart, vStart + vWay * ((m_WidthNow.current + 1.0f) * RandFraction()), this);
    pArc->Release(this);
}

// --- Enemies

// Towards the stick, and to the nearest enemy: the nearer he is, the more.
CKVector3 CKQ4HeroTwisterCpnt::Travel(const CKVector3& a_vInput, const CKVector3& a_vPosition, f32 a_fTime)
{
    ChooseChased(a_vPosition);
    CKVector3 vWanted = a_vInput;
    if (m_pChased)
    {
        CKVector3 vPull = FlattenXZ(m_pChased->m_pNode->GetWorldPosition() - a_vPosition);
        if (const f32 distance = NormalizeVector3(vPull); distance > 0.0f)
            vWanted += vPull * (m_fAttraction / distance);
    }
    NormalizeVector3(vWanted);
    m_vTravel = MoveTowards(m_vTravel, vWanted, a_fTime * GetNow(m_TurnRate));
    return m_vTravel * (a_fTime * GetNow(m_MoveSpeed));
}

void CKQ4HeroTwisterCpnt::ChooseChased(const CKVector3& a_vPosition)
{
    if (IsInPlay(m_pChased))
        return;
    m_pChased = nullptr;
    const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get();
    f32 nearest = std::numeric_limits<f32>::max();
    for (const CKHkEnemyBase* pActive : pEnemies ? pEnemies->GetActiveEnemies() : std::span<CKHkEnemyBase* const>())
    {
        const auto* pEnemy = CastTo<CKHkQ4Enemy>(pActive);
        if (!pEnemy || !pEnemy->m_pNode || IsCaught(*pEnemy))
            continue;
        if (const f32 distance = DistanceVector3(pEnemy->m_pNode->GetWorldPosition(), a_vPosition); distance < nearest)
        {
            nearest = distance;
            m_pChased = pEnemy;
        }
    }
}

bool CKQ4HeroTwisterCpnt::IsCaught(const CKHkQ4Enemy& a_rEnemy) const
{
    return std::ranges::find(m_aCaught, &a_rEnemy, &Caught::m_pEnemy) != m_aCaught.end();
}

// The first hero holds them all.
void CKQ4HeroTwisterCpnt::Catch(const CKVector3& a_vPosition)
{
    constexpr u32 k_ui32Whirled = 2;
    const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get();
    CKHeroAccess* pHolder = GetHolder();
    if (!pEnemies || !pHolder)
        return;
    for (CKHkEnemyBase* pActive : pEnemies->GetActiveEnemies())
    {
        auto* pEnemy = CastTo<CKHkQ4Enemy>(pActive);
        if (m_aCaught.size() >= m_ui8CatchCapacity)
            return;
        if (!pEnemy || !pEnemy->m_pNode || IsCaught(*pEnemy) || !pEnemy->IsTargetable())
            continue;
        const CKVector3 vPlace = pEnemy->m_pNode->GetWorldPosition();
        if (DistanceVector3(vPlace, a_vPosition) > GetNow(m_CatchRadius) || pEnemy->SetHolder(*pHolder) != pHolder)
            continue;
        m_aCaught.push_back({pEnemy, vPlace.y, DistanceXZ(vPlace, m_vFunnel)});
        pEnemy->SetHeldAnimationDriven(true);
        pEnemy->PlayListAnimation(pEnemy->GetAnimationIndex(k_ui32Whirled), 0, 0.0f, 0.0f);
        pEnemy->OnLiftedByHolder(*pHolder);
        if (pEnemy == m_pChased)
            m_pChased = nullptr;
    }
}

void CKQ4HeroTwisterCpnt::CreditZone(f32 a_fTime)
{
    m_fCreditTimer += a_fTime;
    if (m_fCreditTimer <= m_fCreditPeriod)
        return;
    m_fCreditTimer = 0.0f;
    if (auto* pEnemies = CastTo<CKGrpQ4Enemy>(CKGrpEnemyBase::Get()))
        pEnemies->AddZoneHits(m_ui32CreditAmount / GetLevelCount() * m_ui32Level);
}

// Along the wall of the funnel, and out at its top.
void CKQ4HeroTwisterCpnt::LiftCaught(const CKVector3& a_vPosition, f32 a_fTime)
{
    const f32 step = a_fTime * GetNow(m_RiseSpeed);
    const f32 range = m_vProfileTop.y - m_vProfileBottom.y;
    const CKVector3 vOut = {std::sin(m_fOrbitAngle), 0.0f, std::cos(m_fOrbitAngle)};
    for (Caught& rCaught : m_aCaught)
    {
        CKHkQ4Enemy* pEnemy = rCaught.m_pEnemy;
        rCaught.m_fHeight += step;
        const f32 height = rCaught.m_fHeight - m_vFunnel.y;
        const bool bStays = IsInPlay(pEnemy) && pEnemy->m_pHolder == GetHolder();
        if (!bStays || height > m_vProfileTop.y)
        {
            rCaught.m_pEnemy = nullptr;
            if (bStays)
                pEnemy->EnterReleasedState();
            continue;
        }
        const f32 share = range != 0.0f ? (height - m_vProfileBottom.y) / range : 0.0f;
        const f32 wall = m_vProfileBottom.x + (m_vProfileTop.x - m_vProfileBottom.x) * share;
        rCaught.m_fRadius = MoveTowards(rCaught.m_fRadius, std::abs(wall), step);
        CKVector3 vPlace = a_vPosition + vOut * rCaught.m_fRadius;
        vPlace.y = rCaught.m_fHeight;
        pEnemy->m_pNode->SetPosition(vPlace);
        pEnemy->AdvanceHeldAnimation(a_fTime);
    }
    std::erase_if(m_aCaught, [](const Caught& a_rCaught) { return !a_rCaught.m_pEnemy; });
}
