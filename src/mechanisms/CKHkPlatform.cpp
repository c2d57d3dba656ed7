#include "mechanisms/CKHkPlatform.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKBits.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "events/CKCallbackDescriptor.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CKSplineBase.h"
#include "render/CNode.h"
#include "world/CCollisionMeshBase.h"

static const CKClassDescriptor<CKHkPlatform> s_Descriptor;

constexpr u32 k_ui32ModeAtFirst = 10, k_ui32ModeWhenOn = 14, k_ui32ModeWidth = 3; // where they lie in the flags

void CKHkPlatform::SetModes(Mode a_eAtFirst, Mode a_eWhenOn)
{
    SetBits(m_ui32Flags, u32(a_eAtFirst), k_ui32ModeAtFirst, k_ui32ModeWidth);
    SetBits(m_ui32Flags, u32(a_eWhenOn), k_ui32ModeWhenOn, k_ui32ModeWidth);
}

void CKHkPlatform::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u8>(m_apMeshes);
    a_rIo.Fields(m_pPath, m_fMaxWalkTilt, m_fForwardSpeed, m_fEndPause, m_fAccelDistance, m_fStartFraction,
                 m_fTiltFactorB, m_fTiltFactorA, m_fTiltRate, m_fTiltLimitB, m_fTiltLimitA, m_fTurnRate,
                 m_fReservedValue, m_fLength, m_fBlockHalfLength, m_fBlockHalfWidth, m_fBrakeDistance, m_fBackwardSpeed,
                 m_fEnabledFraction, m_fSoundSetting, m_vOffset, m_vStart, m_vTravel, m_qBaseOrientation, m_pSounds,
                 m_EndEvents, m_StartEvents);
    if (a_rIo.IsReading())
        std::erase(m_apMeshes, nullptr);
}

void CKHkPlatform::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Level)
        ResetMotion();
}

i32 CKHkPlatform::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgBeginAnew:
        ResetMotion();
        m_eMode != Mode::Stopped ? PlayStart() : PlayLoop(k_Moves, false);
        break;
    case k_MsgPlaceAtStart:
    case k_MsgPlaceAtEnd:
        PlaceAt(a_ui16Message == k_MsgPlaceAtStart ? 0.0f : m_fLength);
        m_fWaitTime = m_fEndPause;
        break;
    case k_MsgPlaceAsAtFirst:
        PlaceAt(m_fStartFraction * m_fLength);
        break;
    case k_MsgHalt:
        if (m_eMode == Mode::Stopped)
            return k_NotHandled;
        Halt();
        break;
    case k_MsgGo:
        GoOn(GetModeAt(k_ui32ModeAtFirst));
        break;
    case k_MsgLoop:
    case k_MsgBackAndForth:
    case k_MsgToEnd:
    case k_MsgToStart:
    case k_MsgThereAndBack:
        GoOn(Mode(u32(Mode::Loop) + a_ui16Message - k_MsgLoop), a_ui16Message == k_MsgToStart);
        break;
    case k_MsgBlockCells:
    case k_MsgFreeCells:
        BlockCells(false);
        SetFlags(k_BlocksCells, a_ui16Message == k_MsgBlockCells);
        BlockCells(true);
        break;
    case k_MsgToOtherEnd:
        if (IsAtStart() || IsAtEnd())
        {
            m_eMode = Mode::Stopped; // it stands there, if only for a while
            GoOn(IsAtStart() ? Mode::ToEnd : Mode::ToStart, !IsAtStart());
        }
        break;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
    return k_Handled;
}

i32 CKHkPlatform::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    switch (a_rDescriptor.m_ui32Number)
    {
    case k_IsAtStart:
        a_rDescriptor.SetBoolCallback<&CKHkPlatform::IsAtStart>();
        return 0;
    case k_IsAtEnd:
        a_rDescriptor.SetBoolCallback<&CKHkPlatform::IsAtEnd>();
        return 0;
    case k_IsUnderWay:
        a_rDescriptor.SetBoolCallback<&CKHkPlatform::IsUnderWay>();
        return 0;
    case k_GoesForward:
        a_rDescriptor.SetBoolCallback<&CKHkPlatform::GoesForward>();
        return 0;
    case k_GoesBackward:
        a_rDescriptor.SetBoolCallback<&CKHkPlatform::GoesBackward>();
        return 0;
    default:
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    }
}

