#pragma once

// One of the weathers that a level can have.

#include "core/CKCpntBase.h"
#include "fx/nodes/CCloudsNodeFx.h"

class CKWeatherPreset : public CKClass<CKWeatherPreset, CKCpntBase, 6, 39>
{
public:
    enum Flag : u8
    {
        k_NoSky = 1 << 0,
        k_NoLayer = 1 << 1,
        k_NoThirdNode = 1 << 2,
        k_Clouds = 1 << 3, // only such a weather may come little by little
    };
    struct Look
    {
        CCloudSettings m_Clouds;
        CKColour m_SkyColour; // of the whole picture's background where there is no sky
        CKColour m_LayerColour;
        CKVector2 m_vScroll; // of the layer, in textures a second
        u8 m_ui8Flags = k_Clouds | k_NoLayer;
    };

    void TransferBody(CKBodyIo& a_rIo) override;

    Look m_Look;
};
