#pragma once

// A mesh that follows a skeleton.

#include "render/CGeometry.h"

class CSkinGeometry : public CKClass<CSkinGeometry, CGeometry, 10, 3>
{
public:
    void SetHierarchy(gfx::Hierarchy* a_pHierarchy);
};
