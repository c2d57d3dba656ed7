#pragma once

// A cushion of moss. It puffs at whoever touches it and shoves him away. Mist and sounds may hang over it.

#include "core/CKMath.h"
#include "mechanisms/CKHkMecaBase.h"
#include "world/CKTimedContacts.h"

#include <array>
#include <vector>

class CCollisionMeshBase;
class CFogBoxNodeFx;
class CKBoundingVolumeBase;
class CKSoundList;
class CParticlesNodeFx;

class CKHkMoss : public CKClass<CKHkMoss, CKHkMecaBase, 2, 138>
{
public:
    static constexpr u32 k_ui32Present = 1 << 3; // in the object's flags

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;
    void AttachSounds(CNode* a_pNode) override;

    virtual bool IsMossAllowed() const { return true; } // else it isn't there
    bool IsPresent() const { return m_ui32Flags & k_ui32Present; }

    // --- From the level's file
    CCollisionMeshBase* m_pWalkMesh = nullptr; // who stands on it touches the moss
    CKBoundingVolumeBase* m_pVolume = nullptr;
    CParticlesNodeFx* m_pTouchFx = nullptr; // hangs from the object's node
    CFogBoxNodeFx* m_pFogBox = nullptr;
    CParticlesNodeFx* m_pAmbientFx = nullptr;
    CKSoundList* m_pSounds = nullptr; // around it, and two of its touch
    std::vector<CParticlesNodeFx*> m_ppFxNodes;
    f32 m_fTouchFxDuration = 0.0f; // 0: a burst
    CKVector3 m_v3VolumeOffset;
    CKVector3 m_v3VolumeExtent = {0.5f, 0.5f, 0.5f};
    u8 m_ui8Damage = 1;                               // to who is driven by a player
    std::array<f32, 3> m_v3Push = {4.0f, 3.0f, 1.0f}; // speed, up, how it is braked
    f32 m_fNearDist = 4.0f;                           // of the leader
    f32 m_fFarDist = 20.0f;
    CKVector2 m_vEmitWidths = {1.0f, 1.0f}; // of where the ambient particles are born: near and far
    CKVector2 m_vEmitHeights = {1.0f, 1.0f};
    f32 m_fBlockHalfRight = 0.0f; // where nobody finds a way; 0: nowhere
    f32 m_fBlockHalfAt = 0.0f;

private:
    void SetMossActive(bool a_bOn);
    void SetVolumeOn(bool a_bOn);
    void BlockPaths(bool a_bOn) const;
    void FeelTouches(f32 a_fTime);
    void PuffAt(const CKVector3& a_vPoint, bool a_bNew);
    void FollowLeader();
    void UpdateAmbience();

    CKTimedContacts m_Touchers;
    f32 m_fTouchTimer = 0.0f;
};

// It is there from a stage of the story on.
class CKHkQ4Moss : public CKClass<CKHkQ4Moss, CKHkMoss, 2, 139>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    bool IsMossAllowed() const override;

    u8 m_ui8StoryStage = 0;
};
