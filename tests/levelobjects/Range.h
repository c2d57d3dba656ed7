#pragma once

// Level ground to throw things over, at any frame rate, with somebody who hears what becomes of them.

#include "authoring/Projectiles.h"
#include "core/CKClock.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "levelobjects/projectiles/CKProjectileTypeBallisticPFX.h"
#include "render/CKBoundingSphere.h"
#include "tests/hero/HeroMeadow.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

class RangeThrower : public CKClass<RangeThrower, CKBaseObject, 12, 1010>
{
public:
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override
    {
        m_aHeard.push_back(a_ui16Message);
        if (const auto* pPlace = a_rPayload.GetRecord<CKVector3>())
            m_vPlace = *pPlace;
        if (m_OnMessage)
            m_OnMessage(a_ui16Message);
        return k_Handled;
    }

    std::vector<u16> m_aHeard;
    CKVector3 m_vPlace; // where the last one was
    std::function<void(u16)> m_OnMessage;
};

struct RangeOwner // outlives the level
{
    RangeThrower m_Thrower;
};

class Range : public RangeOwner, public HeroMeadow
{
public:
    explicit Range(GroundMap::Cell a_eAround = GroundMap::Cell::Solid) : HeroMeadow(a_eAround) {}

    std::vector<CNode*> MakeNodes(u32 a_ui32Count)
    {
        std::vector<CNode*> apNodes;
        while (apNodes.size() < a_ui32Count)
        {
            apNodes.push_back(m_Draft.New<CNode>());
            m_Draft.m_pSceneRoot->AddChild(*apNodes.back());
        }
        return apNodes;
    }
    // Something that shots can hit, at a place.
    CKBoundingSphere& AddTarget(const CKVector3& a_vPlace, u8 a_ui8Kind, CKBaseObject* a_pOwner = nullptr)
    {
        auto& rTarget = *m_Draft.New<CKBoundingSphere>();
        rTarget.m_fRadius = 0.4f;
        rTarget.m_ui8VolumeKind = a_ui8Kind;
        rTarget.m_ui8VolumeFlags = CKBoundingVolumeBase::k_Enabled | CKBoundingVolumeBase::k_Target;
        rTarget.m_pOwner = a_pOwner;
        rTarget.SetPosition(a_vPlace);
        m_Draft.m_pSceneRoot->AddChild(rTarget);
        return rTarget;
    }
    // Of the level that plays.
    template <class Type>
    static Type& GetType(std::size_t a_Index = 0)
    {
        return *CastTo<Type>(Pages().m_pSrvProjectiles->m_apTypes.at(a_Index));
    }
    static CKBoundingSphere& GetTarget()
    {
        for (CKBaseObject* pObject :
             Pages().m_pLoadingManager->GetObjectsOfFile(CKBoundingSphere::k_FullClassId, CKLevelFile::Level))
            if (auto& rSphere = static_cast<CKBoundingSphere&>(*pObject); !rSphere.m_pOwner)
                return rSphere;
        std::abort(); // the test has added none
    }
    // Until nothing of the kind flies. Answers the seconds that it took.
    f32 PlayOut(const CKProjectileTypeBase& a_rType, f64 a_fRate, f32 a_fMost = 40.0f)
    {
        f32 time = 0.0f;
        while (a_rType.GetLiveCount() != 0 && time < a_fMost)
        {
            StepFrame(1.0 / a_fRate);
            time += Pages().m_pClock->GetTimer().FrameTime(); // at high rates the engine waits
        }
        return time;
    }
};
