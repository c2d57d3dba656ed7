#include "ui/movie/CKFlashMessage.h"

#include "core/CKClass.h"
#include "ui/movie/CKFlashEvents.h"
#include "ui/movie/CKFlashUI.h"

static const CKClassDescriptor<CKFlashMessageOut> s_MessageOut;
static const CKClassDescriptor<CKFlashMessageIn> s_MessageIn;

void CKFlashMessageOut::Send() const
{
    if (m_pOwner)
        m_pOwner->PostMessage(m_i32Label);
}

void CKFlashMessageIn::Unload()
{
    Super::Unload();
    m_apReactions.clear();
}

void CKFlashMessageIn::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Counted<u32>(m_apReactions);
}
