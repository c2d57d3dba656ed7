// Where the events take place that have no level of their own yet.

#include "authoring/Scripts.h"
#include "sample/levels/Levels.h"
#include "sample/levels/trials/Shore.h"
#include "sample/props/Palette.h"
#include "sample/sound/People.h"
#include "script/speech/CKSekens.h"
#include "showcase/CKHkShowArena.h"

void FillArena(World& a_rWorld, SampleLevel& a_rLevel)
{
    Shore shore(a_rWorld, a_rLevel);
    a_rLevel.AddActor<CKHkShowArena>();
    const auto addPlank = [&](const Place& a_rPlace, f32 a_fLength)
    {
        Model plank;
        plank.AddBox(k_Linen, {0, -0.1f, 0}, {a_fLength, 0.13f, 0.16f});
        shore.m_Shop.m_Stage.Put(plank, a_rPlace);
    };
    for (const f32 x : {-15.0f, 15.0f}) // lines to start from
        for (f32 z = -6.0f; z <= 6.0f; z += 1.5f)
            addPlank(shore.At(x, z, 90.0f), 1.46f);
    for (f32 turn = 0.0f; turn < 360.0f; turn += 15.0f)
        addPlank({GetBearing(turn) * 4.6f, turn}, 1.1f);
    shore.Finish();

    Scripts scripts(a_rLevel);
    CKSekens* pWait =
        a_rLevel.m_Speech.Add({{{k_Ansa,
                                 {u"The straw is still being carried in!\\nHave a run, and pause to leave.",
                                  u"On apporte encore la paille !\\nCourez un peu ; la pause m\u00E8ne dehors."}}}});
    scripts.AddTrigger(scripts.AddDomain())
        .When(a_rLevel.m_pGameManager->m_StartEvents)
        .Send(*pWait, CKSekens::k_MessagePlay);
}
