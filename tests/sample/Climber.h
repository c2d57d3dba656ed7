#pragma once

// Climbs about in a written level with keys, as a player does who looks at the picture.

#include "camera/CKSrvCamera.h"
#include "core/CKClock.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CViewManager.h"
#include "tests/support/EngineBox.h"
#include "tests/support/SteeringKeys.h"
#include "tests/support/WrittenWorld.h"

#include <gtest/gtest.h>

class Climber : public testing::Test
{
protected:
    using Key = platform::Key;

    // The followers wait where they are.
    void Start()
    {
        StartWrittenWorld(m_Data.m_Path);
        Step();
        m_fGround = GetHero().GetPosition().y;
        for (const u32 i : {1u, 2u})
            GetHero(i).SetFollowerHold(true);
    }

    CKHeroAccess& GetHero(u32 a_ui32Slot = 0) const
    {
        return *static_cast<const CKGrpHeroBase&>(*Pages().m_pGameManager->m_pHeroGroup).GetHero(a_ui32Slot);
    }
    CKVector3 GetPlace() const { return GetHero().GetPosition() - k_vWorldUp * m_fGround; }

    template <class T>
    static T& Get(std::size_t a_Index = 0)
    {
        return static_cast<T&>(
            *Pages().m_pLoadingManager->GetObjectsOfFile(T::k_FullClassId, CKLevelFile::Level)[a_Index]);
    }

    // The clock takes no frame for shorter than 10 ms; a slower one helps.
    void SetFrameRate(f32 a_fRate)
    {
        m_fFrame = 1.0f / a_fRate;
        Pages().m_pClock->m_fTimeScale = a_fRate > 100.0f ? 0.5f : 1.0f;
    }
    void Begin(const CKVector3& a_vPlace, const CKVector3& a_vWay)
    {
        Go({}, 0.1f);
        GetHero().PlaceAt(a_vPlace + k_vWorldUp * m_fGround, a_vWay);
        Pages().m_pSrvCamera->OnLevelRestart();
        Go({}, 0.2f);
        m_fHighest = 0.0f;
    }
    // Holds whatever keys lead that way in the picture.
    void Go(const CKVector3& a_vWay, f32 a_fSeconds)
    {
        const CKSrvCamera& rView = *Pages().m_pSrvCamera;
        for (f32 left = a_fSeconds; left > m_fFrame * 0.5f; left -= m_fFrame)
        {
            // A key that is held would go on meaning what it did in the view before: he presses it anew.
            m_bLetsGo = !m_bLetsGo && (rView.m_bCut || rView.LooksElsewhere());
            m_Keys.Steer(m_bLetsGo ? CKVector3() : a_vWay);
            Step();
        }
    }
    // Along the ledge that he hangs from, as its player sees it.
    void Shuffle(f32 a_fSide)
    {
        const CKVector3 vFacing = GetHero().GetDirection();
        const CKVector3 vHands = GetHero().GetPosition() + k_vWorldUp * 1.45f;
        CKVector2 vHere;
        CKVector2 vThere;
        Pages().m_pViewManager->ProjectToScreen(vHands, vHere, true);
        Pages().m_pViewManager->ProjectToScreen(vHands + CKVector3{-vFacing.z, 0, vFacing.x} * (0.1f * a_fSide), vThere,
                                                true);
        CKVector3 vWay = {vThere.x - vHere.x, 0, vThere.y - vHere.y};
        NormalizeVector3(vWay);
        m_Keys.Steer(-vWay.x, -vWay.z);
        Step();
    }

    const TempFolder m_Data{"Climber"};
    bool m_bDraws = false; // moving ground goes by what is seen
    f32 m_fFrame = 1.0f / 60.0f;
    f32 m_fHighest = 0.0f;
    f32 m_fGround = 0.0f;

private:
    void Step()
    {
        if (!m_bDraws)
            Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene;
        m_Engine.StepFrame(m_fFrame / Pages().m_pClock->m_fTimeScale);
        m_fHighest = std::max(m_fHighest, GetPlace().y);
    }

    EngineBox m_Engine{CKFullClassId(0)};
    SteeringKeys m_Keys;
    bool m_bLetsGo = false;
};
