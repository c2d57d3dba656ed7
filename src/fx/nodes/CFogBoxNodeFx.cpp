#include "fx/nodes/CFogBoxNodeFx.h"

#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "fx/Chance.h"
#include "render/CParticleGeometry.h"
#include "render/CRenderList.h"
#include "render/CViewManager.h"
#include "render/TextureIo.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CFogBoxNodeFx> s_Descriptor;

namespace
{
constexpr u32 k_ui32MostTones = 8;
constexpr u32 k_ui32MostCorners = 72;

template <class List>
void Limit(CKBodyIo& a_rIo, List& a_rList, std::size_t a_Most)
{
    if (a_rList.size() <= a_Most)
        return;
    a_rIo.MarkDamaged("has a longer list than there can be");
    a_rList.resize(a_Most);
}

CFogBoxNodeFx::Channels PickColour(const CFogBoxNodeFx::Tone& a_rTone)
{
    const f32 share = RandFraction();
    const auto mix = [share](u8 a_ui8A, u8 a_ui8B) { return std::lerp(f32(a_ui8A), f32(a_ui8B), share); };
    const CKColour a = a_rTone.m_ColourA;
    const CKColour b = a_rTone.m_ColourB;
    return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)};
}

f32 GetDistance(const CFogBoxNodeFx::Channels& a_rA, const CFogBoxNodeFx::Channels& a_rB)
{
    f32 sum = 0.0f;
    for (std::size_t i = 0; i < a_rA.size(); ++i)
        sum += (a_rA[i] - a_rB[i]) * (a_rA[i] - a_rB[i]);
    return std::sqrt(sum);
}

CKColour ToColour(const CFogBoxNodeFx::Channels& a_rChannels)
{
    return {u8(a_rChannels[0]), u8(a_rChannels[1]), u8(a_rChannels[2]), u8(a_rChannels[3])};
}
} // namespace

void CFogBoxNodeFx::Unload()
{
    m_aBoxes.clear();
    m_ui32ActiveBoxes = 0;
    m_aParticles.clear();
    m_aSprites.clear();
    m_aui8Alphas.clear();
    m_pTexture = nullptr;
    Super::Unload();
}

void CFogBoxNodeFx::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui32ActiveBoxes);
    a_rIo.CountedRecords<u32>(m_aBoxes, [](CKBodyIo& a_rIo, Box& a_rBox) { a_rIo.Fields(a_rBox.m_Matrix); });
    m_ui32ActiveBoxes = std::min(m_ui32ActiveBoxes, u32(m_aBoxes.size()));
    u32 particles = u32(m_aParticles.size());
    if (!a_rIo.IsReading()) // one for every particle of every box that is there
        m_aui8Alphas.resize(std::max<std::size_t>(m_aui8Alphas.size(), m_ui32ActiveBoxes * particles), 255);
    u32 alphas = u32(m_aui8Alphas.size());
    a_rIo.Fields(m_pTexture, m_eMotion, m_eDrawMode, m_aui8Grid, particles, alphas);
    a_rIo.Unused<u32>();
    TransferLook(a_rIo);
    TransferParticles(a_rIo, particles);
    f32 radius = LengthVector3(m_vHalf) + 0.5f * std::hypot(m_vSize.x, m_vSize.y); // each box has its own
    a_rIo.Fields(m_vSize, radius, m_fNear, m_fNearRange, m_ui8NearExponent);
    a_rIo.Elements(m_aui8Alphas, alphas);
}

