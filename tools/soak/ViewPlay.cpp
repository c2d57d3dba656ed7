#include "tools/soak/ViewPlay.h"

#include "camera/CKSrvCamera.h"
#include "engine/CKGameLevel.h"
#include "engine/CKGameModule.h"
#include "engine/CKGameStructureBase.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "platform/gfx/Device.h"
#include "platform/gfx/Image.h"
#include "render/CKGraphic.h"
#include "render/CNode.h"
#include "render/CRenderer.h"
#include "sample/levels/valleys/Story.h"
#include "script/CKSrvCinematic.h"

#include <algorithm>
#include <cstdio>
#include <fstream>

ViewPlay::ViewPlay(const Order& a_rOrder) : m_Order(a_rOrder), m_Friends(a_rOrder.m_i32Level, a_rOrder.m_bInLine)
{
    if (!m_Order.m_Folder.empty())
        std::filesystem::create_directories(m_Order.m_Folder);
}

// With all of the story before them, or they couldn't go everywhere.
void ViewPlay::Start()
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    for (CKGameLevel* pLevel : rGame.m_pGameStructure->m_Levels)
        for (u32 i = 0; i < pLevel->m_Modules.size(); ++i)
            pLevel->m_Modules[i]->SetDone(pLevel->m_i32LevelNumber != Wanderers::k_i32Valleys || i > k_HammerRibbon);
    rGame.SetPlayerCount(m_Order.m_ui32Players);
    // A level takes over what is done there only when it is entered by a start.
    const std::vector<CKGameLevel*>& rLevels = rGame.m_pGameStructure->m_Levels;
    const auto level = std::ranges::find(rLevels, m_Order.m_i32Level, &CKGameLevel::m_i32LevelNumber);
    rGame.GoToGameStructure(*(*level)->m_SpawnPoints.front());
    m_Slots.emplace();
}

void ViewPlay::Act(f32 a_fSeconds)
{
    constexpr f32 k_fLongestRound = 330.0f, k_fBetweenKeys = 0.7f;
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pGame || !pGame->GetHeroGroup() || IsOver())
        return;
    Pages().m_pManager2d->m_pMessageBox = &m_Box;
    if (!m_Slots)
        return Start();
    if (pGame->HasPendingRequest() || pGame->m_i32NumNextLevel != CKGameManagerBase::k_i32NoLevel ||
        pGame->GetHeroGroup()->GetControlledHeroes().size() < m_Order.m_ui32Players)
        return; // the level has yet to begin
    Draw();
    if (pGame->IsInMenu()) // somebody has stepped on a plate
    {
        m_Friends.LetGo();
        m_Gauge.Rest();
        if ((m_fPage += a_fSeconds) > k_fBetweenKeys)
        {
            m_fPage = 0.0f;
            TapKey(platform::Key::Escape);
        }
        return;
    }
    if (m_ui32Round == 0)
        BeginRound();
    const CKSrvCamera& rView = *Pages().m_pSrvCamera;
    m_Friends.Act(a_fSeconds);
    if (Pages().m_pSrvCinematic->HidesHud() || pGame->IsHeroesInputLocked() || !rView.m_Holders.IsEmpty())
        m_Gauge.Rest();
    else
        m_Gauge.Look(m_Friends, a_fSeconds);
    m_fPlayed += a_fSeconds;
    if (m_fPlayed > k_fLongestRound || m_Friends.Get(0).m_fAlong >= std::min(m_Order.m_fTo, m_Friends.GetLength()))
        BeginRound();
}

void ViewPlay::BeginRound()
{
    m_fPlayed = 0.0f;
    m_Slots.reset();
    m_Slots.emplace(); // the level has brought a list of its own
    if (++m_ui32Round > m_Order.m_ui32Rounds)
        m_Gauge.Print();
    else
        m_Friends.Begin(m_Order.m_ui32Seed + m_ui32Round - 1, m_Order.m_fFrom);
}

// Drawing takes most of the time. Whoever isn't drawn counts as unseen, and the view wouldn't be shared.
void ViewPlay::Draw()
{
    const bool bFault = std::exchange(m_ui32Faults, m_Gauge.GetFaults()) != m_Gauge.GetFaults();
    if (std::exchange(m_bDrawn, bFault && !m_Order.m_Folder.empty()))
        TakePicture();
    if (!m_bDrawn)
        Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene;
    for (const CKHeroAccess* pHero : CKGrpHeroBase::Get()->GetAllHeroes())
        if (pHero->m_pNode && Pages().m_pSrvCamera->TestSphereInFrustum({pHero->GetPosition() + k_vWorldUp, 1.0f}) !=
                                  CKSrvCamera::k_Outside)
            pHero->m_pNode->m_ui16FrameStamp = CKGraphic::GetFrameStamp();
}

void ViewPlay::TakePicture()
{
    const std::optional<gfx::Image> picture = gfx::GetShownPicture();
    if (!picture)
        return;
    char szName[64];
    std::snprintf(szName, sizeof(szName), "%04.0f m, round %u, %03.0f s.png", f64(m_Friends.Get(0).m_fAlong),
                  m_ui32Round, f64(m_fPlayed));
    const std::vector<u8> aPng = gfx::EncodePng(*picture);
    std::ofstream(m_Order.m_Folder / szName, std::ios::binary)
        .write(reinterpret_cast<const char*>(aPng.data()), std::streamsize(aPng.size()));
}