// --- Where it is, and what it does. All this goes on mattering while its sector is away.

void CKHkPlatform::ResetMotion()
{
    BlockCells(false);
    m_eMode = GetModeAt(k_ui32ModeAtFirst);
    m_bBackward = false;
    m_fWaitTime = 0.0f;
    m_qTilt = {};
    m_qOrientation = m_qBaseOrientation;
    SetFlags(k_BlocksCells, m_ui32Flags & k_BlocksAtFirst);
    PlaceAt(m_fLength * m_fStartFraction);
}

// A restart begins it anew, even where nobody is.
void CKHkPlatform::Notify(u32 a_ui32Kind)
{
    if (a_ui32Kind != 0)
        ResetMotion();
}

void CKHkPlatform::SetEnabled(bool a_bEnabled)
{
    BlockCells(false);
    m_eMode = GetModeAt(a_bEnabled ? k_ui32ModeWhenOn : k_ui32ModeAtFirst);
    SetFlags(k_BlocksCells, m_ui32Flags & (a_bEnabled ? k_BlocksWhenOn : k_BlocksAtFirst));
    PlaceAt((a_bEnabled ? m_fEnabledFraction : m_fStartFraction) * m_fLength);
}

void CKHkPlatform::GoOn(Mode a_eMode, bool a_bBackward)
{
    const bool bStood = m_eMode == Mode::Stopped;
    m_eMode = a_eMode;
    m_bBackward = a_bBackward;
    m_fWaitTime = 0.0f;
    if (bStood != (a_eMode == Mode::Stopped))
        bStood ? PlayStart() : PlayStop();
}

void CKHkPlatform::Halt()
{
    m_eMode = Mode::Stopped;
    m_fWaitTime = 0.0f;
    PlayStop();
}

// --- Its sector

void CKHkPlatform::OnLevelRestart()
{
    if (!IsDormant())
        Settle();
}

void CKHkPlatform::Activate()
{
    Super::Activate();
    for (CCollisionMeshBase* pMesh : m_apMeshes)
        pMesh->SetEnabled(true);
    Settle();
}

void CKHkPlatform::Deactivate()
{
    Super::Deactivate();
    if (const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get())
        for (CKHeroAccess* pHero : pHeroes->GetAllHeroes())
            Free(*pHero);
    BlockCells(false);
    for (CCollisionMeshBase* pMesh : m_apMeshes)
        pMesh->SetEnabled(false);
    PlayLoop(k_Moves, false);
    PlayLoop(k_Creaks, false);
}

// The node and all that follows it go where the platform is by now.
void CKHkPlatform::Settle()
{
    if (!m_pNode)
        return;
    PlaceAt(m_fDistance);
    PlayLoop(k_Moves, false);
    PlayLoop(k_Creaks, false);
}

// --- Sounds

void CKHkPlatform::AttachSounds(CNode* a_pNode)
{
    for (const u32 sound : {k_Starts, k_Moves, k_Stops, k_Creaks})
        if (CKSound* pSound = GetListItem(m_pSounds, sound))
            pSound->AttachToNode(a_pNode);
}

void CKHkPlatform::Play(u32 a_ui32Sound)
{
    CKSound* pSound = IsDormant() ? nullptr : GetListItem(m_pSounds, a_ui32Sound);
    if (!pSound)
        return;
    pSound->SetPitch(m_fSoundSetting);
    pSound->Play();
}

void CKHkPlatform::PlayLoop(u32 a_ui32Sound, bool a_bOn)
{
    CKSound* pSound = GetListItem(m_pSounds, a_ui32Sound);
    if (!pSound || pSound->IsPlaying() == a_bOn)
        return;
    if (!a_bOn)
        return pSound->Stop(false);
    pSound->SetLoop(true);
    Play(a_ui32Sound);
}

void CKHkPlatform::PlayStart()
{
    Play(k_Starts);
    if (!IsDormant())
        PlayLoop(k_Moves, true);
}

void CKHkPlatform::PlayStop()
{
    Play(k_Stops);
    PlayLoop(k_Moves, false);
}
