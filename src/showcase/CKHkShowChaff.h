#pragma once

// A scarecrow who has woken and takes heroes for crows. He hides behind something, leaps out when he is told to, and
// hops after them on his post. Beaten, he falls apart into straw and a hat.
//
// His node stands where he hides.

#include "events/CKEventList.h"
#include "fx/shadow/CKShadowCasterInfo.h"
#include "showcase/CKHkShowDummy.h"

class CKBonusData;
class CKShadowCpnt;
class CKSoundList;

class CKHkShowChaff : public CKClass<CKHkShowChaff, CKHkShowDummy, 2, 430>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Update(const CKTimer& a_rTimer) override;
    bool IsTargetable() const override { return m_ePart == Part::Fights && Super::IsTargetable(); }

    void ComeOut();
    void SetFighting(bool a_bFights) { m_bFights = a_bFights; } // or he only hops up and down, and looks dangerous
    bool IsHiding() const { return m_ePart == Part::Hides; }
    bool IsBeaten() const { return m_ePart == Part::FellApart; }

    // --- From the level's file
    CKVector3 m_vLanding;      // where he leaps to
    CNode* m_pStraw = nullptr; // these are left of him
    CNode* m_pHat = nullptr;
    CKExplosionFxData* m_pBurstFx = nullptr; // as he falls apart
    CKSoundList* m_pSounds = nullptr;        // of his post on the ground, of a leap
    CKBonusData* m_pLoot = nullptr;          // which he had in his pockets
    CKBonusData* m_pCure = nullptr;          // and this, for heroes who are hurt
    CKEventList m_CureEvents;                // it lies there
    CKShadowCpnt* m_pShadow = nullptr;

protected:
    void Walk(f32 a_fFrameTime) override;
    void TakeBlow(const CKHitRecord& a_rHit, const CKVector3& a_vFrom) override;
    void Recover() override {} // only by hiding again

private:
    enum class Part : u8
    {
        Hides,
        Leaps,
        Fights,
        FellApart,
    };

    void Hide();
    void Leap();
    void FallApart();
    void ShowRemains();
    void PlaySound(std::size_t a_Index) const;
    const CKHeroAccess* FindFoe() const;
    CKVector3 GetElbowRoom() const; // away from others of his kind

    Part m_ePart = Part::Hides;
    bool m_bFights = true;
    f32 m_fTime = 0.0f; // of this part
    f32 m_fHop = 0.0f;  // 0 to 1
    f32 m_fDazed = 0.0f;
    CKHeroAccess* m_pBeatenBy = nullptr;
    CKShadowCasterInfo m_ShadowInfo;
};
