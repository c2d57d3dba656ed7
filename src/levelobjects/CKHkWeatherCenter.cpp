#include "levelobjects/CKHkWeatherCenter.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkWeatherCenter> s_Descriptor;

void CKHkWeatherCenter::RequestPreset(u8 a_ui8Preset, f32 a_fBlendTime, const CKBaseObject& a_rRequester) {}
void CKHkWeatherCenter::ReleasePreset(u8 a_ui8Preset, f32 a_fBlendTime, const CKBaseObject& a_rRequester) {}
