#pragma once

// Keeps those who walk in a crowd apart: tells each of them in every frame which way the others push it.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

#include <vector>

class CSGMovable;

struct CKAvoider
{
    void TransferBody(CKBodyIo& a_rIo);

    f32 m_fRadius = 0.0f;
    f32 m_fWeight = 1.0f; // of two, the lighter one gives way more
    const CSGMovable* m_pNode = nullptr;
    CKVector3 m_vPush = {};  // level; 0 where the circles touch, at most 1
    u32 m_ui32PushCount = 0; // how many push
};

class CKSrvAvoidance : public CKClass<CKSrvAvoidance, CKSrvBase, 1, 9>
{
public:
    static constexpr std::size_t k_MostAvoiders = 50;

    CKSrvAvoidance();
    ~CKSrvAvoidance() override;
    void Unload() override;
    void Update(const CKTimer& a_rTimer) override;

    // One too many is passed over. The owner takes it away again, at the latest when its sector goes.
    void AddAvoider(CKAvoider* a_pAvoider);
    void RemoveAvoider(CKAvoider* a_pAvoider);

private:
    std::vector<CKAvoider*> m_apAvoiders;
};
