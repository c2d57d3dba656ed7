#include "sample/sound/Sounds.h"

#include "audio/CKMusicPlayList.h"
#include "audio/CKMusicTrack.h"
#include "audio/CKSound.h"
#include "audio/CKSoundDictionary.h"
#include "audio/CKSoundList.h"
#include "audio/CKSrvMusic.h"
#include "authoring/Scripts.h"
#include "authoring/World.h"
#include "render/CSGRootNode.h"
#include "sample/sound/Noises.h"
#include "showcase/CKHkShowSoundSource.h"

#include <cstdio>

Sounds::Sounds(World& a_rWorld, SampleLevel& a_rLevel)
    : m_rWorld(a_rWorld), m_rLevel(a_rLevel), m_pDictionary(a_rLevel.New<CKSoundDictionary>())
{
    a_rLevel.m_Contents.m_apObjects.push_back(m_pDictionary);
}

CKMusicPlayList* Sounds::AddPlayList(audio::Wave a_Piece)
{
    auto* pTrack = m_rLevel.New<CKMusicTrack>();
    pTrack->m_Wave.SetFileName(AddStream("MUSIC", std::move(a_Piece)));
    auto* pList = m_rLevel.New<CKMusicPlayList>();
    pList->m_bLoop = true;
    pList->m_apTracks = {pTrack};
    return pList;
}

void Sounds::AddMusic(const Score& a_rPiece, const CKSphere& a_rPlace)
{
    Scripts(m_rLevel).AddMusicZone(a_rPlace, *AddPlayList(Perform(a_rPiece)));
}

// It plays before those of the places.
CKMusicPlayList* Sounds::AddLastingMusic(const Score& a_rPiece)
{
    CKMusicPlayList* pList = AddPlayList(Perform(a_rPiece));
    pList->m_ui8Priority = 1;
    m_rLevel.GetService<CKSrvMusic>()->m_apPlayLists.push_back(pList);
    return pList;
}

// It plays before all others.
CKMusicPlayList* Sounds::AddKnockOut()
{
    CKMusicPlayList* pList = AddPlayList(BlowHorn({{294.0f, 0.26f}, {277.0f, 0.26f}, {262.0f, 0.26f}, {247.0f, 0.9f}}));
    pList->m_ui8Priority = 2;
    pList->m_bLoop = false;
    return pList;
}

void Sounds::AddSplashing(const CKVector3& a_vPlace)
{
    AddSound(*AddSource(a_vPlace)->m_pSounds, MakeSplashing(), 4.0f, 45.0f)->SetLoop(true);
}

void Sounds::AddBird(const CKVector3& a_vPlace)
{
    constexpr u32 k_ui32Songs = 3;
    CKHkShowSoundSource* pSource = AddSource(a_vPlace);
    pSource->m_fShortestPause = 2.0f;
    pSource->m_fLongestPause = 11.0f;
    for (u32 i = 0; i < k_ui32Songs; ++i)
        AddSound(*pSource->m_pSounds, MakeBirdSong(u32(m_pDictionary->m_apWaves.size())), 4.0f, 50.0f)
            ->m_fPitchVariation = 0.06f;
}

CKSoundList* Sounds::AddLark()
{
    constexpr u32 k_ui32Songs = 3, k_ui32First = 40; // seeds
    if (!m_ui32LarkSongs)
    {
        m_ui32LarkSongs = u32(m_pDictionary->m_apWaves.size());
        for (u32 i = 0; i < k_ui32Songs; ++i)
            m_pDictionary->m_apWaves.push_back(std::make_shared<audio::Wave>(MakeBirdSong(k_ui32First + i)));
    }
    auto* pList = m_rLevel.New<CKSoundList>();
    for (u32 i = 0; i < k_ui32Songs; ++i)
        AddSound(*pList, *m_ui32LarkSongs + i, 4.0f, 45.0f)->m_fPitchVariation = 0.12f;
    return pList;
}

CKSoundList* Sounds::AddSheep()
{
    static const std::array s_aWaves = {MakeBleat(310.0f, 0.9f), MakeBleat(430.0f, 0.45f), MakeBleat(360.0f, 0.6f),
                                        audio::Wave(),           MakeBleat(260.0f, 1.1f),  MakeTrot()};
    auto* pList = m_rLevel.New<CKSoundList>();
    for (const audio::Wave& rWave : s_aWaves)
        if (rWave.m_aSamples.empty())
            pList->m_apSounds.push_back(nullptr); // its walk
        else
            AddSound(*pList, rWave, 3.0f, 32.0f)->m_fPitchVariation = 0.14f;
    return pList;
}

