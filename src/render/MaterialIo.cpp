#include "render/MaterialIo.h"

#include "render/TextureIo.h"

void TransferBody(CKBodyIo& a_rIo, gfx::Ref<gfx::Material>& a_rpMaterial)
{
    if (a_rIo.IsReading() || !a_rpMaterial)
        a_rpMaterial = gfx::Material::Create();
    gfx::Material& rMaterial = *a_rpMaterial;
    a_rIo.Fields(rMaterial.m_pTexture, rMaterial.m_Colour, rMaterial.m_fAmbient, rMaterial.m_fDiffuse,
                 rMaterial.m_fSpecular, rMaterial.m_pTexture2, rMaterial.m_pEnvironment, rMaterial.m_fEnvironment);
}
