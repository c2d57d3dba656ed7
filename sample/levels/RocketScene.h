#pragma once

// A scene with fireworks. Its first sounds are those of AddRocketSounds.

#include "core/CKMath.h"
#include "sample/levels/ActedScene.h"

class CKParticleCinematicBloc;
class CKPlaySoundCinematicBloc;
namespace gfx
{
class Emitter;
}

class RocketScene : public ActedScene
{
protected:
    struct Rocket
    {
        CKVector3 m_vStart;
        f32 m_fHeight = 0.0f; // above that
        CKColourF m_Colour;
    };

    using ActedScene::ActedScene;

    CKPlaySoundCinematicBloc& AddSound(CKCinematicSceneData& a_rFrom, i32 a_i32Sound);
    // A spark climbs up and bursts into a ball of them. Answers when the next one may rise.
    Node& AddRocket(const Rocket& a_rRocket, CKCinematicSceneData& a_rFrom, Node& a_rWhen);

    CKParticleCinematicBloc& AddBurst(const CKVector3& a_vPlace, std::unique_ptr<gfx::Emitter> a_pEmitter,
                                      gfx::Ref<gfx::Texture> a_pTexture);

    bool m_bShinesAtNight = false; // its rockets, through the shade of an evening
};
