#pragma once

// What an effect looks like, for the objects that want to play it.

#include "core/CKCpntBase.h"

class CKFxDataBase : public CKClass<CKFxDataBase, CKCpntBase, 12, 193>
{
};
