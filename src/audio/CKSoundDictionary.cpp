#include "audio/CKSoundDictionary.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKSoundDictionary> s_Descriptor;

void CKSoundDictionary::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.CountedRecords<u32>(m_apWaves,
                              [](CKBodyIo& a_rIo, std::shared_ptr<const audio::Wave>& a_rpWave)
                              {
                                  audio::Wave wave = a_rpWave ? *a_rpWave : audio::Wave();
                                  u8 ui8Channels = u8(wave.m_ui32Channels);
                                  u32 ui32Frames = u32(wave.m_aSamples.size() / wave.m_ui32Channels);
                                  a_rIo.Fields(wave.m_ui32Rate, ui8Channels, ui32Frames);
                                  a_rIo.Elements(wave.m_aSamples, u64(ui32Frames) * ui8Channels);
                                  if (!a_rIo.IsReading())
                                      return;
                                  wave.m_ui32Channels = ui8Channels;
                                  if (audio::IsPlayable(wave.m_ui32Rate, ui8Channels))
                                      a_rpWave = std::make_shared<audio::Wave>(std::move(wave));
                                  else
                                      a_rIo.MarkDamaged("has a sound of an impossible rate or number of channels");
                              });
}
