#pragma once

// A meadow with heroes, and creatures that a test adds. Their clips take a second each.

#include "audio/CKSound.h"
#include "audio/CKSoundDictionary.h"
#include "audio/CKSoundList.h"
#include "authoring/Copies.h"
#include "authoring/Creatures.h"
#include "authoring/Tones.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKGrpStorage.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"
#include "tests/hero/HeroMeadow.h"

class CreatureBox : public HeroMeadow
{
public:
    using Creature = CKHkMovableCharacter;

    explicit CreatureBox(GroundMap::Cell a_eAround = GroundMap::Cell::Solid) : HeroMeadow(a_eAround)
    {
        for (CKHkHeroBase* pHero : m_Team.m_rGroup.m_apHeroes)
            pHero->m_StartRecord.m_bHoldsPosition = true;
        m_rClips.m_ui32Rows = 5;
        for (u32 i = 0; i < m_rClips.m_ui32Rows; ++i)
        {
            gfx::Clip clip;
            clip.m_fDuration = 1.0f;
            clip.m_aTracks = {{{}}};
            m_rClips.m_aui32References.push_back(AddLoneClip(m_Draft, std::move(clip)));
        }
    }

    Creature& Add(const CKVector3& a_vPlace, f32 a_fHeading = 0.0f)
    {
        auto& rFigure = *m_Draft.New<CAnimatedNode>();
        rFigure.CreateSkeleton(std::vector<gfx::Hierarchy::Node>(1));
        ConnectBlender(rFigure, *m_Draft.New<CKBlenderController>(), *NewClipPlayer(m_Draft, 1),
                       *NewClipPlayer(m_Draft, 1));
        ShapeBuilder body;
        body.AddBlock({-0.2f, 0.0f, -0.2f}, {0.2f, 0.8f, 0.2f}, 1.0f);
        m_Bodies.AddGeometry(rFigure, body);
        rFigure.SetPosition(a_vPlace);
        rFigure.SetRotation(k_vWorldUp, a_fHeading);
        m_Draft.m_pSceneRoot->AddChild(rFigure);
        auto& rCreature = *m_Draft.New<Creature>();
        rCreature.m_pNode = &rFigure;
        rCreature.m_pAnimations = &m_rClips;
        m_rCreatures.AddMember(&rCreature);
        return rCreature;
    }
    CKSoundList* AddSounds()
    {
        auto& rDictionary = *m_Draft.New<CKSoundDictionary>();
        m_Draft.m_Contents.m_apObjects.push_back(&rDictionary);
        rDictionary.m_apWaves = {std::make_shared<audio::Wave>(audio::Wave{.m_aSamples = MakeTone(440.0, 1.0)})};
        auto* pList = m_Draft.New<CKSoundList>();
        for (u32 i = 0; i < Creature::k_SoundCount; ++i)
            pList->m_apSounds.emplace_back(m_Draft.New<CKSound>())->m_pDictionary = &rDictionary;
        return pList;
    }
    // Of the level that plays, in the order in which they were added.
    Creature& Get(std::size_t a_Index = 0)
    {
        return static_cast<Creature&>(
            *Pages().m_pLoadingManager->GetObjectsOfFile(Creature::k_FullClassId, CKLevelFile::Level)[a_Index]);
    }
    CKVector3 GetPlace(std::size_t a_Index = 0) { return Get(a_Index).m_pNode->GetPosition(); }
    // The creatures alone go on. That is quick.
    void LetLive(f64 a_fSeconds)
    {
        CKTimer timer;
        timer.m_i32Mode = CKTimer::k_Running;
        timer.m_afFrameTime.fill(static_cast<f32>(a_fSeconds));
        for (CKBaseObject* pObject :
             Pages().m_pLoadingManager->GetObjectsOfFile(Creature::k_FullClassId, CKLevelFile::Level))
            static_cast<Creature*>(pObject)->Update(timer);
    }
    // The states that it goes through, by number.
    std::string Watch(f64 a_fSeconds, f64 a_fFrame = k_fFrameTime)
    {
        std::string sStates;
        for (f64 left = a_fSeconds; left > a_fFrame * 0.5; left -= a_fFrame)
        {
            StepFrame(a_fFrame);
            if (const char cState = static_cast<char>('0' + Get().GetState());
                sStates.empty() || sStates.back() != cState)
                sStates += cState;
        }
        return sStates;
    }

private:
    Scenery m_Bodies;
    CKGrpStorage& m_rCreatures = *m_Draft.NewGroup<CKGrpStorage>();
    CAnimationDictionary& m_rClips = *m_Draft.New<CAnimationDictionary>();
};
