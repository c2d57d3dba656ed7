#pragma once

// A cage that the bird-cage group has put where a beacon is. It is a stack of pieces with a bird in each. A blow breaks
// one piece and lets its bird out, and those above come down.

#include "core/CKMath.h"
#include "levelobjects/collectibles/CKHkQ4CollectibleBase.h"

#include <array>

class CCollisionMeshBase;
class CKBoundingVolumeBase;
class CKGrpQ4BirdCage;
class CKHkQ4BirdZone;

class CKHkQ4BirdCage : public CKClass<CKHkQ4BirdCage, CKHkQ4CollectibleBase, 2, 121>
{
public:
    static constexpr u32 k_ui32MostPieces = 7;

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void OnBirth() override;
    void OnDeath() override;
    void Update(const CKTimer& a_rTimer) override;
    bool IsReleasable() const override; // nobody stands below it

    u32 GetPieceCount() const { return m_ui32PieceCount; }

    CCollisionMeshBase* m_pCollisionMesh = nullptr; // a level top with walls that hang from it

private:
    struct Piece
    {
        CNode* m_pNode = nullptr;
        CKBoundingVolumeBase* m_pVolume = nullptr;
    };

    CKGrpQ4BirdCage* GetCages() const;
    CKVector3 GetPlace(f32 a_fHeight) const { return m_vPosition + k_vWorldUp * a_fHeight; }
    f32 GetPieceHeight() const;
    f32 GetBirdHeight() const;

    void Build();
    void Place(Piece& a_rPiece, f32 a_fHeight) const;
    void SetVolumesEnabled(bool a_bOn) const;
    void FitMesh() const;
    void GiveBack(const Piece& a_rPiece) const;
    void FeelBlows();
    void BreakPiece(u32 a_ui32Piece, const CKVector3& a_vDirection);
    void StoreCount();
    void DropPieces(f32 a_fFrameTime);
    void Chirp(f32 a_fFrameTime);

    CKVector3 m_vPosition;
    CKVector3 m_vHeading;
    u32 m_ui32Zone = 0;
    u32 m_ui32Look = 0;
    u32 m_ui32PieceCount = 0;
    std::array<Piece, k_ui32MostPieces> m_aPieces; // the lowest one first
    bool m_bDropping = false;
    f32 m_fChirpTimer = 0.0f;
};
