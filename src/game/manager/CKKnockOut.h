#pragma once

// How it is shown that a hero is down: the camera rises above him, or watches him sink.

#include "core/CKMath.h"

#include <array>

class CAnimationDictionary;
class CColorizedScreenData;
class CColorizedScreenFx;
class CKBaseObject;
class CKBodyIo;
class CKCamera;
class CKFxBase;
class CKFxDataBase;
class CKHeroAccess;
class CKMusicPlayList;
class CKTimer;

class CKKnockOut
{
public:
    static constexpr std::size_t k_HeroCount = 3;
    enum Cause : u8
    {
        k_Beaten,
        k_Swallowed, // by the ground
    };

    void TransferBody(CKBodyIo& a_rIo);

    // The owner takes the hero, and the view.
    void Begin(CKBaseObject& a_rOwner, CKHeroAccess& a_rHero, Cause a_eCause);
    bool Update(const CKTimer& a_rTimer, bool a_bSkip); // false: it is over
    void End(CKBaseObject& a_rOwner);                   // and gives them back

    // Times in seconds.
    std::array<CAnimationDictionary*, k_HeroCount> m_apEntryClips = {}; // of one who sinks: the first clip of each
    CKMusicPlayList* m_pEntryPlayList = nullptr;
    f32 m_fEntrySkipTime = 1.0f; // from here on, any button ends it
    f32 m_fEntryDuration = 3.0f;
    CKCamera* m_pEntryCameraA = nullptr;
    f32 m_fEntryCameraAccel = 1.0f;
    f32 m_fEntryCameraMaxSpeed = 1.5f;
    f32 m_fEntryCameraTurnRate = 8.0f; // degrees a second
    std::array<CKFxDataBase*, 3> m_apEntryFxData = {};
    f32 m_fEntryFallDuration = 2.0f;
    CKCamera* m_pEntryCameraB = nullptr;
    CColorizedScreenFx* m_pEntryOverlay = nullptr;
    CColorizedScreenData* m_pEntryOverlayFx = nullptr;

private:
    void ShowFrom(CKBaseObject& a_rOwner, CKCamera* a_pCamera, f32 a_fDistance, f32 a_fHeight) const;
    void RaiseCamera(f32 a_fSeconds);
    void SinkHero(f32 a_fSeconds);

    CKHeroAccess* m_pHero = nullptr; // while it runs
    Cause m_eCause = k_Beaten;
    f32 m_fTime = 0.0f;
    f32 m_fSpeed = 0.0f; // of the camera, or of the hero
    std::array<CKFxBase*, 3> m_apEffects = {};
};