void CFogBoxNodeFx::TransferLook(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_vHalf, m_fFrameInterval);
    u32 corners = u32(m_avCorners.size());
    a_rIo.Fields(corners);
    a_rIo.Elements(m_avCorners, corners);
    m_aui8Frames.resize(m_avCorners.size() / 2);
    a_rIo.Elements(m_aui8Frames, u32(m_aui8Frames.size()));
    a_rIo.Fields(m_ui8Columns, m_ui8Rows);
    u32 tones = u32(m_aTones.size());
    a_rIo.Fields(tones);
    a_rIo.CountedRecords<u32>(
        m_aTones, [](CKBodyIo& a_rIo, Tone& a_rTone)
        { a_rIo.Fields(a_rTone.m_fSeconds, a_rTone.m_fSecondsVariation, a_rTone.m_ColourA, a_rTone.m_ColourB); });
    if (!a_rIo.IsReading())
        return;
    Limit(a_rIo, m_avCorners, k_ui32MostCorners);
    Limit(a_rIo, m_aTones, std::min(tones, k_ui32MostTones));
}

void CFogBoxNodeFx::TransferParticles(CKBodyIo& a_rIo, u32 a_ui32Count)
{
    if (m_eMotion != Motion::Ring)
        a_rIo.Records(m_aParticles, a_ui32Count,
                      [](CKBodyIo& a_rIo, Particle& a_rParticle)
                      {
                          CKSmoothedPoint& rMotion = a_rParticle.m_Motion;
                          a_rIo.Fields(rMotion.target, rMotion.current, rMotion.speed);
                      });
    a_rIo.Fields(m_fSpeed, m_fSpeedVariation, m_fRotationSpeed, m_fRotationSpeedVariation, m_fRotation,
                 m_fRotationVariation);
    if (m_eMotion == Motion::Ring)
    {
        a_rIo.Records(m_aParticles, a_ui32Count,
                      [](CKBodyIo& a_rIo, Particle& a_rParticle) { a_rIo.Fields(a_rParticle.m_fPhase); });
        for (Particle& rParticle : m_aParticles)
            a_rIo.Fields(rParticle.m_fTurnSpeed);
    }
    a_rIo.Fields(m_fGridJitter, m_fReserved, m_fSpin, m_fIntensityOn, m_Intensity.target, m_Intensity.speed,
                 m_Intensity.current, m_fSway, m_fSwayVariation, m_fSwayFrequency, m_fSwayFrequencyVariation);
}

void CFogBoxNodeFx::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext != CKLoadContext::Level)
        return;
    if (m_ui32Flags & k_StartsEmpty)
        m_ui32ActiveBoxes = 0;
    m_aSprites.resize(m_aParticles.size());
    for (u32 i = 0; i < m_aParticles.size(); ++i)
    {
        Place(i);
        Colour(i);
    }
    ScatterParticles(true, 0);
    gfx::ParticleTank* pTank = CParticleGeometry::FindTank(this, gfx::ParticleTank::k_Positions);
    if (!pTank)
        return;
    m_pFirstGeometry->SetDrawMode(m_eDrawMode);
    pTank->m_ui32Active = 0;
    pTank->m_vSize = m_vSize;
    pTank->SetUvRect({0.0f, 0.0f, 1.0f, 1.0f});
    if (m_pTexture)
        pTank->m_pMaterial->m_pTexture = m_pTexture;
}

CKVector3 CFogBoxNodeFx::PickPoint(f32 a_fLength) const
{
    return RandAround(CKVector3(), {m_vHalf.x, m_vHalf.y, m_vHalf.z * a_fLength});
}

f32 CFogBoxNodeFx::PickSpeed() const
{
    return std::max(RandAround(m_fSpeed, m_fSpeedVariation), 0.0f);
}

void CFogBoxNodeFx::Place(u32 a_ui32Particle)
{
    Particle& rParticle = m_aParticles[a_ui32Particle];
    CKSmoothedPoint& rMotion = rParticle.m_Motion;
    rParticle.m_fRotation = RandAround(m_fRotation, m_fRotationVariation);
    rParticle.m_fRotationSpeed = RandAround(m_fRotationSpeed, m_fRotationSpeedVariation);
    switch (m_eMotion)
    {
    case Motion::Drift:
    case Motion::Rise:
        rMotion.current = rMotion.target = PickPoint();
        rMotion.speed = PickSpeed();
        break;
    case Motion::Ring:
        rParticle.m_fPhase = 2.0f * k_fPi * f32(a_ui32Particle) / f32(m_aParticles.size());
        rParticle.m_fTurnSpeed = RandAround(m_fSpeed, m_fSpeedVariation);
        break;
    case Motion::Grid:
        PlaceOnGrid(a_ui32Particle);
        rMotion.speed = PickSpeed();
        break;
    default: // where the file has them
        break;
    }
}

