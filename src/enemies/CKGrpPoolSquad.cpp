#include "enemies/CKGrpPoolSquad.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"

static const CKClassDescriptor<CKGrpPoolSquad> s_Descriptor;

void CKGrpPoolSquad::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
}
