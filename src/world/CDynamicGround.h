#pragma once

// Ground that carries those who stand on it: ground hits move with it.

#include "world/CCollisionMeshBase.h"

class CDynamicGround : public CKClass<CDynamicGround, CCollisionMeshBase, 12, 19>
{
};
