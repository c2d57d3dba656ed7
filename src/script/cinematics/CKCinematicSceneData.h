#pragma once

// One actor of a scene.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"
#include "world/CKBeaconRef.h"

class CAnimationDictionary;
class CKHkBase;
struct CKShadowCasterInfo;

class CKCinematicSceneData : public CKClass<CKCinematicSceneData, CKBaseObject, 12, 42>
{
public:
    enum Flag : u8
    {
        k_Held = 1 << 0,           // he does nothing of his own while the scene plays
        k_KeepsTransform = 1 << 2, // he stands as before when it is over
    };

    void TransferBody(CKBodyIo& a_rIo) override;

    CKHkBase* m_pObject = nullptr;
    CAnimationDictionary* m_pAnimations = nullptr; // that the steps count
    u8 m_ui8Flags = 0;
    CKBeaconRef m_Beacon;                          // kept from the file, used by nobody
    CKShadowCasterInfo* m_pShadowCaster = nullptr; // while he is held
    CKMatrix m_SavedTransform;
    bool m_bTransformSaved = false;
};
