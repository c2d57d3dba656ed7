#include "platform/gfx/Texture.h"

#include "platform/LetterCase.h"

#include <algorithm>
#include <mutex>

namespace gfx
{

namespace
{

// Guards every texture's raster: a worker may replace one while another thread draws with it.
std::mutex s_RasterMutex;

// Guards the dictionaries, what they list, and the names.
struct Dictionaries
{
    std::mutex m_Mutex;
    std::vector<TextureDictionary*> m_apAll; // the newest last
};
Dictionaries& GetDictionaries()
{
    static Dictionaries& s_rDictionaries = *new Dictionaries; // outlives every static texture
    return s_rDictionaries;
}

void CopyName(char (&a_rszTo)[Texture::k_ui32NameSize], std::string_view a_sFrom)
{
    std::lock_guard lock(GetDictionaries().m_Mutex);
    std::fill(std::begin(a_rszTo), std::end(a_rszTo), '\0');
    a_sFrom.copy(a_rszTo, Texture::k_ui32NameSize - 1);
}

Ref<Texture> FindIn(const std::vector<Texture*>& a_aTextures, std::string_view a_sName)
{
    for (Texture* pTexture : a_aTextures)
    {
        if (EqualWithoutCase(pTexture->GetName(), a_sName) && pTexture->AddRefIfAlive())
            return Ref<Texture>::Adopt(pTexture);
    }
    return nullptr;
}

} // namespace

Ref<Texture> Texture::Create(Ref<Raster> a_pRaster)
{
    Ref<Texture> pTexture = Ref<Texture>::Adopt(new Texture);
    pTexture->m_pRaster = std::move(a_pRaster);
    return pTexture;
}

Texture::~Texture()
{
    std::lock_guard lock(GetDictionaries().m_Mutex);
    if (m_pDictionary)
        std::erase(m_pDictionary->m_aTextures, this);
}

Ref<Raster> Texture::GetRaster() const
{
    std::lock_guard lock(s_RasterMutex);
    return m_pRaster;
}

void Texture::SetRaster(Ref<Raster> a_pRaster)
{
    std::lock_guard lock(s_RasterMutex);
    std::swap(m_pRaster, a_pRaster); // the old one goes after the lock
}

void Texture::SetName(std::string_view a_sName)
{
    CopyName(m_szName, a_sName);
}

void Texture::SetMaskName(std::string_view a_sName)
{
    CopyName(m_szMaskName, a_sName);
}

TextureDictionary::TextureDictionary()
{
    std::lock_guard lock(GetDictionaries().m_Mutex);
    GetDictionaries().m_apAll.push_back(this);
}

TextureDictionary::~TextureDictionary()
{
    std::vector<Texture*> textures;
    {
        std::lock_guard lock(GetDictionaries().m_Mutex);
        std::erase(GetDictionaries().m_apAll, this);
        textures.swap(m_aTextures);
        for (Texture* pTexture : textures)
            pTexture->m_pDictionary = nullptr;
    }
    for (Texture* pTexture : textures)
        pTexture->Release();
}

void TextureDictionary::Add(Ref<Texture> a_pTexture)
{
    if (!a_pTexture || a_pTexture->m_pDictionary == this)
        return;
    if (a_pTexture->m_pDictionary)
        a_pTexture->m_pDictionary->Remove(*a_pTexture);
    std::lock_guard lock(GetDictionaries().m_Mutex);
    a_pTexture->m_pDictionary = this;
    m_aTextures.push_back(a_pTexture.Detach());
}

Ref<Texture> TextureDictionary::Remove(Texture& a_rTexture)
{
    std::lock_guard lock(GetDictionaries().m_Mutex);
    if (a_rTexture.m_pDictionary != this)
        return nullptr;
    a_rTexture.m_pDictionary = nullptr;
    m_aTextures.erase(std::find(m_aTextures.rbegin(), m_aTextures.rend(), &a_rTexture).base() - 1);
    return Ref<Texture>::Adopt(&a_rTexture);
}

Ref<Texture> TextureDictionary::Find(std::string_view a_sName)
{
    std::lock_guard lock(GetDictionaries().m_Mutex);
    return FindIn(m_aTextures, a_sName);
}

Ref<Texture> FindTexture(std::string_view a_sName)
{
    std::lock_guard lock(GetDictionaries().m_Mutex);
    const std::vector<TextureDictionary*>& aAll = GetDictionaries().m_apAll;
    for (auto it = aAll.rbegin(); it != aAll.rend(); ++it)
    {
        if (Ref<Texture> pFound = FindIn((*it)->GetTextures(), a_sName))
            return pFound;
    }
    return nullptr;
}

} // namespace gfx
