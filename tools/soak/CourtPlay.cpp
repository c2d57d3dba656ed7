#include "tools/soak/CourtPlay.h"

#include "authoring/World.h"
#include "core/CKYellowPages.h"
#include "engine/CKLevel.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKHkMecaBase.h"
#include "sample/levels/grounds/Court.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/levels/valleys/Story.h"
#include "world/CKPFGraphNode.h"
#include "world/CKSrvPathFinding.h"

constexpr i32 k_i32Always = 0, k_i32Court = 1; // sectors

void CourtPlay::WriteCourt(const std::filesystem::path& a_rFolder)
{
    World world(a_rFolder);
    SampleLevel& rLevel = world.AddLevel(1, "court");
    world.AddStart(rLevel, 0, "court");
    AddStoryTasks(world, rLevel);
    Setting setting = MakeGreen(0.0f);
    setting.m_aSectors.resize(1); // nobody sees it from outside
    setting.m_FindSector = [](const CKVector3&) { return 0u; };
    Workshop shop(world, rLevel, std::move(setting));
    AddCourt(shop, shop.m_Stage.m_Land.Drop(Place()));
    shop.AddHeroes({{0, 0, 20.0f}, 180.0f});
    shop.Finish();
    world.Write();
}

const char* CourtPlay::Act(f32 a_fSeconds)
{
    constexpr f32 k_fPlay = 45.0f, k_fSettle = 2.0f;
    CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pGame || !pGame->GetHeroGroup())
        return nullptr;
    if (m_eStep == Step::Play)
    {
        m_Friends.Act(a_fSeconds);
        Visit(a_fSeconds);
    }
    if ((m_fLeft -= a_fSeconds) > 0.0f)
        return nullptr;
    switch (m_eStep)
    {
    case Step::Begin:
        pGame->SetPlayerCount(2);
        pGame->GetHeroGroup()->SetupPlayerControl();
        pGame->RestartLevel();
        GoOn(Step::Restart, k_fSettle);
        break;
    case Step::Play:
        m_Friends.Rest();
        Pages().m_pLevel->RequestSector(k_i32Always, true);
        GoOn(Step::Leave, k_fSettle);
        break;
    case Step::Leave:
        if (const char* szFault = CheckHeroes())
            return szFault;
        pGame->RestartLevel();
        GoOn(Step::Restart, k_fSettle);
        break;
    case Step::Restart:
        Pages().m_pLevel->RequestSector(k_i32Court, true);
        GoOn(Step::Return, k_fSettle);
        break;
    case Step::Return:
        ++m_ui32Rests;
        GoOn(Step::Play, k_fPlay);
        return CheckPaths();
    }
    return nullptr;
}

void CourtPlay::GoOn(Step a_eStep, f32 a_fSeconds)
{
    m_eStep = a_eStep;
    m_fLeft = a_fSeconds;
}

void CourtPlay::Visit(f32 a_fSeconds)
{
    if ((m_fVisit -= a_fSeconds) > 0.0f)
        return;
    CKLevel& rLevel = *Pages().m_pLevel;
    const bool bThere = rLevel.IsSectorLoaded(k_i32Court) && rLevel.m_i32CurrentSector == k_i32Court;
    rLevel.RequestSector(bThere ? k_i32Always : k_i32Court, true);
    m_fVisit = bThere ? 0.5f : 4.0f + f32(m_Random() % 12);
}

const char* CourtPlay::CheckHeroes() const
{
    const CKGrpQ4Hero& rHeroes = *CKQ4GameManager::Get()->GetHeroGroup();
    for (const CKHeroAccess* pHero : rHeroes.GetAllHeroes())
        if (const auto* pOwner = CastTo<CKHkMecaBase>(pHero->GetOwner()); pOwner && !pOwner->IsAwake())
            return "a mechanism holds somebody although it is gone";
    return rHeroes.IsInputLocked() ? "nobody hears the players" : nullptr;
}

const char* CourtPlay::CheckPaths()
{
    std::vector<bool> abBlocked;
    for (const CKPFGraphNode* pNode : Pages().m_pSrvPathFinding->m_apNodes)
    {
        const CKPFCellGrid& rGrid = pNode->m_Area.m_Grid;
        for (i32 row = 0; row < rGrid.GetRows(); ++row)
            for (i32 column = 0; column < rGrid.GetColumns(); ++column)
                abBlocked.push_back(rGrid.GetCell({column, row}) & CKPFCellGrid::k_ui8Blocked);
    }
    if (m_abBlocked.empty())
        m_abBlocked = abBlocked;
    return abBlocked == m_abBlocked ? nullptr : "cells stay blocked";
}
