#include "levelobjects/CKHkBonusDistributor.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "fx/CKSrvFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "levelobjects/CKBonusData.h"
#include "levelobjects/CKSrvBonusBase.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CNode.h"
#include "render/CSGSectorRoot.h"
#include "render/curves/CKQuakeCpntUpdater.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CKContactAccessorBase.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

#include <algorithm>
#include <utility>

static const CKClassDescriptor<CKHkBonusDistributor> s_Descriptor;

void CKHkBonusDistributor::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u8>(m_apItems);
    if (a_rIo.IsReading())
        std::erase(m_apItems, nullptr);
    a_rIo.Unused<CKObjectRef>(k_ui32NullRef);
    a_rIo.Fields(m_pSoundList, m_pCarryFx, m_pBonusData, m_pSekensLauncher);
    a_rIo.Unused<CKObjectRef>(k_ui32NullRef);
    a_rIo.Fields(m_pQuake, m_pPrompts, m_pIconFx, m_pHitVolume, m_ui8Price, m_vRackOrigin, m_fColumnStep, m_fRowStep,
                 m_fRaise, m_fReleaseHeight, m_fSpawnStart, m_fSpawnEnd, m_fRowTime, m_fRaiseTime, m_ui8PerRow);
}

void CKHkBonusDistributor::Unload()
{
    Super::Unload();
    m_apItems.clear();
}

i32 CKHkBonusDistributor::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pPrompt = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr;
    if (!pPrompt)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    if (m_pPrompts)
        pPrompt->m_pPrompt = const_cast<CKLocText*>(m_pPrompts->GetText(0));
    pPrompt->m_ui32Value = m_ui8Price;
    return k_Handled;
}

// --- Phases

void CKHkBonusDistributor::OnLevelRestart()
{
    m_pIcon = nullptr; // all effects are free again
    GiveMoneyBack();
    m_ui32Remaining = u32(m_apItems.size());
    m_eState = State::Waits;
    if (IsDormant() || !m_pNode)
        return;
    ShowItems();
    CarryNothing();
}

// Whoever has paid for something that never came.
void CKHkBonusDistributor::GiveMoneyBack()
{
    if (std::exchange(m_eState, State::Waits) != State::Sells)
        return;
    if (const CKQ4GameManager* pGame = CKQ4GameManager::Get())
        pGame->GetCurrentPlayer()->m_ui32Money += m_ui8Price;
}

void CKHkBonusDistributor::Activate()
{
    Super::Activate();
    if (!m_pNode)
        return;
    m_RestMatrix = m_pNode->m_Frame.m_Modelling;
    m_bShakes = false;
    ShowItems();
    CarryNothing();
    if (m_eState == State::Sells) // the sector has been away meanwhile
        CarryItem();
    if (m_pHitVolume)
        m_pNode->AddChildKeepWorld(*m_pHitVolume);
    Pages().m_pSrvCollision->EnableTargetVolume(m_pHitVolume);
}

void CKHkBonusDistributor::Deactivate()
{
    Super::Deactivate();
    ReleaseIcon();
    if (!m_pNode)
        return;
    if (std::exchange(m_bShakes, false))
        m_pNode->SetModellingMatrix(m_RestMatrix);
    CarryNothing();
    Pages().m_pSrvCollision->DisableTargetVolume(m_pHitVolume);
    if (m_pHitVolume && Pages().m_pGlobalSectorRoot)
        Pages().m_pGlobalSectorRoot->AddChildKeepWorld(*m_pHitVolume);
}

CKVector3 CKHkBonusDistributor::GetRackPlace(u32 a_ui32Item) const
{
    const u32 ui32Row = GetRow(a_ui32Item), ui32Column = a_ui32Item - ui32Row * m_ui8PerRow;
    return m_vRackOrigin + CKVector3{f32(ui32Column) * m_fColumnStep, f32(ui32Row) * m_fRowStep, 0.0f};
}

void CKHkBonusDistributor::ShowItems() const
{
    for (u32 i = 0; i < m_apItems.size(); ++i)
    {
        m_apItems[i]->SetPosition(GetRackPlace(i));
        m_apItems[i]->SetHidden(i >= m_ui32Remaining);
    }
}

// The one that is being sold.
void CKHkBonusDistributor::CarryItem() const
{
    CNode& rItem = *m_apItems[m_ui32Remaining];
    rItem.SetHidden(false);
    if (!m_pCarryFx)
        return;
    rItem.AddChild(*m_pCarryFx);
    m_pCarryFx->SetHidden(false);
}

void CKHkBonusDistributor::CarryNothing() const
{
    if (!m_pCarryFx)
        return;
    m_pCarryFx->SetHidden(true);
    m_pNode->AddChild(*m_pCarryFx);
}

void CKHkBonusDistributor::Update(const CKTimer& a_rTimer)
{
    if (!m_pNode)
        return;
    const f32 seconds = a_rTimer.FrameTime();
    m_fTimer = std::max(m_fTimer - seconds, 0.0f);
    if (m_eState == State::Waits)
        FeelBlows();
    else if (m_eState == State::Sells)
        MoveItem();
    else if (m_fTimer == 0.0f)
        m_eState = State::Waits;
    Shake(seconds);
    Offer();
}

// --- A blow buys