CKSoundList* Sounds::AddSwallow()
{
    auto* pList = m_rLevel.New<CKSoundList>();
    pList->m_apSounds.resize(3);
    AddSound(*pList, MakeTwitter(), 3.0f, 30.0f)->m_fPitchVariation = 0.1f;
    return pList;
}

CKHkShowSoundSource& Sounds::AddFreeLark(const CKVector3& a_vPlace)
{
    CKHkShowSoundSource* pSource = AddSource(a_vPlace);
    pSource->m_pSounds = AddLark();
    pSource->m_fShortestPause = 0.5f;
    pSource->m_fLongestPause = 5.0f;
    pSource->m_bWaits = true;
    return *pSource;
}

CKSoundList* Sounds::AddBell()
{
    constexpr f32 k_fPitch = 392.0f; // hertz
    constexpr u32 k_ui32Strokes = 3;
    auto* pList = m_rLevel.New<CKSoundList>();
    AddSound(*pList, MakeChime(k_fPitch, k_ui32Strokes), 30.0f, 300.0f)->m_ui8Priority = 3;
    return pList;
}

// As winners hear it, but shorter.
CKSound* Sounds::AddFind()
{
    audio::Wave fanfare = BlowHorn({{392.0f, 0.2f}, {523.0f, 0.2f}, {659.0f, 0.2f}, {784.0f, 1.2f}});
    CKSound* pSound = AddSound(*m_rLevel.New<CKSoundList>(), std::move(fanfare), 12.0f, 60.0f);
    pSound->m_ui8Priority = 2;
    return pSound;
}

CKSoundList* Sounds::AddList(std::vector<audio::Wave> a_aWaves, f32 a_fMinDistance, f32 a_fMaxDistance)
{
    auto* pList = m_rLevel.New<CKSoundList>();
    for (audio::Wave& rWave : a_aWaves)
    {
        CKSound* pSound = AddSound(*pList, std::move(rWave), a_fMinDistance, a_fMaxDistance);
        pSound->m_ui32Flags |= CKSound::k_MultiVoice;
        pSound->m_ui8Priority = 2;
    }
    return pList;
}

CKSoundList* Sounds::Copy(const CKSoundList& a_rSounds)
{
    auto* pList = m_rLevel.New<CKSoundList>();
    for (const CKSound* pSound : a_rSounds.m_apSounds)
    {
        auto* pCopy = pList->m_apSounds.emplace_back(m_rLevel.New<CKSound>());
        pCopy->m_ui32Flags = pSound->m_ui32Flags;
        pCopy->m_fFadeOutTime = pSound->m_fFadeOutTime;
        pCopy->m_fMinDistance = pSound->m_fMinDistance;
        pCopy->m_fMaxDistance = pSound->m_fMaxDistance;
        pCopy->m_ui8Priority = pSound->m_ui8Priority;
        pCopy->m_pDictionary = pSound->m_pDictionary;
        pCopy->m_ui32Wave = pSound->m_ui32Wave;
        pCopy->m_fPitchVariation = 0.08f;
    }
    return pList;
}

CKSoundList* Sounds::AddBang()
{
    auto* pList = m_rLevel.New<CKSoundList>();
    CKSound* pBang = AddSound(*pList, MakeBang(), 9.0f, 120.0f);
    pBang->m_fPitchVariation = 0.12f;
    pBang->m_ui8Priority = 2;
    return pList;
}

CKSoundList* Sounds::AddCreak()
{
    auto* pList = m_rLevel.New<CKSoundList>();
    AddSound(*pList, MakeCreak(), 6.0f, 60.0f);
    return pList;
}

CKSoundList* Sounds::AddMoving(bool a_bStarts)
{
    const audio::Wave thud = MakeThud(0.35f, 120.0f, 0.4f);
    auto* pList = m_rLevel.New<CKSoundList>();
    const auto add = [&](const audio::Wave& a_rWave) { AddSound(*pList, a_rWave, 4.0f, 45.0f)->m_ui8Priority = 2; };
    if (a_bStarts)
        add(thud);
    add(MakeRolling());
    add(thud);
    return pList;
}

