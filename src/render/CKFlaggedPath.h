#pragma once

// A curve with flags, whose events are fired as somebody passes them, and with banks.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"
#include "events/CKEventList.h"

#include <vector>

class CKSplineBase;

class CKFlaggedPath : public CKClass<CKFlaggedPath, CKBaseObject, 12, 23>
{
public:
    struct RollKey
    {
        u32 m_ui32Flag = 0; // the key lies where this flag does
        f32 m_fRoll = 0.0f; // degrees
    };

    void TransferBody(CKBodyIo& a_rIo) override;

    f32 GetLength() const;
    // Moves to a distance and fires the flags on the way, in either direction.
    void Evaluate(CKVector3& a_rvPoint, f32 a_fDistance, CKVector3* a_pvTangent = nullptr, CKVector3* a_pvUp = nullptr);
    void EvaluateQuiet(CKVector3& a_rvPoint, f32 a_fDistance, CKVector3* a_pvTangent = nullptr,
                       CKVector3* a_pvUp = nullptr);

    f32 GetRollAt(f32 a_fDistance) const;    // between the keys
    f32 GetStepValue(f32 a_fDistance) const; // of the last key that was passed

    CKSplineBase* m_pCurve = nullptr;
    f32 m_fCurrentDistance = 0.0f;
    std::vector<f32> m_aFlagDistances; // ascending
    std::vector<CKEventList> m_aFlagEvents;
    std::vector<RollKey> m_RollKeys;

private:
    struct Place
    {
        f32 m_fDistance = 0.0f;
        f32 m_fRoll = 0.0f;
    };
    bool IsSound() const;
    Place GetPlace(const RollKey& a_rKey) const { return {m_aFlagDistances[a_rKey.m_ui32Flag], a_rKey.m_fRoll}; }
    std::size_t CountFlagsBefore(f32 a_fDistance) const;
    CKVector3 GetUp(f32 a_fDistance, const CKVector3& a_vTangent) const;
};
