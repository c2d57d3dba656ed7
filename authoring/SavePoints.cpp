#include "authoring/SavePoints.h"

#include "authoring/Copies.h"
#include "authoring/stage/Solids.h"
#include "levelobjects/CKHkSavePoint.h"
#include "levelobjects/CKSavePointCpnt.h"
#include "render/CAnimatedNode.h"
#include "render/CSGHotSpot.h"
#include "world/CDynamicGround.h"

void AddSeats(CKLevelDraft& a_rLevel, CKHkSavePoint& a_rLamp, const CKVector2& a_vHalfSize, f32 a_fTop)
{
    constexpr f32 k_fAside = 0.5f, k_fAhead = 0.3f, k_fBefore = 0.9f; // the first two are shares of its size
    const auto addSpot = [&](const CKVector3& a_vPlace)
    {
        auto* pSpot = a_rLevel.New<CSGHotSpot>();
        pSpot->m_pOwner = a_rLamp.m_pNode;
        pSpot->m_vPosition = a_vPlace;
        return pSpot;
    };
    for (const f32 side : {1.0f, -1.0f})
    {
        const f32 x = side * k_fAside * a_vHalfSize.x;
        a_rLamp.m_apSeats.push_back(addSpot({x, a_fTop, k_fAhead * a_vHalfSize.y}));
        a_rLamp.m_apApproaches.push_back(addSpot({x, 0, a_vHalfSize.y + k_fBefore}));
    }
    a_rLamp.m_apSitAnims.resize(a_rLamp.m_apSeats.size());
}

CKHkSavePoint& AddSavePoint(Stage& a_rStage, const Place& a_rPlace, SavePointDraft a_Draft)
{
    constexpr f32 k_fBlocked = 0.6f;
    SampleLevel& rLevel = a_rStage.m_rLevel;
    CSGBranch& rRoot = a_rStage.GetRootAround(a_rPlace.ToWorld({0, 2.0f, 0}));
    auto& rLamp = *rLevel.AddMeca<CKHkSavePoint>();
    rLamp.m_pNode = a_rStage.AddJointed(std::move(a_Draft.m_aLamp), rRoot, a_rPlace);
    rLamp.m_pAnims = AddDictionary(rLevel, std::move(a_Draft.m_aLampClips));
    CNode* pGlow = rLevel.m_Scenery.AddNode(rRoot, a_rPlace.m_vPoint, a_rPlace.m_fHeading);
    a_rStage.AddMovable(std::move(a_Draft.m_Glow), *pGlow, {});
    rLamp.m_pGlow = pGlow;
    AddSeats(rLevel, rLamp, a_Draft.m_vHalfSize, a_Draft.m_fTop);
    rLamp.m_apSitAnims = std::move(a_Draft.m_apSitClips);
    rLamp.m_apSitAnims.resize(rLamp.m_apSeats.size());
    rLamp.m_pPlatform = AddStep(rLevel, *rLamp.m_pNode, a_Draft.m_vHalfSize, a_Draft.m_fTop);
    rLamp.m_pSounds = a_Draft.m_pSounds;
    rLamp.m_pCpnt = rLevel.New<CKSavePointCpnt>();
    rLamp.m_pCpnt->m_fBlockMinX = rLamp.m_pCpnt->m_fBlockMinZ = -k_fBlocked;
    rLamp.m_pCpnt->m_fBlockMaxX = rLamp.m_pCpnt->m_fBlockMaxZ = k_fBlocked;
    return rLamp;
}
