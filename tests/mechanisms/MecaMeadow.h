#pragma once

// Mechanisms on a meadow with a team of three, in a sector that comes and goes.

#include "audio/CKSound.h"
#include "audio/CKSoundDictionary.h"
#include "audio/CKSoundList.h"
#include "authoring/Scripts.h"
#include "authoring/Tones.h"
#include "core/CKClock.h"
#include "engine/CKLevel.h"
#include "mechanisms/CKHkMecaBase.h"
#include "render/CSGSectorRoot.h"
#include "tests/hero/HeroMeadow.h"
#include "tests/support/AllocationCount.h"
#include "world/CDynamicGround.h"

class MecaMeadow : public HeroMeadow
{
public:
    template <class T>
    T& Add(const CKVector3& a_vPlace)
    {
        T& rMeca = *m_Draft.AddMeca<T>();
        rMeca.m_ui32Sector = m_pSector->m_ui16Index;
        rMeca.m_pNode = &AddNode(a_vPlace);
        return rMeca;
    }
    CNode& AddNode(const CKVector3& a_vPlace)
    {
        CNode& rNode = *m_Draft.New<CNode>();
        rNode.SetPosition(a_vPlace);
        m_pSector->m_pSceneRoot->AddChild(rNode);
        return rNode;
    }
    // A square to stand on, which goes where the node goes.
    CDynamicGround& AddTop(CNode& a_rNode, f32 a_fSize, f32 a_fHeight)
    {
        auto& rTop = *m_Draft.New<CDynamicGround>();
        const f32 half = 0.5f * a_fSize, y = a_fHeight;
        rTop.m_aVertices = {{-half, y, -half}, {-half, y, half}, {half, y, half}, {half, y, -half}};
        rTop.m_aTriangles = {{0, 1, 2}, {0, 2, 3}};
        rTop.BuildIndex();
        rTop.Follow(&a_rNode);
        m_pSector->m_pMeshKlusters->m_apMeshes.push_back(&rTop);
        return rTop;
    }
    CKSoundList* AddTone() // a list with a single one, of a second
    {
        auto& rDictionary = *m_Draft.New<CKSoundDictionary>();
        m_Draft.m_Contents.m_apObjects.push_back(&rDictionary);
        rDictionary.m_apWaves = {std::make_shared<audio::Wave>(audio::Wave{.m_aSamples = MakeTone(440.0, 1.0)})};
        auto* pList = m_Draft.New<CKSoundList>();
        pList->m_apSounds.emplace_back(m_Draft.New<CKSound>())->m_pDictionary = &rDictionary;
        return pList;
    }
    void Count(CKEventList& a_rEvents) // for CountEvents, in the same order
    {
        Scripts scripts(m_Draft);
        scripts.AddTrigger(scripts.AddDomain())
            .When(a_rEvents)
            .Send(scripts.AddCounter(0, 1000), CKCounterBase::k_MsgAdd, 1);
    }

    void Open(f32 a_fFrameRate = 60.0f)
    {
        Start();
        Pages().m_pClock->m_fTimeScale = a_fFrameRate > 100.0f ? 0.5f : 1.0f; // a frame takes 10 ms at least
        m_fFrame = 1.0 / f64(a_fFrameRate);
        Return();
    }
    void Leave() { GoToSector(0); }
    void Return() { GoToSector(1); }
    void Wait(f32 a_fSeconds)
    {
        const f64 slow = 1.0 / f64(Pages().m_pClock->m_fTimeScale);
        Play(a_fSeconds * slow, m_fFrame * slow);
    }
    void LeaveFriends() // they wait where they are
    {
        for (const u32 i : {1u, 2u})
            GetHero(i).SetFollowerHold(true);
    }

    template <class T>
    T& Get(u32 a_ui32Index = 0)
    {
        return static_cast<T&>(
            *Pages().m_pLoadingManager->GetObjectsOfFile(T::k_FullClassId, CKLevelFile::Level)[a_ui32Index]);
    }
    i32 CountEvents(u32 a_ui32Counter) { return Get<CKIntegerCounter>(a_ui32Counter).GetValue(); }

    u32 CountAllocations() // in a frame of all mechanisms
    {
        const std::vector<CKHkMecaBase*> apActive = CKGrpMecaBase::Get()->m_apActiveMecas;
        const auto update = [&]
        {
            const AllocationCount count;
            for (CKHkMecaBase* pMeca : apActive)
                pMeca->Update(Pages().m_pClock->GetTimer());
            return count.Get();
        };
        update(); // lists have found their size
        return update();
    }

    f64 m_fFrame = 1.0 / 60.0; // of the game's time

private:
    void GoToSector(i32 a_i32Sector)
    {
        Pages().m_pLevel->RequestSector(a_i32Sector, true);
        Wait(0.1f);
    }

    CKSector* m_pSector = m_Draft.NewSector();
};
