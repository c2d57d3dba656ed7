// Shelves that fall soon after somebody has got hold of them: up to the toll house's store, and to the chapel's
// gallery.

#include "authoring/Scripts.h"
#include "mechanisms/CKHkLedge.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/Fragile.h"
#include "sample/props/Ledges.h"
#include "script/speech/CKSekens.h"

namespace
{
constexpr f32 k_fTop = k_fHillLedge, k_fShelf = 2.4f;

// The place is the middle of the block's front, below which hay lies.
void AddClimb(Workshop& a_rShop, const Place& a_rFront, const CKVector2& a_vSize, const BlockStuff& a_rStuff,
              CKSekens& a_rHint)
{
    constexpr f32 k_fProud = 0.2f;
    const Place front = a_rShop.m_Stage.m_Land.Drop(a_rFront);
    Model block, straw;
    block.Add(MakeLedge({0, 0, -0.5f * a_vSize.y}, {a_vSize.x, k_fTop, a_vSize.y}, a_rStuff), front);
    a_rShop.m_Stage.Put(std::move(block));
    straw.AddEgg(k_Straw, {0, -0.05f, 1.0f}, {0.45f * a_vSize.x, 0.3f, 1.0f}, 11);
    a_rShop.m_Stage.Put(straw, front);
    // Up to the corners, into which people slide.
    CKHkLedge& rShelf =
        AddFallingShelf(a_rShop, {front.ToWorld({0, k_fShelf, k_fProud}), front.m_fHeading}, a_vSize.x - 0.1f);
    // Whoever only passes by needs no word of it.
    constexpr f32 k_fBefore = 0.8f, k_fNear = 1.2f, k_fStays = 2.5f;
    Scripts scripts(a_rShop.m_rLevel);
    CKTriggerDomain& rAlways = scripts.AddDomain();
    CKDetectorEvent& rBelow = scripts.AddZone(CKSphere{front.ToWorld({0, 0, k_fBefore}), k_fNear});
    CKTimeCounter& rStays = scripts.AddTimer(k_fStays, 0);
    scripts.AddTrigger(rAlways).When(rBelow.m_EnteredEvents).Send(rStays, CKCounterBase::k_MsgRunReset);
    scripts.AddTrigger(rAlways).When(rBelow.m_ExitedEvents).Send(rStays, CKCounterBase::k_MsgStopReset);
    scripts.AddTrigger(rAlways)
        .When(rStays.m_PeriodEvents)
        .When(rShelf.m_evFell)
        .Send(a_rHint, CKSekens::k_MessagePlay);
}
} // namespace

void AddFallingLedges(Workshop& a_rShop)
{
    CKSekens& rHint = *a_rShop.m_rLevel.m_Speech.Add(
        {{{k_Pell,
           {u"That shelf never holds for long! Once you hang\\nfrom it, #$2# twice, and you hop on.",
            u"Cette planche ne tient jamais longtemps ! Dès que\\ntu y pends, deux fois #$2#, et tu grimpes."}}}},
        {.m_fCoolDown = 20.0f});
    AddClimb(a_rShop, {{-28.2f, 0, -32.4f}, 180.0f}, {3.6f, 3.4f}, k_Boards, rHint);
    AddClimb(a_rShop, {{-31.3f, 0, 10.8f}}, {3.0f, 3.7f}, {k_Masonry, k_Masonry}, rHint);
}