void CFogBoxNodeFx::PlaceOnGrid(u32 a_ui32Particle)
{
    Particle& rParticle = m_aParticles[a_ui32Particle];
    u32 rest = a_ui32Particle;
    const auto pick = [&rest](u8 a_ui8Count, f32 a_fHalf)
    {
        const u32 count = std::max<u32>(a_ui8Count, 1);
        const u32 place = rest % count;
        rest /= count;
        return count > 1 ? a_fHalf * (2.0f * f32(place) / f32(count - 1) - 1.0f) : 0.0f;
    };
    rParticle.m_vHome.x = pick(m_aui8Grid[0], m_vHalf.x);
    rParticle.m_vHome.y = pick(m_aui8Grid[1], m_vHalf.y);
    rParticle.m_vHome.z = pick(m_aui8Grid[2], m_vHalf.z);
    rParticle.m_Motion.current = rParticle.m_Motion.target = rParticle.m_vHome;
}

void CFogBoxNodeFx::Colour(u32 a_ui32Particle)
{
    Particle& rParticle = m_aParticles[a_ui32Particle];
    rParticle.m_afColour = {255.0f, 255.0f, 255.0f, 255.0f};
    if (!m_aTones.empty())
    {
        rParticle.m_ui32Tone = a_ui32Particle % u32(m_aTones.size());
        rParticle.m_afColour = PickColour(m_aTones[rParticle.m_ui32Tone]);
        if (m_eMotion == Motion::Still)
            ColourByHeight(rParticle);
    }
    if (m_eMotion == Motion::Still && a_ui32Particle < m_aui8Alphas.size())
        rParticle.m_afColour[3] = m_aui8Alphas[a_ui32Particle];
    rParticle.m_afTargetColour = rParticle.m_afColour;
}

void CFogBoxNodeFx::ColourByHeight(Particle& a_rParticle) const
{
    const f32 half = std::max(m_vHalf.y, 0.001f);
    const f32 share = (a_rParticle.m_Motion.current.y + half) / half * 0.5f;
    const f32 height = std::min(std::max(0.0f, share), 1.0f); // 0 also for what is no number
    const f32 tone = height * f32(m_aTones.size() - 1);
    const CKColour low = m_aTones[u32(tone)].m_ColourA;
    const CKColour high = m_aTones[std::min(std::size_t(tone) + 1, m_aTones.size() - 1)].m_ColourA;
    const f32 part = tone - std::floor(tone);
    a_rParticle.m_afColour = {std::lerp(f32(low.r), f32(high.r), part), std::lerp(f32(low.g), f32(high.g), part),
                              std::lerp(f32(low.b), f32(high.b), part), std::lerp(f32(low.a), f32(high.a), part)};
}

i32 CFogBoxNodeFx::HandleMessage(u16 a_ui16Message, const CKMessagePayload&)
{
    if (a_ui16Message != k_MsgShow && a_ui16Message != k_MsgFade)
        return k_NotHandled;
    m_Intensity.target = a_ui16Message == k_MsgShow ? m_fIntensityOn : 0.0f;
    m_Intensity.speed = 1.0f;
    return k_Handled;
}

CFogBoxNodeFx::Box* CFogBoxNodeFx::FindBox(const CKBaseObject* a_pOwner)
{
    const auto aBoxes = std::span(m_aBoxes).first(m_ui32ActiveBoxes);
    const auto box = std::ranges::find(aBoxes, a_pOwner, &Box::m_pOwner);
    return a_pOwner && box != aBoxes.end() ? &*box : nullptr;
}

