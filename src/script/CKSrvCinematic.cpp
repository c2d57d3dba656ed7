#include "script/CKSrvCinematic.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKSrvCinematic> s_Descriptor;

CKSrvCinematic::CKSrvCinematic()
{
    Pages().SetSrvCinematic(this);
}

CKSrvCinematic::~CKSrvCinematic()
{
    Pages().SetSrvCinematic(nullptr);
}

bool CKSrvCinematic::ConfirmVideoSkip(CKVideoPlayerBase&) const
{
    return false;
}
