#include "levelobjects/CKWeatherPreset.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKWeatherPreset> s_Descriptor;

void CKWeatherPreset::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_Look.m_Clouds, m_Look.m_LayerColour, m_Look.m_SkyColour, m_Look.m_ui8Flags, m_Look.m_vScroll);
}
