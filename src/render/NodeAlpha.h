#pragma once

#include "core/CKTypes.h"

class CNode;

// Fades all geometries of a node, which may be null. It can also be hidden at 0, and shown otherwise.
void SetChildrenAlpha(CNode* a_pNode, u8 a_ui8Alpha, bool a_bHideAtZero = false);
