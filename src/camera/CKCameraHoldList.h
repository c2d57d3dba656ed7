#pragma once

// Those who drive the view at the moment. While there is one, the camera service chooses no camera of its own.

#include "core/CKTypes.h"

#include <array>

class CKBaseObject;

class CKCameraHoldList
{
public:
    void AddUnique(CKBaseObject* a_pObject);    // a full list stays as it is
    bool Remove(const CKBaseObject* a_pObject); // false: it wasn't listed
    bool Contains(const CKBaseObject* a_pObject) const;
    bool IsEmpty() const { return m_ui32Count == 0; }

    CKBaseObject* const* begin() const { return m_apObjects.data(); }
    CKBaseObject* const* end() const { return begin() + m_ui32Count; }

private:
    std::array<CKBaseObject*, 4> m_apObjects = {};
    u32 m_ui32Count = 0;
};
