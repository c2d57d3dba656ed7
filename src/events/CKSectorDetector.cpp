#include "events/CKSectorDetector.h"

#include "core/CKClass.h"
#include "events/CKDetectorBase.h"

static const CKClassDescriptor<CKSectorDetector> s_Descriptor;

void CKSectorDetector::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_apDetectors);
    std::erase(m_apDetectors, nullptr); // a damaged file
}
