#pragma once

// The textures of a level or sector. Materials and widgets find them by name.

#include "core/CKBaseObject.h"
#include "platform/gfx/Texture.h"

#include <memory>
#include <string>

namespace gfx
{
struct Image;
}

class CTextureDictionary : public CKClass<CTextureDictionary, CKBaseObject, 9, 2>
{
public:
    bool IsScenery() const override { return true; }
    void Unload() override { m_pTextures.reset(); }
    void TransferBody(CKBodyIo& a_rIo) override;

    // With the filter and mip maps that suit the name.
    void AddTexture(const std::string& a_rsName, const gfx::Image& a_rImage, gfx::Address a_eU = gfx::Address::Wrap,
                    gfx::Address a_eV = gfx::Address::Wrap);
    gfx::TextureDictionary& GetTextures();
    static CTextureDictionary* FindOwner(const gfx::Texture& a_rTexture); // that it was added to; or null

    // Flat pictures have none: interface, heroes, characters, backdrops, and names with "=x", "=o", "@x" or "@o".
    static bool HasMipMaps(std::string a_sName);

    bool m_bWholeInFile = false; // as one chunk; else a list of named pictures

private:
    void TransferPictures(CKBodyIo& a_rIo);

    std::unique_ptr<gfx::TextureDictionary> m_pTextures;
};