CKSoundList* Sounds::AddDoor()
{
    return AddMoving(false);
}

CKSoundList* Sounds::AddPlatform()
{
    return AddMoving(true);
}

CKSoundList* Sounds::AddMenuMusic()
{
    static const audio::Wave s_Music = PerformLoop(ComposeLull()); // every level has it
    auto* pList = m_rLevel.New<CKSoundList>();
    CKSound* pMusic = AddSound(*pList, s_Music, 1.0f, 1000.0f);
    pMusic->m_fFadeOutTime = 0.8f;
    pMusic->m_ui8Priority = 3;
    return pList;
}

CKSoundList* Sounds::AddButtons()
{
    auto* pList = m_rLevel.New<CKSoundList>();
    AddSound(*pList, MakeThud(0.05f, 520.0f, 0.25f), 1.0f, 1000.0f);
    AddSound(*pList, MakeThud(0.12f, 120.0f, 0.3f), 1.0f, 1000.0f);
    AddSound(*pList, MakeThud(0.1f, 310.0f, 0.5f), 1.0f, 1000.0f);
    return pList;
}

CKSoundList* Sounds::AddContestCalls()
{
    auto* pList = m_rLevel.New<CKSoundList>();
    const auto add = [&](std::initializer_list<HornNote> a_aNotes)
    { AddSound(*pList, BlowHorn(a_aNotes), 1.0f, 1000.0f)->m_ui8Priority = 3; };
    add({{294.0f, 0.3f}});
    add({{294.0f, 0.3f}});
    add({{587.0f, 0.7f}});
    add({{392.0f, 0.16f}, {494.0f, 0.16f}, {587.0f, 0.16f}, {784.0f, 0.8f}});
    add({{392.0f, 0.14f}, {494.0f, 0.3f}});
    add({{196.0f, 0.2f}, {185.0f, 0.5f}});
    add({{196.0f, 0.2f}, {185.0f, 0.5f}});
    return pList;
}

CKSoundList* Sounds::AddCrowd()
{
    constexpr u32 k_ui32Waves = 5;
    constexpr u32 k_ui32Cheers = 5;
    static const audio::Wave s_Roar = MakeRoar(); // every level has it
    auto* pList = m_rLevel.New<CKSoundList>();
    CKSound* pRoar = AddSound(*pList, s_Roar, 1.0f, 1000.0f);
    pRoar->m_fFadeOutTime = 0.8f;
    pList->m_apSounds.resize(k_ui32Waves, pRoar);
    for (u32 i = 0; i < k_ui32Cheers; ++i)
    {
        CKSound* pCheer = AddSound(*pList, MakeCheer(i), 1.0f, 1000.0f);
        pCheer->m_ui32Flags |= CKSound::k_MultiVoice;
        pCheer->m_fPitchVariation = 0.12f;
    }
    return pList;
}

CKSoundList* Sounds::AddCoins()
{
    auto* pList = m_rLevel.New<CKSoundList>();
    AddSound(*pList, MakeCoins(), 1.0f, 1000.0f);
    return pList;
}

CKSoundList* Sounds::AddBlow()
{
    auto* pList = m_rLevel.New<CKSoundList>();
    AddSound(*pList, MakeThud(0.22f, 85.0f, 0.8f), 4.0f, 45.0f)->m_fPitchVariation = 0.15f;
    return pList;
}

CKSoundList* Sounds::AddPlate()
{
    auto* pList = m_rLevel.New<CKSoundList>();
    AddSound(*pList, MakeChime(990.0f, 1), 6.0f, 60.0f);
    return pList;
}

CKSoundList* Sounds::AddChaff()
{
    auto* pList = m_rLevel.New<CKSoundList>();
    CKSound* pHop = AddSound(*pList, MakeThud(0.09f, 230.0f, 0.35f), 2.0f, 30.0f);
    pHop->m_ui32Flags |= CKSound::k_MultiVoice;
    pHop->m_fPitchVariation = 0.2f;
    AddSound(*pList, MakeWhoosh(0.45f, 1300.0f), 3.0f, 40.0f)->m_fPitchVariation = 0.15f;
    return pList;
}

CKSoundList* Sounds::AddStraw()
{
    auto* pList = m_rLevel.New<CKSoundList>();
    AddSound(*pList, MakeWhoosh(0.5f, 2600.0f), 5.0f, 50.0f)->m_fPitchVariation = 0.15f;
    return pList;
}

