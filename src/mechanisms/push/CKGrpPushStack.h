#pragma once

// Blocks of one size that heroes push, and what the heroes have for it: each has clips, and a rig that moves him and
// the block together. A rig is a skeleton without a model, which has to be always animated. It stands where the block
// was when the move began, and its z is the way that he pushes.

#include "core/CKMath.h"
#include "engine/CKGrpBase.h"

#include <algorithm>
#include <array>
#include <span>
#include <vector>

class CAnimatedNode;
class CAnimationDictionary;
class CKHeroAccess;
class CKHkPushStack;
class CKInputIconFxData;
class CKSoundList;
class CNode;
class CParticlesNodeFx;
class CSGHotSpot;
namespace gfx
{
struct Clip;
}

class CKGrpPushStack : public CKClass<CKGrpPushStack, CKGrpTreeBase, 4, 9>
{
public:
    // On the rig. Two friends hold on to two of the handles: A and B, or C in place of the one that is in the way.
    enum Spot : u8
    {
        k_BlockSpot,
        k_HeroSpot,
        k_HandleA,
        k_HandleB,
        k_HandleC,
        k_SpotCount
    };
    // Those of four come in this order: he pushes it, pulls it, moves it to +x and to -x of the rig. In the last two
    // columns he lets go at the end.
    enum RigClip : u32
    {
        k_RestRig,
        k_MoveRig = 1,
        k_AsideAloneRig = 5, // to +x, -x; he stays
        k_HeaveRig = 7,      // with a block above or below
        k_TeamRig = 11,      // ahead with one friend, with two; the same to -x, +x
        k_PushOverRig = 17,  // an edge
        k_StrainRig = 18,
        k_AsideOverRig = 23, // to +x, -x
        k_RigClipCount = 25
    };
    enum HeroClip : u32
    {
        k_HoldClip,
        k_HoldFleeingClip,
        k_MoveClip = 2,
        k_AsideAloneClip = 6,
        k_BlockedClip = 8,
        k_StrainClip = 12,
        k_HeaveClip = 16,
        k_BlockedHeaveClip = 20,
        k_TeamClip = 24, // by place: six of them
        k_BraceClip = 30,
        k_ChaseClip = 31, // of a block that runs away: four of them, as it drags him, runs ahead and to either side
        k_RecoverClip = 35,
        k_RefuseClip = 36,
        k_HeroClipCount = 37
    };

    CKGrpPushStack();
    i32 GetParentClassId() const override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Unload() override;
    void OnLevelStart() override;
    void Activate() override;
    void Deactivate() override { ShowRigs(false); }
    void Update(const CKTimer& a_rTimer) override;

    // Each hero holds one block at a time. False: he holds another one, or has no rig.
    bool Claim(CKHkPushStack& a_rStack, const CKHeroAccess& a_rHero);
    void Release(const CKHkPushStack& a_rStack, const CKHeroAccess& a_rHero);
    // The block in front of a player's hero that he could reach.
    const CKHkPushStack* GetReachedBy(u32 a_ui32Player) const;
    bool IsReached(const CKHkPushStack& a_rStack) const
    {
        return std::ranges::find(m_apReached, &a_rStack) != m_apReached.end();
    }
    CKHkPushStack* FindByMesh(const CKBaseObject* a_pMesh) const; // that it belongs to
    std::span<CKHkPushStack* const> GetStacks() const { return m_apStacks; }

    // The rig takes the pose at once. Its spots are where the clip has them then.
    void PoseRig(const CKHeroAccess& a_rHero, const CKMatrix& a_rPlace, const gfx::Clip* a_pClip, f32 a_fTime) const;
    CKMatrix GetSpot(Spot a_eSpot, const CKHeroAccess& a_rHero) const;
    const gfx::Clip* GetRigClip(u32 a_ui32Clip) const;
    const gfx::Clip* GetHeroClip(const CKHeroAccess& a_rHero, u32 a_ui32Clip) const;
    f32 GetHeroOffset(const CKHeroAccess& a_rHero) const; // towards the block

    // A sign that bobs between two points, as long as somebody asks for it in every frame.
    void SetIndicator(const CKHkPushStack& a_rStack, const CKVector3& a_vFrom, const CKVector3& a_vTo);

    // --- From the level's file
    std::vector<CAnimatedNode*> m_apHeroRigs; // by slot, like all that follow it but the rigs' clips
    CAnimationDictionary* m_pRigClips = nullptr;
    std::vector<CAnimationDictionary*> m_apHeroClips;
    std::array<std::vector<CSGHotSpot*>, k_SpotCount> m_aapSpots;
    std::vector<f32> m_afHeroHeights;
    CKSoundList* m_pSounds = nullptr; // whoever waits for help calls, one sound a hero
    CParticlesNodeFx* m_pIndicatorFx = nullptr;
    CParticlesNodeFx* m_pDustFx = nullptr; // below a block that doesn't move
    CNode* m_pIndicatorNode = nullptr;
    CKInputIconFxData* m_pGrabIconData = nullptr;
    CKInputIconFxData* m_pTeamIconData = nullptr;
    u8 m_ui8Width = 1; // of a block, in cells
    f32 m_fIndicatorPeriod = 0.5f;
    CKVector3 m_vIndicatorScale = {0.15f, 0.15f, 0.15f};
    f32 m_fIndicatorBob = 0.1f;
    f32 m_fIndicatorLift = 0.3f;

private:
    void ShowRigs(bool a_bOn);
    void FindReached();
    void UpdateIndicator(f32 a_fSeconds);

    std::vector<CKHkPushStack*> m_apStacks;               // all members
    std::vector<const CKHkPushStack*> m_apHeld;           // by slot
    std::array<const CKHkPushStack*, 2> m_apReached = {}; // by player
    const CKHkPushStack* m_pIndicatorStack = nullptr;
    bool m_bIndicatorWanted = false;
    CKVector3 m_vIndicatorFrom;
    CKVector3 m_vIndicatorTo;
    f32 m_fIndicatorTime = 0.0f;
};
