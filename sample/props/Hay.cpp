#include "sample/props/Hay.h"

#include "authoring/GivingWay.h"
#include "mechanisms/CKHkCrumblyZone.h"
#include "sample/props/Palette.h"
#include "world/CCollisionMeshBase.h"

namespace
{
constexpr f32 k_fHeight = 1.5f;

// Tousled, with a fork that somebody has left in it.
Model MakeHeap(f32 a_fTurn)
{
    constexpr f32 r = k_fHayHeapRadius;
    Model heap, fork, turned;
    heap.AddRound(k_Straw, 11, 5,
                  [](f32 a_fAround, f32 a_fUp)
                  {
                      const f32 tousled = 1.0f + 0.09f * std::sin(a_fAround * 5.0f * k_fTwoPi + 9.0f * a_fUp);
                      return GetBearing(360.0f * a_fAround) * (1.12f * r * std::sqrt(1.0f - a_fUp) * tousled) +
                             k_vUpwards * (k_fHeight * a_fUp - 0.12f);
                  });
    for (f32 turn = 0.0f; turn < 360.0f; turn += 45.0f)
        heap.AddBeam(k_Straw, GetBearing(turn) * (0.85f * r) + k_vUpwards * 0.25f,
                     GetBearing(turn + 14.0f) * (1.3f * r) + k_vUpwards * 0.02f, 0.1f);
    fork.AddBeam(k_Planks, {0.15f, 0.9f, 0.2f}, {0.75f, 2.3f, 0.5f}, 0.07f);
    turned.Add(heap, Place());
    turned.Add(fork, Place{{}, a_fTurn});
    return turned;
}
} // namespace

CKHkCrumblyZone& AddHayHeap(Stage& a_rStage, const Place& a_rPlace, CKExplosionFxData* a_pBurstFx,
                            CKSoundList* a_pSounds)
{
    Model heap = MakeHeap(a_rPlace.m_fHeading);
    heap.AddSolidPost({}, k_fHayHeapRadius, k_fHeight);
    CKHkCrumblyZone& rHay =
        AddCrumblingZone(a_rStage, a_rStage.m_Land.Drop(Place{a_rPlace.m_vPoint}),
                         {.m_Whole = std::move(heap), .m_Dust = {0.95f, 0.8f, 0.42f}, .m_pSounds = a_pSounds});
    rHay.m_pIntactMesh->m_ui16Flags |= CCollisionMeshBase::k_Slender; // one looks over it
    rHay.m_pCrumbleFxData = a_pBurstFx;
    return rHay;
}
