#pragma once

// Messages that several classes obey or send. What only one class obeys is an enum in that class.

#include "core/CKMath.h"
#include "core/CKMessage.h"

enum CKSharedMessage : u16
{
    // CKContactList: what has touched the receiver's volumes in this frame.
    k_MsgContacts = 0x300,
    k_MsgProjectileHits = 0x301,

    // Somebody looks for a target.
    k_MsgGetTargetPoint = 0x400,   // CKAimRequest: where to aim
    k_MsgCanBeTargeted = 0x402,    // CKAimCount; k_Refused: not now
    k_MsgGetAimPointCount = 0x403, // CKAimCount, of a ball; not handled: no target
    k_MsgGetAimPoint = 0x404,      // CKAimRequest, of a ball; k_Refused: not this point
    k_MsgKickedAt = 0x405,         // the ball that comes flying

    k_MsgStartScene = 0x500, // a cinematic scene

    k_MsgSetDamage = 0x903, // a number
    k_MsgGetDamage = 0x904, // CKDamageRequest

    // A hero and what he holds on to.
    k_MsgHeroGrab = 0x93F,    // the hero who takes hold
    k_MsgHeroRelease = 0x940, // the hero who lets go

    // What each object that can be used makes of them is its own matter.
    k_MsgSwitchOn = 0x996,
    k_MsgSwitchOff = 0x997,
    k_MsgStart = 0x998,
    k_MsgStop = 0x999,
    k_MsgSetEnd = 0x99A,   // as if it had run through
    k_MsgSetStart = 0x99B, // as if it had never begun

    k_MsgCameraReleased = 0xC46,  // the camera that the receiver held shows something else
    k_MsgHeroRoleChanged = 0xC4D, // the hero whom the receiver owns leads now, or follows
    k_MsgWriteState = 0x1000,
    k_MsgReadState = 0x1001,

    k_MsgGetPrompt = 0x2666, // CKPromptRequest: what to offer to a hero who stands there
};

struct CKAimCount
{
    u8 m_ui8Count = 1;
};

struct CKAimRequest
{
    u8 m_ui8Index = 0;  // which of the receiver's points
    CKVector3 m_vPoint; // the receiver's place at first
    u32 m_ui32Word = 0; // the receiver's own; comes back to it with the blow
    CKBaseObject* m_pAsker = nullptr;
};

struct CKDamageRequest
{
    u32 m_ui32Damage = 0; // 0: destroyed, or not damaged at all
};

struct CKPromptRequest
{
    CKBaseObject* m_pPrompt = nullptr; // null: nothing to offer
    u32 m_ui32Hero = 0;
    u32 m_ui32Value = 0; // a price, for example
    u32 m_ui32Side = 0;
};
