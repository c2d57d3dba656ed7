#pragma once

// How it is shown that a hero is down: the camera rises above him, or follows his fall.

#include "core/CKTypes.h"

#include <array>

class CColorizedScreenData;
class CColorizedScreenFx;
class CKBaseObject;
class CKBodyIo;
class CKMusicPlayList;

struct CKKnockOutData
{
    static constexpr std::size_t k_HeroCount = 3;

    void TransferBody(CKBodyIo& a_rIo);

    // Times in seconds.
    std::array<CKBaseObject*, k_HeroCount> m_apEntryClips = {}; // of the fall, for each hero
    CKMusicPlayList* m_pEntryPlayList = nullptr;
    f32 m_fEntrySkipTime = 0.0f; // from here on, any button ends it
    f32 m_fEntryDuration = 0.0f;
    CKBaseObject* m_pEntryCameraA = nullptr;
    f32 m_fEntryCameraAccel = 0.0f;
    f32 m_fEntryCameraMaxSpeed = 0.0f;
    f32 m_fEntryCameraTurnRate = 0.0f; // degrees a second
    std::array<CKBaseObject*, 3> m_apEntryFxData = {};
    f32 m_fEntryFallDuration = 0.0f;
    CKBaseObject* m_pEntryCameraB = nullptr;
    CColorizedScreenFx* m_pEntryOverlay = nullptr;
    CColorizedScreenData* m_pEntryOverlayFx = nullptr;
};
