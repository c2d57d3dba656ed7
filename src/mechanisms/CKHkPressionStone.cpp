#include "mechanisms/CKHkPressionStone.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "engine/CKMessages.h"
#include "events/CKCallbackDescriptor.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CSGHotSpot.h"
#include "world/CDynamicGround.h"

static const CKClassDescriptor<CKHkPressionStone> s_Descriptor;

void CKHkPressionStone::Unload()
{
    Super::Unload();
    m_apHotSpots.clear();
}

void CKHkPressionStone::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pButtonNode, m_pAnimNode, m_pAnims, m_pFxNode, m_apKeyObjects, m_pSounds, m_PressedEvents,
                 m_HeroEvents, m_EnemyEvents, m_MecaEvents, m_ReleasedEvents, m_LeftEvents);
    a_rIo.Counted<u8>(m_apHotSpots);
    a_rIo.Fields(m_fPressedDepth, m_fRiseSpeed, m_fPressSpeed, m_fBlockSize, m_ui16HeroMask, m_ui8HandoverSlot,
                 m_fMecaRadius, m_fEffectInterval);
    if (a_rIo.IsReading())
        std::erase(m_apHotSpots, nullptr);
}

i32 CKHkPressionStone::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    switch (a_ui16Message)
    {
    case k_MsgHeroGrab:
        if (m_pPresserHero && m_pPresserHero == a_rPayload.GetObject<CKHeroAccess>() &&
            !m_pPresserHero->IsControlled() && m_pPresserHero->AttachToOwner(*this, CKHeroAccess::k_AttachUnlessBusy))
            Park(*m_pPresserHero);
        break;
    case k_MsgHeroRelease:
        OnHeroLeaves();
        break;
    case k_MsgPress:
    case k_MsgRelease:
        m_bHeldDown = a_ui16Message == k_MsgPress;
        break;
    case k_MsgPressNow:
        m_bReleaseTold = m_bLeftTold = false;
        [[fallthrough]];
    case k_MsgReleaseNow:
        m_bPressed = m_bHeldDown = a_ui16Message == k_MsgPressNow;
        SetDepthNow();
        break;
    case k_MsgFreeHero:
        if (m_pPresserHero && m_pPresserHero->GetOwner() == this)
        {
            m_bIgnoresHeroes = true;
            OnHeroLeaves();
        }
        break;
    case k_MsgFallAsleep:
        m_bFallsAsleep = true;
        PlayEffects();
        break;
    case k_MsgWakeUp:
        CancelActivation();
        break;
    default:
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    }
    return k_Handled;
}

i32 CKHkPressionStone::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    switch (a_rDescriptor.m_ui32Number)
    {
    case k_IsPressed:
        a_rDescriptor.SetBoolCallback<&CKHkPressionStone::IsPressed>();
        return 0;
    case k_IsPressedByHero:
        a_rDescriptor.SetBoolCallback<&CKHkPressionStone::IsPressedByHero>();
        return 0;
    case k_IsPressedByThing:
        a_rDescriptor.SetBoolCallback<&CKHkPressionStone::IsPressedByThing>();
        return 0;
    case k_IsPressedByEnemy:
        a_rDescriptor.SetBoolCallback<&CKHkPressionStone::IsPressedByEnemy>();
        return 0;
    case k_IsAsleep:
        a_rDescriptor.SetBoolCallback<&CKHkPressionStone::IsAsleep>();
        return 0;
    default:
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    }
}

bool CKHkPressionStone::IsPressedByHero(u32 a_ui32Slot) const
{
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    const u32 nobody = pHeroes ? pHeroes->GetHeroSlotCount() : 0;
    return a_ui32Slot == (m_pPresserHero ? u32{m_pPresserHero->GetHeroIndex()} : nobody);
}

// --- Its state, before its sector is there, and when it comes

void CKHkPressionStone::Notify(u32)
{
    m_bPressed = m_bHeldDown = m_bLocked = m_bFallsAsleep = false;
    m_bReleaseTold = m_bLeftTold = true;
    m_bAsleep = m_ui32Flags & k_ActivatedAtFirst;
}

void CKHkPressionStone::SetEnabled(bool a_bEnabled)
{
    m_bLocked = m_bFallsAsleep = false;
    m_bPressed = m_bHeldDown = m_ui32Flags & (a_bEnabled ? k_PressedWhenOn : k_PressedWhenOff);
    m_bReleaseTold = m_bLeftTold = !m_bPressed;
    m_bAsleep = m_ui32Flags & (a_bEnabled ? k_ActivatedWhenOn : k_ActivatedWhenOff);
}

void CKHkPressionStone::OnLevelStart()
{
    m_ePresser = Presser::None;
    m_pLastHero = nullptr;
    m_pLastMeca = nullptr;
}

void CKHkPressionStone::OnLevelRestart()
{
    m_fEffectTimer = 0.0f;
    m_ePresser = Presser::None;
    if (IsDormant())
        return;
    m_pHolder = nullptr;
    m_bIgnoresHeroes = false;
    m_bBlockingWanted = true;
    SetDepthNow();
    ShowLook();
}

void CKHkPressionStone::Activate()
{
    Super::Activate();
    ForgetPressers();
    m_pHolder = nullptr;
    m_bBeginsToFeel = true;
    m_bIgnoresHeroes = false;
    m_bBlockingWanted = true;
    m_fEffectTimer = 0.0f;
    SetDepthNow();
    ShowLook();
    UpdateBlocking();
}

void CKHkPressionStone::Deactivate()
{
    Super::Deactivate();
    OnHeroLeaves();
    ForgetPressers();
    m_bBlockingWanted = false;
    UpdateBlocking();
}

void CKHkPressionStone::ForgetPressers()
{
    m_pPresserHero = nullptr;
    m_pLastHero = nullptr;
    m_pPresserEnemy = nullptr;
    m_pPresserMeca = m_pLastMeca = nullptr;
}

void CKHkPressionStone::AttachSounds(CNode* a_pNode)
{
    for (u32 i = 0; i < 2; ++i)
        if (CKSound* pSound = GetListItem(m_pSounds, i))
            pSound->AttachToNode(m_pNode);
    if (auto* pGround = CastTo<CDynamicGround>(m_apKeyObjects[1]))
        pGround->Follow(a_pNode);
    if (m_pNode && m_pButtonNode && m_pButtonNode->m_pParent != m_pNode)
        m_pNode->AddChild(*m_pButtonNode);
}

void CKHkPressionStone::SetDepthNow()
{
    m_fDepth = m_bPressed ? m_fPressedDepth : 0.0f;
    if (!IsDormant())
        PlaceButton();
}

// The ground on it goes along, and so does whoever stands there.
void CKHkPressionStone::PlaceButton()
{
    if (!m_pButtonNode)
        return;
    m_pButtonNode->SetPosition(k_vWorldUp * m_fDepth);
    if (auto* pGround = CastTo<CDynamicGround>(m_apKeyObjects[0]))
        pGround->UpdateFromNode();
}

// --- Its group

bool CKHkPressionStone::SetHolder(CKHkPressionStoneGroup& a_rGroup, bool a_bHolds)
{
    if (m_pHolder != &a_rGroup && (m_pHolder || !a_bHolds))
        return false;
    m_pHolder = a_bHolds ? &a_rGroup : nullptr;
    return true;
}

void CKHkPressionStone::SetBlockingWantedByHolder(const CKHkPressionStoneGroup& a_rGroup, bool a_bWanted)
{
    if (m_pHolder != &a_rGroup)
        return;
    m_bBlockingWanted = a_bWanted;
    UpdateBlocking();
}