void CKHkBonusDistributor::FeelBlows()
{
    for (const CKContactAccessorBase* pContact : Pages().m_pSrvCollision->GetContacts(m_pHitVolume))
    {
        const CKBoundingVolumeBase& rOther = *pContact->GetOther(m_pHitVolume);
        auto* pBuyer = CastTo<CKHeroAccess>(rOther.m_pOwner);
        if (!pBuyer || !pContact->IsActive() || !(rOther.m_ui16VolumeMask & VolumeMask::k_Strikes))
            continue;
        Sell(*pBuyer);
        if (m_pQuake)
            m_pQuake->Start();
        m_bShakes = m_pQuake;
        return;
    }
}

void CKHkBonusDistributor::Sell(CKHeroAccess& a_rBuyer)
{
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    const u32 ui32Who = a_rBuyer.GetHeroIndex() % 2;
    if (m_ui32Remaining == 0)
        return Refuse(k_Empty, k_EmptySpeech);
    if (m_ui8Price != 0 && !(pGame && pGame->SpendMoney(m_ui8Price, m_pNode->GetWorldPosition())))
        return Refuse(k_Refused, k_RefusedSpeech + ui32Who);
    --m_ui32Remaining;
    m_eState = State::Sells;
    m_fTimer = GetSlideTime() + m_fRaiseTime;
    CarryItem();
    PlayListSound(m_pSoundList, k_Bought);
    if (m_pSekensLauncher)
        m_pSekensLauncher->PlaySekens(k_BoughtSpeech + ui32Who);
}

void CKHkBonusDistributor::Refuse(Sound a_eSound, u32 a_ui32Speech)
{
    constexpr f32 k_fPause = 0.5f;
    m_eState = State::Refuses;
    m_fTimer = k_fPause;
    PlayListSound(m_pSoundList, a_eSound);
    if (m_pSekensLauncher)
        m_pSekensLauncher->PlaySekens(a_ui32Speech);
}

// Out of the rack first, then to the height at which it is let go.
void CKHkBonusDistributor::MoveItem()
{
    if (m_fTimer == 0.0f)
        return Release();
    const CKVector3 vRack = GetRackPlace(m_ui32Remaining), vOut = vRack + CKVector3{0.0f, 0.0f, m_fRaise};
    const f32 slide = GetSlideTime();
    m_apItems[m_ui32Remaining]->SetPosition(
        m_fTimer >= slide ? MixVector3(vOut, vRack, m_fRaiseTime > 0.0f ? (m_fTimer - slide) / m_fRaiseTime : 0.0f)
                          : MixVector3({vOut.x, m_fReleaseHeight, vOut.z}, vOut, m_fTimer / slide));
}

// Where so much lies about already that nothing would come out, it goes back.
void CKHkBonusDistributor::Release()
{
    CarryNothing();
    const auto isFree = [](const CKBonusData::Entry& a_rEntry)
    { return Pages().m_pSrvBonusBase->HasFreeBonus(a_rEntry.m_ui32Kind); };
    if (m_pBonusData && std::ranges::none_of(m_pBonusData->m_aEntries, isFree))
    {
        GiveMoneyBack();
        ++m_ui32Remaining;
        ShowItems();
        return PlayListSound(m_pSoundList, k_Refused);
    }
    m_eState = State::Waits;
    CNode& rItem = *m_apItems[m_ui32Remaining];
    rItem.SetPosition({rItem.GetPosition().x, m_fReleaseHeight, m_vRackOrigin.z + m_fRaise});
    rItem.UpdateWorldMatrix();
    rItem.SetHidden(true);
    if (!m_pBonusData)
        return;
    const CKVector3 vAhead = m_pNode->GetWorldMatrix().at, vItem = rItem.GetWorldPosition();
    const CKVector3 vStart = vItem + vAhead * m_fSpawnStart, vEnd = vItem + vAhead * m_fSpawnEnd;
    Pages().m_pSrvBonusBase->SpawnBonuses(*m_pBonusData, vStart, vEnd - vStart, vEnd);
}

void CKHkBonusDistributor::Shake(f32 a_fSeconds)
{
    if (!m_bShakes)
        return;
    CKQuakeChannels afChannels = {};
    CKMatrix place = m_RestMatrix;
    m_pQuake->Evaluate(afChannels, a_fSeconds, 1.0f);
    m_bShakes = m_pQuake->m_bActive;
    if (m_bShakes)
    {
        CKQuakeCpntUpdater::ApplyToMatrix(afChannels, place, nullptr);
        ConcatMatrixAfter(place, m_RestMatrix);
    }
    m_pNode->SetModellingMatrix(place);
}

// --- What it offers to whoever stands there

void CKHkBonusDistributor::Offer()
{
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    if (!pGame || !pHeroes)
        return;
    constexpr f32 k_fNear = 3.0f;
    const CKHeroAccess* pFirst = nullptr;
    for (const CKHeroAccess* pHero : pHeroes->GetControlledHeroes())
        if (pHero->m_pNode && pHero->m_pNode->IsInPicture() &&
            IsWithinDistance(pHero->GetPosition(), m_pNode->GetWorldPosition(), k_fNear))
        {
            pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachIdle, pHero->GetControllingPlayer());
            if (!pFirst)
                pFirst = pHero;
        }
    if (!pFirst)
        return ReleaseIcon();
    pGame->ShowLeftPanelBriefly();
    pGame->ShowRightPanelBriefly();
    if (!m_pIcon)
        m_pIcon = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(m_pIconFx, this);
    if (!m_pIcon)
        return;
    m_pIcon->m_ui32Player = pFirst->GetControllingPlayer();
    m_pIcon->PlaceAtMatrix(m_pNode->GetWorldMatrix());
}

void CKHkBonusDistributor::ReleaseIcon()
{
    if (CKInputIconNodeFx* pIcon = std::exchange(m_pIcon, nullptr))
        pIcon->Release(this);
}
