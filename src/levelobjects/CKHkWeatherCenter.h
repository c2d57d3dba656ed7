#pragma once

// The weather of a level: always that of the newest request that is still held.

#include "engine/CKHkBase.h"

class CKHkWeatherCenter : public CKClass<CKHkWeatherCenter, CKHkBase, 2, 234>
{
public:
    void RequestPreset(u8 a_ui8Preset, f32 a_fBlendTime, const CKBaseObject& a_rRequester);
    void ReleasePreset(u8 a_ui8Preset, f32 a_fBlendTime, const CKBaseObject& a_rRequester);
};