// They creak and rustle. The wind-up is heard as well as seen: it rises, and the blow answers it.
CKSoundList* Sounds::AddChaffVoice(u8 a_ui8Type)
{
    constexpr std::size_t k_aSounds[] = {32, 27, 21, 27, 32}, k_FirstWindUp = 16, k_Group = 5;
    const f32 pitch = a_ui8Type == 4 ? 0.6f : a_ui8Type % 2 == 1 ? 0.8f : 1.0f;
    auto* pList = m_rLevel.New<CKSoundList>();
    std::vector<CKSound*> apSounds(k_aSounds[a_ui8Type]);
    const auto add = [&](std::initializer_list<std::size_t> a_aPlaces, audio::Wave a_Wave, f32 a_fMaxDistance)
    {
        for (const std::size_t place : a_aPlaces)
            if (place < apSounds.size())
            {
                apSounds[place] = AddSound(*pList, a_Wave, 4.0f, a_fMaxDistance);
                apSounds[place]->m_fPitchVariation = 0.06f;
            }
    };
    add({0}, MakeWhoosh(0.3f, 900.0f * pitch), 30.0f);
    add({1}, MakeThud(0.12f, 160.0f * pitch, 0.5f), 30.0f);
    for (std::size_t i = 0; i < 4; ++i)
    {
        const f32 tone = pitch * (1.0f + 0.12f * f32(i));
        add({2 + i}, MakeThud(0.14f, 260.0f * tone, 0.9f), 35.0f);
        add({9 + i}, MakeWhoosh(0.6f, 1500.0f * tone), 45.0f);
        for (std::size_t first = k_FirstWindUp; first < apSounds.size(); first += k_Group)
            add({first + i}, MakeWhoosh(0.55f, 520.0f * tone), 40.0f);
    }
    for (std::size_t first = k_FirstWindUp; first < apSounds.size(); first += k_Group)
        add({first + 4}, MakeWhoosh(0.22f, 1100.0f * pitch), 35.0f);
    const bool bBarrel = a_ui8Type % 2 == 1; // it sounds hollow
    add({6}, bBarrel ? MakeThud(0.3f, 150.0f, 0.8f) : MakeThud(0.1f, 420.0f * pitch, 1.0f), 40.0f);
    add({7}, MakeChime(880.0f * pitch, 1), 35.0f);
    add({8}, MakeWhoosh(0.9f, 640.0f * pitch), 20.0f);
    add({bBarrel ? std::size_t{26} : std::size_t{31}}, MakeThud(0.3f, 90.0f * pitch, 0.7f), 45.0f);
    pList->m_apSounds = apSounds;
    return pList;
}

CKSoundList* Sounds::AddPuff()
{
    auto* pList = m_rLevel.New<CKSoundList>();
    AddSound(*pList, MakeWhoosh(0.4f, 480.0f), 5.0f, 45.0f)->m_fPitchVariation = 0.15f;
    return pList;
}

CKSoundList* Sounds::AddHay()
{
    return AddList({MakeWhoosh(0.6f, 2200.0f), MakeWhoosh(0.22f, 1700.0f)}, 4.0f, 40.0f);
}

CKSoundList* Sounds::AddWhirlwind()
{
    auto* pList = m_rLevel.New<CKSoundList>();
    for (audio::Wave& rWave : std::array{MakeWhoosh(1.1f, 420.0f), MakeWhoosh(0.8f, 900.0f), MakeWhoosh(1.4f, 300.0f),
                                         MakeWind(), MakeThud(0.3f, 60.0f, 1.0f)})
        AddSound(*pList, std::move(rWave), 8.0f, 90.0f);
    return pList;
}

