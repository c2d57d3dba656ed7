#include "ui/menu/CKMenuMessageBox.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKMenuMessageBox> s_Descriptor;

CKMenuMessageBox::CKMenuMessageBox() : CKClass({.m_ui32BoundObjects = k_BoundCount, .m_ui32OutMessages = k_OutCount}) {}

void CKMenuMessageBox::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
}

void CKMenuMessageBox::Open()
{
    Super::Open();
}

void CKMenuMessageBox::OnWidgetState(u8, u8, u8) {}
