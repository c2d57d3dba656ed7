#include "platform/audio/Reader.h"

#include "platform/audio/Decoder.h"
#include "platform/audio/StreamFile.h"

#include <algorithm>

namespace audio
{

std::unique_ptr<Reader> OpenFile(const std::filesystem::path& a_rPath)
{
    if (auto pStreamFile = std::make_unique<StreamFile>(); pStreamFile->Open(a_rPath))
        return pStreamFile;
    if (auto pDecoder = std::make_unique<Decoder>(); pDecoder->Open(a_rPath))
        return pDecoder;
    return nullptr;
}

u32 Silence::Read(std::span<i16> a_aSamples)
{
    std::fill(a_aSamples.begin(), a_aSamples.end(), i16(0));
    return u32(a_aSamples.size());
}

} // namespace audio
