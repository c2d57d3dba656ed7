#pragma once

// A sack that the buried-bonus group has put where a beacon is. It waits below the ground until somebody dives nearby,
// pops up and sinks again, unless a hero strikes it open.

#include "core/CKMath.h"
#include "levelobjects/collectibles/CKHkQ4CollectibleBase.h"

class CCollisionMeshBase;
class CKBoundingVolumeBase;
class CKBurriedBonusCpnt;
class CKGrpQ4BurriedBonus;
class CKHeroAccess;
class CKSoundList;

class CKHkQ4BurriedBonus : public CKClass<CKHkQ4BurriedBonus, CKHkQ4CollectibleBase, 2, 67>
{
public:
    enum Sound : u32
    {
        k_Struck,
        k_PopsUp,
        k_Sinks,
        k_Trap,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AttachSounds(CNode* a_pNode) override; // and all else that goes with the node
    void OnBirth() override;
    void OnDeath() override;
    void Update(const CKTimer& a_rTimer) override;

    bool IsBuried() const { return m_eStep == Step::Buried; }

    CNode* m_pVisual = nullptr;
    CCollisionMeshBase* m_pCollisionMesh = nullptr;
    CKBoundingVolumeBase* m_pHitVolume = nullptr;
    CKSoundList* m_pSoundList = nullptr;

private:
    enum class Step : u8
    {
        Buried,
        Rises,
        Lies,
        Sinks,
    };

    CKGrpQ4BurriedBonus* GetSacks() const;
    void SetThere(bool a_bThere) const;
    void SetHeight(f32 a_fTime);
    void WaitBelow(f32 a_fSeconds);
    void TellOfHeap(f32 a_fSeconds);
    void PopUp();
    void ComeAndGo(f32 a_fSeconds);
    bool FeelBlow(); // true: it is open, and gone
    void Open(const CKHeroAccess& a_rHero);
    void ThrowBonuses() const;

    const CKBurriedBonusCpnt* m_pKind = nullptr; // null while it is idle
    CKVector3 m_vSpot;
    Step m_eStep = Step::Buried;
    f32 m_fTimer = 0.0f; // until the next step
    f32 m_fPopDuration = 0.0f;
    f32 m_fHeightFactor = 1.0f;
    f32 m_fHitCooldown = 0.0f;
    f32 m_fHintTimer = 0.0f;
};
