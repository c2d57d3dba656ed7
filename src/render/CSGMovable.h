#pragma once

// A scene node with a place in the world.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

class CSGMovable : public CKClass<CSGMovable, CKBaseObject, 11, 5>
{
public:
    u8 IsFileOwned() const override { return 0; }

    void SetModellingMatrix(const CKMatrix& a_rMatrix) { m_Modelling = a_rMatrix; }
    const CKMatrix& GetWorldMatrix() { return m_Modelling; }
    CKVector3 GetWorldPosition() { return GetWorldMatrix().position; }

private:
    CKMatrix m_Modelling;
};
