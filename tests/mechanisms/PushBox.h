#pragma once

// Things to push on a meadow, and the hands for it.

#include "authoring/Copies.h"
#include "authoring/PushBlocks.h"
#include "camera/CKSrvCamera.h"
#include "mechanisms/push/CKHkPushStack.h"
#include "render/CAnimationDictionary.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "tests/mechanisms/MecaMeadow.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>

// For blocks and whatever else heroes push: all last as long.
inline CAnimationDictionary* AddPushingClips(CKLevelDraft& a_rLevel)
{
    std::vector<gfx::Clip> aClips(CKGrpPushStack::k_HeroClipCount);
    for (gfx::Clip& rClip : aClips)
    {
        rClip.m_fDuration = k_fPushSeconds;
        rClip.m_aTracks = {{{}}};
    }
    return AddDictionary(a_rLevel, std::move(aClips));
}

// Walls hang from its rim.
inline CDynamicGround& AddSolidTo(MecaMeadow& a_rBox, CNode& a_rNode, const CKVector3& a_vSize)
{
    CDynamicGround& rSolid = a_rBox.AddTop(a_rNode, 1.0f, a_vSize.y);
    const f32 x = 0.5f * a_vSize.x, z = 0.5f * a_vSize.z, y = a_vSize.y;
    rSolid.m_aVertices = {{-x, y, -z}, {x, y, -z}, {x, y, z}, {-x, y, z}};
    rSolid.m_aEdges = {{0, 1, -y, -y}, {1, 2, -y, -y}, {2, 3, -y, -y}, {3, 0, -y, -y}};
    rSolid.BuildIndex();
    return rSolid;
}

class PushBox : public MecaMeadow
{
public:
    using Block = CKHkPushStack;
    using Key = platform::Key;

    PushBox()
    {
        CAnimationDictionary* pClips = AddPushingClips(m_Draft);
        m_pGroup = &AddPushGroup(m_Draft, {.m_apHeroClips = {pClips, pClips}});
        for (const u32 hero : {0u, 1u})
            GiveClips(hero);
    }

    CDynamicGround& AddSolid(CNode& a_rNode, const CKVector3& a_vSize) { return AddSolidTo(*this, a_rNode, a_vSize); }
    template <class Kind = Block>
    Kind& AddBlock(const CKVector3& a_vFoot)
    {
        auto& rBlock = *m_Draft.New<Kind>();
        m_pGroup->AddMember(&rBlock);
        rBlock.m_pGroup = m_pGroup;
        rBlock.m_pNode = &AddNode(a_vFoot);
        rBlock.m_ui32Sector = 1;
        rBlock.m_v3HomePosition = a_vFoot;
        rBlock.m_ui32Flags |= Block::k_HeldByButton;
        rBlock.m_pCollisionMesh = &AddSolid(*rBlock.m_pNode, {0.9f, 1.0f, 0.9f});
        return rBlock;
    }
    Block& GetBlock(u32 a_ui32Index = 0) { return *Get<CKGrpPushStack>().GetStacks()[a_ui32Index]; }
    Block& FindBlock(const CKVector3& a_vHome)
    {
        const auto apBlocks = Get<CKGrpPushStack>().GetStacks();
        return **std::ranges::find(apBlocks, a_vHome, &Block::m_v3HomePosition);
    }

    void Wait(f32 a_fSeconds) // without a picture
    {
        const f64 frame = m_fFrame / f64(Pages().m_pClock->m_fTimeScale);
        for (f64 left = f64(a_fSeconds) / m_fFrame; left > 0.5; --left)
        {
            Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene;
            StepFrame(frame);
        }
    }

    // With the key that leads there in the picture.
    void Push(const CKVector3& a_vWay, f32 a_fSeconds)
    {
        const Key eKey = FindKey(a_vWay);
        PressKey(eKey);
        Wait(a_fSeconds);
        ReleaseKey(eKey);
    }
    static Key FindKey(const CKVector3& a_vWay)
    {
        CKVector3 vAhead = FlattenXZ(Pages().m_pSrvCamera->GetCameraDirection());
        NormalizeVector3(vAhead);
        const CKVector3 vLeft = CrossVector3(k_vWorldUp, vAhead);
        const f32 ahead = DotVector3(a_vWay, vAhead), left = DotVector3(a_vWay, vLeft);
        return std::abs(ahead) > std::abs(left) ? (ahead > 0.0f ? Key::W : Key::S) : left > 0.0f ? Key::A : Key::D;
    }
    static Key FindKeyOfSecond(const CKVector3& a_vWay)
    {
        const Key eKey = FindKey(a_vWay);
        return eKey == Key::W ? Key::Up : eKey == Key::S ? Key::Down : eKey == Key::A ? Key::Left : Key::Right;
    }
    // Behind the block that he is to push that way.
    void TakeHold(const CKVector3& a_vFacing, Block& a_rBlock)
    {
        GetHero().PlaceAt(a_rBlock.GetFoot() - a_vFacing * 0.9f, a_vFacing);
        Pages().m_pSrvCamera->OnLevelRestart();
        Wait(0.3f);
        PressKey(Key::F);
        Wait(0.9f);
    }
    u32 CountBlockedCells()
    {
        u32 count = 0;
        for (const CKPFGraphNode* pNode : Pages().m_pSrvPathFinding->m_apNodes)
            pNode->m_Area.ForCells(pNode->m_Box,
                                   [&](CKPFCell a_Cell) { count += pNode->m_Area.m_Grid.GetCell(a_Cell) >> 3 & 1; });
        return count;
    }

    CKGrpPushStack* m_pGroup = nullptr;
};
