#pragma once

// Base of what takes part in a puzzle of light: rays, mirrors that pass them on, and receptacles that they open.
//
// Light goes one piece further in each frame: a ray looks for the piece that it aims at and tells it so, again and
// again until it is lit.

#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"
#include "world/CKGroundHit.h"

class CKHkLightBase;
class CKLightMecaCpnt;
class CSGHotSpot;

// With k_MsgSwitchOn, from a ray to what it aims at, and back.
struct CKLightContact
{
    enum class Kind : u8
    {
        Arrives,
        Leaves,
        ArrivesAnyway, // wherever on the piece
    };

    Kind m_eKind = Kind::Arrives;
    CKHkLightBase* m_pSender = nullptr;
};

// With k_MsgSwitchOff, from a ray to the mirror that it belongs to.
struct CKLightLanding
{
    const CKVector3* m_pPoint = nullptr; // of what it has lit; null: nothing
};

class CKHkLightBase : public CKClass<CKHkLightBase, CKHkMecaBase, 2, 2>
{
public:
    enum LightFlag : u8
    {
        k_CanBeLit = 1 << 1, // rays look for it
        k_StaysVisible = 1 << 2,
        k_On = 1 << 3,
        k_Lit = 1 << 4,
        k_LitForGood = 1 << 5, // until the level begins anew
        k_NoBeam = 1 << 6,     // of a ray: only its motes are seen
    };
    static constexpr u32 k_ui32IsOn = 156, k_ui32IsLit = 157; // conditions

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void OnLevelRestart() override { ResetLightState(); }
    void Activate() override;
    void Deactivate() override;
    virtual void MarkHit(f32 a_fTime);

    bool IsOn() const { return m_ui8LightFlags & k_On; }
    bool IsLit() const { return m_ui8LightFlags & k_Lit; }
    void SetLightFlag(LightFlag a_eFlag, bool a_bOn)
    {
        m_ui8LightFlags = u8(a_bOn ? m_ui8LightFlags | a_eFlag : m_ui8LightFlags & ~a_eFlag);
    }
    CKVector3 GetAimSpot() const; // where rays aim
    bool IsReachedBy(const CKHkLightBase& a_rRay) const;

    // --- From the level's file
    u8 m_ui8LightFlags = 0;
    f32 m_fBeamWidth = 0.25f;
    f32 m_fAimRadius = 0.35f;
    f32 m_fMaxLength = 30.0f; // of a ray
    f32 m_fLightDelay = 1.0f; // until it is lit
    CKLightMecaCpnt* m_pLightCpnt = nullptr;
    CSGHotSpot* m_pAimHotSpot = nullptr;
    CSGHotSpot* m_pExitHotSpot = nullptr; // of a mirror; its up axis is the mirror's normal
    CKHkLightBase* m_pLinked = nullptr;   // the turning mirror that a ray comes from
    CKEventList m_OnEvents;
    CKEventList m_OffEvents;

    // --- From frame to frame
    CKVector3 m_v3BeamEnd;
    f32 m_fHitTime = 0.0f; // since when a ray aims at it
    bool m_bHit = false;

protected:
    void ResetLightState();
    void TellDropped(CKHkLightBase& a_rRay); // which may light it again
    static void PlaceRay(const CKHkLightBase& a_rRay, const CKVector3& a_vPoint, const CKVector3& a_vWay);
    static f32 GetNow();
};
