#pragma once

// Base of enemies: where they stand, and the life between their pool and the fight.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"

class CKHkEnemyBase : public CKClass<CKHkEnemyBase, CKHkBase, 2, 80>
{
public:
    enum EnemyFlag : u32 // in the object's flag word
    {
        k_Released = 1 << 3, // its frames do nothing
        k_OutOfPlay = 1 << 4,
        k_Fell = 1 << 6,
    };

    void Activate() override; // only those that are active can be found by others
    void Deactivate() override;

    virtual bool IsInPicture() const; // whatever draws him: heroes only see him then

    u8 m_ui8Type = 0;
    CKVector3 m_vPosition;
    CKVector3 m_vVelocity; // of his own walk; while he moves, he and a hero make room for each other
};
