#include "authoring/Ropes.h"

#include "mechanisms/CKHkBar.h"
#include "render/CKOBB.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "world/CKVolumeMask.h"

CKHkBar& AddRope(Stage& a_rStage, const Place& a_rFloor, const RopeDraft& a_rDraft)
{
    constexpr f32 k_fBelowBar = 1.9f; // his feet
    // How near he has to come: where the key shows, the smallest jump is enough.
    constexpr CKVector3 k_vGrip = {1.8f, 0.55f, 1.8f};
    constexpr f32 k_fGripBelowBar = 0.25f;
    SampleLevel& rLevel = a_rStage.m_rLevel;
    auto& rBar = *rLevel.AddMeca<CKHkBar>();
    const Place top = {a_rFloor.m_vPoint + k_vUpwards * k_fRopeAnchor, a_rFloor.m_fHeading};
    CSGBranch& rRoot = a_rStage.GetLastingRootAround(top.m_vPoint);
    rBar.m_pNode = rLevel.m_Scenery.AddNode(rRoot, a_rFloor.m_vPoint, a_rFloor.m_fHeading);
    rBar.m_pFrameNode = rLevel.m_Scenery.AddNode(rRoot, a_rFloor.m_vPoint, a_rFloor.m_fHeading);
    rBar.m_pRopeNode = a_rStage.AddMovable(a_rDraft.m_Rope, rRoot, top);
    rBar.m_pHandleNode = a_rStage.AddMovable(a_rDraft.m_Bar, rRoot, top);
    const auto addSpot = [&](CNode& a_rOwner, f32 a_fHeight)
    {
        auto* pSpot = rLevel.New<CSGHotSpot>();
        pSpot->m_pOwner = &a_rOwner;
        pSpot->m_vPosition = k_vUpwards * a_fHeight;
        return pSpot;
    };
    rBar.m_pAnchor = addSpot(*rBar.m_pFrameNode, k_fRopeAnchor);
    rBar.m_ppHeroAnimSets = a_rDraft.m_apHeroClips;
    for (std::size_t i = 0; i < a_rDraft.m_apHeroClips.size(); ++i)
        rBar.m_ppHoldSpots.push_back(addSpot(*rBar.m_pHandleNode, -k_fBelowBar));
    rBar.m_pui8Priorities.assign(a_rDraft.m_apHeroClips.size(), 1);
    rBar.m_ppSekensLaunchers.resize(a_rDraft.m_apHeroClips.size());
    rBar.m_pSounds = a_rDraft.m_pSounds;

    auto* pGrip = rLevel.New<CKOBB>();
    pGrip->m_vHalfExtents = k_vGrip;
    pGrip->m_fRadius = LengthVector3(pGrip->m_vHalfExtents);
    pGrip->m_ui8VolumeKind = VolumeKind::k_Thing;
    pGrip->m_pOwner = &rBar;
    rBar.m_pHandleNode->AddChild(*pGrip);
    rBar.m_pGrabVolume = pGrip;
    rBar.m_fGrabVolumeHeight = -k_fGripBelowBar;
    return rBar;
}