bool CFogBoxNodeFx::PlaceBox(const CKBaseObject* a_pOwner, const CKMatrix& a_rMatrix, f32 a_fLength)
{
    if (Box* pBox = FindBox(a_pOwner))
    {
        pBox->m_Matrix = a_rMatrix;
        pBox->m_fLength = a_fLength;
        return true;
    }
    if (m_ui32ActiveBoxes >= m_aBoxes.size())
        return false;
    m_aBoxes[m_ui32ActiveBoxes] = {.m_Matrix = a_rMatrix, .m_pOwner = a_pOwner, .m_fLength = a_fLength};
    ScatterParticles(true, m_ui32ActiveBoxes++);
    return true;
}

void CFogBoxNodeFx::RemoveBox(const CKBaseObject* a_pOwner)
{
    Box* pBox = FindBox(a_pOwner);
    if (!pBox)
        return;
    Box& rLast = m_aBoxes[--m_ui32ActiveBoxes];
    *pBox = rLast;
    rLast.m_pOwner = nullptr;
}

void CFogBoxNodeFx::ScatterParticles(bool a_bOn, u32 a_ui32Box)
{
    if (!a_bOn || m_eMotion != Motion::Drift || !(m_ui32Flags & k_Beam) || a_ui32Box >= m_aBoxes.size())
        return;
    const Box& rBox = m_aBoxes[a_ui32Box];
    for (Particle& rParticle : m_aParticles)
        rParticle.m_Motion.current = rParticle.m_Motion.target =
            TransformPoint(rBox.m_Matrix, PickPoint(rBox.m_fLength));
}

void CFogBoxNodeFx::QueueForRender(const CRenderView& a_rView)
{
    if (IsHidden())
        return;
    m_fTimeStep = 0.0f;
    if (a_rView.m_rTimer.IsRunning())
        m_fTimeStep = a_rView.m_rTimer.FrameTime();
    else if (m_ui32Flags & k_RunsWhilePaused)
        m_fTimeStep = a_rView.m_rTimer.m_afFrameTime[CKTimer::k_RealTime];
    m_fClock += m_fTimeStep;
    if (m_eMotion == Motion::Rise)
        ApproachValue(m_Intensity, m_fTimeStep);

    using Tank = gfx::ParticleTank;
    if (Tank* pTank = CParticleGeometry::FindTank(this, Tank::k_Positions | Tank::k_Colours))
    {
        pTank->m_ui32Active = WriteBoxes(*pTank, a_rView);
        if (pTank->m_ui32Active != 0)
        {
            ShowNextFrame(*pTank);
            static_cast<CParticleGeometry*>(m_pFirstGeometry)->ComputeBounds();
            m_Frame.m_bObjectsDirty = true;
            if (DrawGeometries(a_rView))
                Stamp();
        }
    }
    QueueChildren(a_rView);
}

bool CFogBoxNodeFx::IsInView(Box& a_rBox, const CRenderView& a_rView) const
{
    const CKVector3 vHalf = {m_vHalf.x, m_vHalf.y, m_vHalf.z * a_rBox.m_fLength};
    const f32 radius = LengthVector3(vHalf) + 0.5f * std::hypot(m_vSize.x, m_vSize.y);
    CKVector3 vCentre = a_rBox.m_Matrix.position;
    if (m_ui32Flags & k_BoxesOnNode)
        vCentre = TransformPoint(GetWorldMatrix(), vCentre);
    a_rBox.m_fDistance = DistanceVector3(vCentre, Pages().m_pViewManager->m_pCameraNode->GetWorldPosition()) - radius;
    return a_rView.m_Frustum.Test({vCentre, radius}) != gfx::Overlap::Outside;
}

