#pragma once

// What others send to a hero with their messages.

#include "core/CKMath.h"

class CKBaseObject;

// Somebody would like to hold him.
struct CKHeroAttachRequest
{
    CKBaseObject* m_pOwner = nullptr;
    u8 m_ui8Mode = 0; // CKHeroAccess::AttachMode
};

struct CKHeroPlace
{
    CKVector3 m_vPosition;
    CKVector3 m_vDirection;
};
