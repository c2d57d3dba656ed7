#pragma once

// How textures and pictures lie in the bodies of objects. List them like any other field.

#include "core/CKBodyIo.h"
#include "platform/gfx/Image.h"
#include "platform/gfx/Texture.h"

#include <memory>
#include <optional>
#include <string>

// A texture that belongs to a dictionary, by its name. The field holds the texture while it refers to it; null for an
// unknown name.
void TransferBody(CKBodyIo& a_rIo, gfx::Ref<gfx::Texture>& a_rpTexture);

// In all dictionaries, the newest first. Null also for a name that no texture can have, its folders not counted.
gfx::Ref<gfx::Texture> FindTextureByName(const std::string& a_rsName);

// These are chunks: absent for nothing, and nothing when absent or damaged.
void TransferBody(CKBodyIo& a_rIo, std::optional<gfx::Image>& a_rImage);
void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<gfx::TextureDictionary>& a_rpDictionary);

// The picture that a texture shows; nothing without pixels in memory.
std::optional<gfx::Image> GetTextureImage(const gfx::Texture& a_rTexture);