u32 CFogBoxNodeFx::WriteBoxes(gfx::ParticleTank& a_rTank, const CRenderView& a_rView)
{
    u32 count = 0;
    const Box* pSimulated = nullptr;
    for (Box& rBox : std::span(m_aBoxes).first(m_ui32ActiveBoxes))
    {
        if (!IsInView(rBox, a_rView))
            continue;
        if (!pSimulated)
        {
            Simulate(rBox);
            pSimulated = &rBox;
        }
        count = WriteBox(a_rTank, count, rBox, GetSpace(rBox, *pSimulated));
    }
    return count;
}

// From what the sprites stand in to the world.
CKMatrix CFogBoxNodeFx::GetSpace(const Box& a_rBox, const Box& a_rSimulated) const
{
    CKMatrix space;
    if (m_eMotion != Motion::Drift || !(m_ui32Flags & k_Beam))
        space = a_rBox.m_Matrix;
    else if (&a_rBox != &a_rSimulated)
    {
        InvertMatrix(space, a_rSimulated.m_Matrix);
        ConcatMatrixAfter(space, a_rBox.m_Matrix);
    }
    if (m_ui32Flags & k_BoxesOnNode)
        ConcatMatrixAfter(space, GetWorldMatrix());
    return space;
}

// Answers how many the tank has now.
u32 CFogBoxNodeFx::WriteBox(gfx::ParticleTank& a_rTank, u32 a_ui32First, const Box& a_rBox, const CKMatrix& a_rSpace)
{
    constexpr u8 k_ui8Unseen = 10;
    const CKVector3 vEye = Pages().m_pViewManager->m_pCameraNode->GetWorldPosition();
    const bool fades = (m_ui32Flags & k_FadesNear) && a_rBox.m_fDistance < m_fNear + m_fNearRange;
    for (Sprite& rSprite : m_aSprites)
        rSprite.m_fDistance = DistanceVector3(TransformPoint(a_rSpace, rSprite.m_vPoint), vEye);
    if (m_eMotion == Motion::Still)
        std::ranges::sort(m_aSprites, std::greater(), &Sprite::m_fDistance);
    u32 next = a_ui32First;
    for (const Sprite& rSprite : m_aSprites)
    {
        CKColour colour = rSprite.m_Colour;
        if (fades)
            colour.a = u8(f32(colour.a) * GetNearFade(rSprite.m_fDistance));
        if (next >= a_rTank.GetCapacity() || (fades && colour.a < k_ui8Unseen))
            continue;
        a_rTank.m_aPositions[next] = TransformPoint(a_rSpace, rSprite.m_vPoint);
        a_rTank.m_aColours[next] = colour;
        if (!a_rTank.m_afRotations.empty())
            a_rTank.m_afRotations[next] = rSprite.m_fRotation;
        ++next;
    }
    return next;
}

f32 CFogBoxNodeFx::GetNearFade(f32 a_fDistance) const
{
    const f32 beyond = a_fDistance - m_fNear;
    if (beyond <= 0.0f)
        return 0.0f;
    return beyond < m_fNearRange ? std::pow(beyond / m_fNearRange, f32(m_ui8NearExponent)) : 1.0f;
}

void CFogBoxNodeFx::ShowNextFrame(gfx::ParticleTank& a_rTank)
{
    const u32 frames = std::min(u32(m_ui8Columns) * m_ui8Rows, u32(m_aui8Frames.size()));
    if (!(m_ui32Flags & k_Animated) || frames == 0 || m_fNextFrameTime >= m_fClock)
        return;
    m_fNextFrameTime = m_fClock + m_fFrameInterval;
    m_ui32Frame = (m_ui32Frame + 1) % frames;
    const u32 corner = m_aui8Frames[m_ui32Frame];
    if (corner + 1 < m_avCorners.size())
        a_rTank.SetUvRect(
            {m_avCorners[corner].x, m_avCorners[corner].y, m_avCorners[corner + 1].x, m_avCorners[corner + 1].y});
}

