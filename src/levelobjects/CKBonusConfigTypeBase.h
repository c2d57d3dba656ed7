#pragma once

// Where bonuses land that are thrown together, and how high they fly on their way.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

class CKSrvBonusBase;

// Bonuses of one kind, on their way out of the same thing.
struct CKBonusThrow
{
    CKSrvBonusBase& m_rService;
    u32 m_ui32Kind = 0;
    u32 m_ui32Count = 0;
    CKVector3 m_vStart;
    CKVector3 m_vDirection;
    CKVector3 m_vOrigin; // what they land around
    bool m_bAtOnce = false;
    bool m_bRandomPlaces = false;
};

class CKBonusConfigTypeBase : public CKClass<CKBonusConfigTypeBase, CKBaseObject, 12, 178>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    virtual void Spawn(const CKBonusThrow& a_rThrow) const = 0;

    u32 m_ui32LayoutId = 0;
    f32 m_fLift = 4.5f; // upwards at first, in m/s

protected:
    void ThrowTo(const CKBonusThrow& a_rThrow, const CKVector3& a_vLanding, bool a_bLast) const;
};

// On arms all around.
class CKBonusConfigTypeStar : public CKClass<CKBonusConfigTypeStar, CKBonusConfigTypeBase, 12, 190>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Spawn(const CKBonusThrow& a_rThrow) const override;

    f32 m_fFirstRadius = 0.9f; // of an arm's first bonus
    f32 m_fSecondRadius = 1.5f;
    u8 m_ui8Arms = 6;
    f32 m_fSpread = 0.3f; // aside, from end to end
};

// Into the direction of the throw.
class CKBonusConfigTypeCone : public CKClass<CKBonusConfigTypeCone, CKBonusConfigTypeBase, 12, 180>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Spawn(const CKBonusThrow& a_rThrow) const override;

    f32 m_fNearRadius = 1.2f;
    f32 m_fFarRadius = 2.2f;
    f32 m_fAngle = 70.0f; // degrees; 0: straight on
};
