#include "ui/movie/CFlashHotSpot.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CFlashHotSpot> s_Descriptor;

void CFlashHotSpot::Unload() {}
void CFlashHotSpot::TransferBody(CKBodyIo& a_rIo) {}
void CFlashHotSpot::AfterLoad(CKLoadContext a_eContext) {}
void CFlashHotSpot::SetHidden(bool a_bHidden) {}
void CFlashHotSpot::Place() {}
