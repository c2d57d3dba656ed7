#include "sample/sound/DiveAdvice.h"

#include "sample/sound/People.h"

CKSekens* AddDiveAdvice(Speech& a_rSpeech)
{
    constexpr f32 k_fSoon = 4.0f;
    return a_rSpeech.Add({{{k_Orla,
                            {u"Not from the ground! Jump first, and press #$5#\\nwhile you are in the air.",
                             u"Pas depuis le sol ! Saute d'abord, et appuie\\nsur #$5# tant que tu es en l'air."}}}},
                         {.m_fCoolDown = k_fSoon});
}
