#pragma once

// A level with heroes and a guard, where a test stages scenes. Its own steps last as long as it says, and note in a
// diary when they begin (a), end (A) or are cut short (!).

#include "authoring/GroundMap.h"
#include "authoring/HeroTeam.h"
#include "authoring/SceneDraft.h"
#include "core/CKTimer.h"
#include "engine/CKLevel.h"
#include "hero/CKHkQ4Hero.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "script/CKSrvCinematic.h"
#include "script/cinematics/CKCinematicBlocBase.h"
#include "tests/events/ScriptBox.h"
#include "ui/CManager2d.h"
#include "ui/CScene2d.h"
#include "ui/widgets/CBillboard2d.h"
#include "world/CKMeshKluster.h"

#include <functional>

class ToyStep : public CKClass<ToyStep, CKCinematicBlocBase, 8, 1001>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override
    {
        Super::TransferBody(a_rIo);
        a_rIo.Fields(m_fSeconds, m_bClaims, m_cName);
    }
    bool ClaimsActor() const override { return m_bClaims; }

    static std::string TakeDiary() { return std::exchange(s_sDiary, {}); }

    f32 m_fSeconds = 0.0f; // below 0: for ever
    bool m_bClaims = false;
    char m_cName = 'a';

protected:
    void OnStart() override
    {
        s_sDiary += m_cName;
        m_fLeft = m_fSeconds;
        if (m_fSeconds == 0.0f)
            Finish();
    }
    void OnUpdate(const CKTimer& a_rTimer) override
    {
        m_fLeft -= a_rTimer.FrameTime();
        if (m_fSeconds >= 0.0f && m_fLeft <= 0.0f)
            Finish();
    }
    void OnEnd(End a_eEnd) override
    {
        s_sDiary += static_cast<char>(m_cName - 'a' + 'A');
        if (a_eEnd == End::Aborted)
            s_sDiary += '!';
    }

private:
    f32 m_fLeft = 0.0f;
    static inline std::string s_sDiary;
};
inline const CKClassDescriptor<ToyStep> g_ToyStep;

// Counts the frames in which he does as he likes.
class ToyGuard : public CKClass<ToyGuard, CKHkBase, 2, 1050>
{
public:
    void Update(const CKTimer&) override { ++m_ui32Updates; }

    u32 m_ui32Updates = 0;
};
inline const CKClassDescriptor<ToyGuard> g_ToyGuard;

class SceneBox : public ScriptBox
{
protected:
    SceneBox()
    {
        ToyStep::TakeDiary();
        CManager2d& rManager = *m_rFirst.m_pManager2d;
        m_rFirst.m_pGraphic->m_pRenderer->AddUpdateManager(rManager);
        rManager.m_pSceneA = m_rFirst.New<CScene2d>();
        auto* pGround = m_rFirst.New<CCollisionMeshBase>();
        GroundMap(40, 40, 1.0f, {-20, 0, -20}).Build(*pGround, 4.0f);
        m_rFirst.m_pLevel->GetSector(0)->m_pMeshKlusters->m_apMeshes.push_back(pGround);
        HeroTeam team(m_rFirst);
        for (u32 i = 0; i < 3; ++i)
            m_apHeroes[i] = &team.AddHero(*AddNode());
        m_rFirst.m_pGameManager->m_pHeroGroup = &team.m_rGroup;
        m_rGuard.m_pNode = AddNode();
    }

    ToyStep& AddStep(SceneDraft& a_rScene, char a_cName, f32 a_fSeconds, CKCinematicSceneData* a_pActor = nullptr)
    {
        ToyStep& rStep = a_rScene.Add<ToyStep>(a_pActor);
        rStep.m_cName = a_cName;
        rStep.m_fSeconds = a_fSeconds;
        rStep.m_bClaims = a_pActor;
        return rStep;
    }

    // False: it doesn't come about.
    bool RunUntil(const std::function<bool()>& a_HasCome)
    {
        for (u32 i = 0; i < 200 && !a_HasCome(); ++i)
            Run(1);
        return a_HasCome();
    }

    static CKQ4GameManager& GetGame() { return *CKQ4GameManager::Get(); }
    static CKHkHeroBase& GetHero() { return *GetGame().GetHeroGroup()->m_apHeroes[0]; }
    static CKSrvCinematic& Service() { return *Pages().m_pSrvCinematic; }
    static CKCinematicScene& GetScene(u32 a_ui32Index = 0) { return *Service().m_apScenes[a_ui32Index]; }

    std::array<CKHkQ4Hero*, 3> m_apHeroes = {};
    ToyGuard& m_rGuard = *m_rFirst.AddActor<ToyGuard>();
};