void CFogBoxNodeFx::Simulate(Box& a_rBox)
{
    if (m_eMotion == Motion::Rise && m_fSpin != 0.0f)
        RotateMatrixAboutAt(a_rBox.m_Matrix, m_fSpin * m_fTimeStep);
    for (std::size_t i = 0; i < m_aSprites.size(); ++i)
    {
        Particle& rParticle = m_aParticles[i];
        Sprite& rSprite = m_aSprites[i];
        ChangeColour(rParticle);
        rSprite.m_Colour = ToColour(rParticle.m_afColour);
        Move(rParticle, a_rBox, rSprite);
        rParticle.m_fRotation += rParticle.m_fRotationSpeed * m_fTimeStep;
        rSprite.m_fRotation = m_ui32Flags & k_Rotates ? rParticle.m_fRotation * k_fDegreesToRadians : 0.0f;
    }
}

void CFogBoxNodeFx::ChangeColour(Particle& a_rParticle) const
{
    constexpr f32 k_fShortest = 0.001f;
    if (m_aTones.size() < 2 || m_eMotion == Motion::Still)
        return;
    f32 distance = GetDistance(a_rParticle.m_afColour, a_rParticle.m_afTargetColour);
    if (distance <= 0.0f)
    {
        const Tone& rTone = m_aTones[a_rParticle.m_ui32Tone];
        const f32 seconds = rTone.m_fSeconds * std::abs(RandAround(1.0f, rTone.m_fSecondsVariation));
        a_rParticle.m_ui32Tone = (a_rParticle.m_ui32Tone + 1) % u32(m_aTones.size());
        a_rParticle.m_afTargetColour = PickColour(m_aTones[a_rParticle.m_ui32Tone]);
        distance = GetDistance(a_rParticle.m_afColour, a_rParticle.m_afTargetColour);
        a_rParticle.m_fColourSpeed = distance / std::max(seconds, k_fShortest);
    }
    const f32 step = a_rParticle.m_fColourSpeed * m_fTimeStep;
    const f32 share = step < distance ? step / distance : 1.0f;
    for (std::size_t i = 0; i < a_rParticle.m_afColour.size(); ++i)
        a_rParticle.m_afColour[i] = share < 1.0f
                                        ? std::lerp(a_rParticle.m_afColour[i], a_rParticle.m_afTargetColour[i], share)
                                        : a_rParticle.m_afTargetColour[i];
}

bool CFogBoxNodeFx::Advance(Particle& a_rParticle) const
{
    return a_rParticle.m_Motion.Advance(m_fTimeStep) == a_rParticle.m_Motion.target;
}

void CFogBoxNodeFx::Move(Particle& a_rParticle, const Box& a_rBox, Sprite& a_rSprite)
{
    CKSmoothedPoint& rMotion = a_rParticle.m_Motion;
    switch (m_eMotion)
    {
    case Motion::Drift:
        if (m_ui32Flags & k_Beam)
            return MoveInBeam(a_rParticle, a_rBox, a_rSprite);
        if (Advance(a_rParticle))
            rMotion.target = PickPoint();
        break;
    case Motion::Ring:
    {
        const f32 angle = a_rParticle.m_fPhase + m_fClock * a_rParticle.m_fTurnSpeed;
        rMotion.current = {std::cos(angle) * m_vHalf.x, 0.0f, std::sin(angle) * m_vHalf.z};
        break;
    }
    case Motion::Grid:
        if (Advance(a_rParticle))
            rMotion.target = RandAround(a_rParticle.m_vHome, {m_fGridJitter, m_fGridJitter, m_fGridJitter});
        break;
    case Motion::Rise:
        return Rise(a_rParticle, a_rBox, a_rSprite);
    default:
        break;
    }
    a_rSprite.m_vPoint = rMotion.current;
}

