#include "audio/CKSoundDictionary.h"

#include "core/CKClass.h"
#include "platform/audio/Flac.h"

static const CKClassDescriptor<CKSoundDictionary> s_Descriptor;

// Beside the number of channels: the samples are in FLAC, which short sounds aren't, and the count is that of its
// blocks.
static constexpr u8 k_ui8Flac = 0x80;

void CKSoundDictionary::TransferWave(CKBodyIo& a_rIo, std::shared_ptr<const audio::Wave>& a_rpWave)
{
    audio::Wave wave = a_rpWave ? *a_rpWave : audio::Wave();
    audio::FlacSamples flac;
    if (a_rIo.IsWriting())
        flac = audio::EncodeFlac(wave.m_aSamples, wave.m_ui32Rate, wave.m_ui32Channels);
    const std::size_t flacSize =
        sizeof(flac.m_Header) + flac.m_aui32BlockEnds.size() * sizeof(u32) + flac.m_aBlocks.size();
    const bool bFlac = !flac.m_aBlocks.empty() && flacSize < wave.m_aSamples.size() * sizeof(i16);

    u8 ui8Channels = u8(wave.m_ui32Channels | (bFlac ? k_ui8Flac : 0));
    u32 ui32Count = u32(bFlac ? flac.m_aui32BlockEnds.size() : wave.m_aSamples.size() / wave.m_ui32Channels);
    a_rIo.Fields(wave.m_ui32Rate, ui8Channels, ui32Count);
    wave.m_ui32Channels = ui8Channels & ~k_ui8Flac;
    if (ui8Channels & k_ui8Flac)
    {
        a_rIo.Fields(flac.m_Header);
        a_rIo.Elements(flac.m_aui32BlockEnds, ui32Count);
        a_rIo.Elements(flac.m_aBlocks, flac.m_aui32BlockEnds.empty() ? 0 : flac.m_aui32BlockEnds.back());
    }
    else
        a_rIo.Elements(wave.m_aSamples, u64(ui32Count) * ui8Channels);
    if (!a_rIo.IsReading())
        return;
    if (!audio::IsPlayable(wave.m_ui32Rate, wave.m_ui32Channels))
        return a_rIo.MarkDamaged("has a sound of an impossible rate or number of channels");
    if (ui8Channels & k_ui8Flac)
    {
        const u64 ui64Cost = u64(ui32Count) * audio::k_ui32FlacBlock * wave.m_ui32Channels * sizeof(i16);
        if (!gfx::CanAfford(ui64Cost))
            return a_rIo.MarkDamaged("has a sound that is far too long");
        m_aExpenses.emplace_back(ui64Cost);
        wave.m_aSamples = audio::DecodeFlac(flac, wave.m_ui32Channels);
    }
    a_rpWave = std::make_shared<audio::Wave>(std::move(wave));
}

void CKSoundDictionary::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsReading())
        m_aExpenses.clear();
    a_rIo.CountedRecords<u32>(m_apWaves, [this](CKBodyIo& a_rIo, std::shared_ptr<const audio::Wave>& a_rpWave)
                              { TransferWave(a_rIo, a_rpWave); });
}
