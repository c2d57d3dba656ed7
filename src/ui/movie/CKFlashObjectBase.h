#pragma once

// Something that a movie has under a name, for the engine's objects to refer to.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

#include <string>

class CKFlashUI;

// Where an element stands in the picture.
struct CFlashPlacement
{
    CKVector2 m_vPosition; // 0 to 1 from the lower left corner
    CKVector2 m_vSize = {1.0f, 1.0f};
    CKColour m_Color = {255, 255, 255, 255};
};

class CKFlashObjectBase : public CKClass<CKFlashObjectBase, CKBaseObject, 13, 29>
{
public:
    static constexpr i32 k_i32NoLabel = -1;

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    virtual void Reset() { m_i32Label = k_i32NoLabel; }
    virtual bool GetPlacement(CFlashPlacement& a_rPlacement) const { return false; } // false: it isn't seen

    std::string m_sName;
    i32 m_i32Label = k_i32NoLabel; // the movie's number for the name
    CKFlashUI* m_pOwner = nullptr;
    u8 m_ui8Flags = 0;
};