// It thins out towards the ends and the sides. Whoever has left it enters again elsewhere.
void CFogBoxNodeFx::MoveInBeam(Particle& a_rParticle, const Box& a_rBox, Sprite& a_rSprite) const
{
    const f32 radius = std::max(m_vHalf.x, 0.001f);
    const f32 half = std::max(m_vHalf.z * a_rBox.m_fLength, 0.001f);
    CKSmoothedPoint& rMotion = a_rParticle.m_Motion;
    if (Advance(a_rParticle))
        rMotion.target = RandAround(rMotion.current, {radius, radius, radius});
    const CKVector3 vStart = TransformPoint(a_rBox.m_Matrix, {0, 0, -half});
    const CKVector3 vAxis = TransformPoint(a_rBox.m_Matrix, {0, 0, half}) - vStart;
    const f32 along = DotVector3(rMotion.current - vStart, vAxis) / std::max(DotVector3(vAxis, vAxis), 0.000001f);
    const f32 aside = DistanceVector3(rMotion.current, vStart + vAxis * along);
    f32 share = 0.0f;
    if (along < 0.0f || along > 1.0f || aside > std::sqrt(2.0f) * radius)
        EnterBeam(a_rParticle, a_rBox);
    else if (aside < radius)
        share = std::min(std::min(1.0f, std::min(along, 1.0f - along) * half / radius), 1.0f - aside / radius);
    a_rSprite.m_Colour.a = u8(f32(a_rSprite.m_Colour.a) * share);
    a_rSprite.m_vPoint = rMotion.current;
}

// Through any of the box's faces.
void CFogBoxNodeFx::EnterBeam(Particle& a_rParticle, const Box& a_rBox) const
{
    constexpr f32 CKVector3::*k_apAxes[] = {&CKVector3::x, &CKVector3::y, &CKVector3::z};
    const u32 face = std::min(u32(RandFraction() * 6.0f), 5u);
    f32 CKVector3::*const pAxis = k_apAxes[face / 2];
    const f32 side = face % 2 == 0 ? -1.0f : 1.0f;
    CKVector3 vPoint = PickPoint(a_rBox.m_fLength);
    vPoint.*pAxis = side * m_vHalf.*pAxis * (face / 2 == 2 ? a_rBox.m_fLength : 1.0f);
    CKVector3 vTarget = RandAround(vPoint, {m_vHalf.x, m_vHalf.x, m_vHalf.x});
    vTarget.*pAxis = vPoint.*pAxis - side * RandFraction() * m_vHalf.x;
    a_rParticle.m_Motion.current = TransformPoint(a_rBox.m_Matrix, vPoint);
    a_rParticle.m_Motion.target = TransformPoint(a_rBox.m_Matrix, vTarget);
}

void CFogBoxNodeFx::Rise(Particle& a_rParticle, const Box& a_rBox, Sprite& a_rSprite) const
{
    CKSmoothedPoint& rMotion = a_rParticle.m_Motion;
    const f32 height = std::abs(rMotion.current.z) / std::max(m_vHalf.z * a_rBox.m_fLength, 0.001f);
    a_rSprite.m_Colour.a = u8(std::clamp((1.0f - height) * m_Intensity.current, 0.0f, 1.0f) * 255.0f);
    if (Advance(a_rParticle))
    {
        if (rMotion.current.z >= m_vHalf.z)
        {
            rMotion.current = PickPoint();
            rMotion.current.z = -m_vHalf.z;
            rMotion.speed = PickSpeed();
        }
        rMotion.target = {rMotion.current.x, rMotion.current.y, m_vHalf.z};
        const f32 room = std::min(m_vHalf.x - std::abs(rMotion.current.x), m_vHalf.y - std::abs(rMotion.current.y));
        a_rParticle.m_fSway = std::min(RandAround(m_fSway, m_fSwayVariation), std::max(room, 0.0f));
        a_rParticle.m_fSwayFrequency = RandAround(m_fSwayFrequency, m_fSwayFrequencyVariation);
    }
    const f32 angle = a_rParticle.m_fSwayFrequency * m_fClock;
    a_rSprite.m_vPoint = rMotion.current + CKVector3{std::cos(angle), std::sin(angle), 0.0f} * a_rParticle.m_fSway;
}
