#include "sample/props/Footbridge.h"

#include "mechanisms/CKHkButterflyBridge.h"
#include "sample/levels/Workshop.h"
#include "sample/props/Layout.h"
#include "sample/props/Palette.h"
#include "sample/sound/Noises.h"

CKHkBridgeBase& AddFootbridge(Workshop& a_rShop, const Place& a_rBrink, const Footbridge& a_rBridge)
{
    constexpr f32 k_fSunk = 0.02f, k_fThick = 0.14f, k_fSpine = 0.34f, k_fPlate = 0.08f;
    const f32 length = a_rBridge.m_fSegment, middle = -0.5f * length;
    const bool bWings = a_rBridge.m_eParts == BridgeDraft::Parts::Wings;
    const f32 top = -k_fSunk - (bWings ? 0.0f : BridgeDraft::k_fPlateRise);
    BridgeDraft draft = {
        .m_eParts = a_rBridge.m_eParts, .m_ui32Segments = a_rBridge.m_ui32Segments, .m_fLength = length};
    const CKVector3 vSpine = {k_fSpine, k_fThick, length};
    // While it is in, its end isn't seen in the bank.
    draft.m_Segment.AddBox(k_Timber, {0, top - k_fThick, middle}, vSpine - CKVector3{0, 0, 0.02f});
    draft.m_Segment.AddPlatform({0, top - k_fThick, middle}, vSpine);
    const f32 width = bWings ? 0.5f * (a_rBridge.m_fWidth - k_fSpine) : a_rBridge.m_fWidth;
    const f32 thick = bWings ? k_fThick : k_fPlate;
    const CKVector3 vFoot = {bWings ? 0.5f * (k_fSpine + width) : 0.0f, top - thick, middle};
    const CKVector3 vPart = {width, thick, length};
    draft.m_Part.AddBox(k_Planks, vFoot, vPart - CKVector3{0.02f, 0, 0.04f});
    draft.m_Part.AddPlatform(vFoot, vPart);
    for (Model* pModel : {&draft.m_Segment, &draft.m_Part}) // or one wouldn't see who is below
        *pModel = GiveWay(std::move(*pModel));
    draft.m_pSounds = a_rShop.m_Sounds.AddList(
        {MakeThud(0.16f, 240.0f, 0.5f), MakeWhoosh(0.5f, 500.0f), MakeThud(0.3f, 110.0f, 0.7f)}, 4.0f, 45.0f);
    CKHkBridgeBase& rBridge = AddBridge(a_rShop.m_Stage, a_rBrink, draft);
    rBridge.m_fSlideSpeed *= a_rBridge.m_fHaste;
    rBridge.m_fSlideAcceleration *= a_rBridge.m_fHaste * a_rBridge.m_fHaste;
    if (auto* pWinged = CastTo<CKHkButterflyBridge>(&rBridge))
        pWinged->m_fWingSpeed *= a_rBridge.m_fHaste;
    a_rShop.m_aWhenBuilt.push_back(
        [&rLevel = a_rShop.m_rLevel, &rBridge, a_rBrink, a_rBridge]
        { JoinBridge(rLevel, rBridge, a_rBrink, a_rBridge.m_fWidth, a_rBridge.m_fOntoBanks); });
    return rBridge;
}