CKSoundList* Sounds::AddHero(f32 a_fPitch)
{
    constexpr std::size_t k_Sounds = 36;
    auto* pList = m_rLevel.New<CKSoundList>();
    const auto add = [&](std::initializer_list<std::size_t> a_aPlaces, audio::Wave a_Wave, f32 a_fVolume = 1.0f)
    {
        for (i16& rSample : a_Wave.m_aSamples) // how loud the sound itself is, changes with who leads
            rSample = static_cast<i16>(f32(rSample) * a_fVolume);
        CKSound* pSound = AddSound(*pList, std::move(a_Wave), 3.0f, 35.0f);
        pList->m_apSounds.pop_back();
        pSound->m_fPitchVariation = 0.06f;
        pSound->m_ui32Flags |= CKSound::k_MultiVoice;
        for (const std::size_t place : a_aPlaces)
            pList->m_apSounds[place] = pSound;
    };
    pList->m_apSounds.resize(k_Sounds);
    add({0, 25}, MakeThud(0.09f, 95.0f * a_fPitch, 0.5f), 0.5f);
    add({1}, MakePlop(0.15f, 14), 0.6f);
    add({2}, MakeWhoosh(0.22f, 700.0f * a_fPitch), 0.7f);
    add({3}, MakeWhoosh(0.3f, 1100.0f * a_fPitch), 0.8f);
    add({4, 18}, MakeThud(0.18f, 70.0f * a_fPitch, 0.35f), 0.8f);
    add({5}, MakePlop(0.5f, 90), 0.9f);
    add({6}, MakeChime(1320.0f * a_fPitch, 1), 0.25f);
    add({7, 12, 13, 31}, MakeThud(0.2f, 130.0f * a_fPitch, 0.9f));
    add({8, 9, 10, 28}, MakeWhoosh(0.18f, 900.0f * a_fPitch), 0.8f);
    add({11, 17, 26, 29, 30}, MakeWhoosh(0.34f, 600.0f * a_fPitch));
    add({19}, MakeWhoosh(0.4f, 400.0f * a_fPitch), 0.6f);
    add({20, 23, 24}, MakeThud(0.1f, 180.0f * a_fPitch, 0.7f), 0.7f);
    add({21, 22}, MakeThud(0.08f, 220.0f * a_fPitch, 0.8f), 0.4f);
    add({27}, MakeThud(0.25f, 90.0f * a_fPitch, 0.8f));
    add({14}, MakeSpeech("ha", 170.0f * a_fPitch), 0.35f);
    add({15}, MakeSpeech("ho", 150.0f * a_fPitch), 0.35f);
    add({16}, MakeThud(0.16f, 330.0f * a_fPitch, 0.9f), 0.8f);
    add({32}, MakeChime(1760.0f * a_fPitch, 1), 0.3f); // a friend who is sent at somebody: found, nobody there
    add({33, 35}, MakeThud(0.14f, 110.0f * a_fPitch, 0.3f), 0.7f);
    add({34}, MakeThud(0.14f, 260.0f * a_fPitch, 0.8f));
    return pList;
}

CKHkShowSoundSource* Sounds::AddSource(const CKVector3& a_vPlace)
{
    auto* pSource = m_rLevel.AddActor<CKHkShowSoundSource>();
    pSource->m_pNode = m_rLevel.m_Scenery.AddNode(*m_rLevel.m_pSceneRoot, a_vPlace);
    pSource->m_pSounds = m_rLevel.New<CKSoundList>();
    return pSource;
}

CKSound* Sounds::AddSound(CKSoundList& a_rList, audio::Wave a_Wave, f32 a_fMinDistance, f32 a_fMaxDistance)
{
    auto& rapWaves = m_pDictionary->m_apWaves;
    const auto found = std::ranges::find_if(rapWaves, [&](const auto& a_rpWave) { return *a_rpWave == a_Wave; });
    const u32 ui32Wave = u32(found - rapWaves.begin());
    if (found == rapWaves.end())
        rapWaves.push_back(std::make_shared<audio::Wave>(std::move(a_Wave)));
    return AddSound(a_rList, ui32Wave, a_fMinDistance, a_fMaxDistance);
}

CKSound* Sounds::AddSound(CKSoundList& a_rList, u32 a_ui32Wave, f32 a_fMinDistance, f32 a_fMaxDistance)
{
    auto* pSound = m_rLevel.New<CKSound>();
    pSound->m_pDictionary = m_pDictionary;
    pSound->m_ui32Wave = a_ui32Wave;
    pSound->m_fMinDistance = a_fMinDistance;
    pSound->m_fMaxDistance = a_fMaxDistance;
    pSound->m_fFadeOutTime = 0.3f;
    return a_rList.m_apSounds.emplace_back(pSound);
}

std::string Sounds::AddStream(const char* a_szKind, audio::Wave a_Wave)
{
    char szName[64];
    std::snprintf(szName, sizeof(szName), "LVL%03d\\%s%u.rws", m_rLevel.m_i32Number, a_szKind, m_ui32Streams++);
    return m_rWorld.AddStream(szName, std::move(a_Wave));
}
