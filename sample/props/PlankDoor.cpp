#include "sample/props/PlankDoor.h"

#include "authoring/stage/Mechanisms.h"
#include "mechanisms/CKHkDoor.h"
#include "sample/levels/Workshop.h"
#include "sample/sound/Noises.h"

Model::Solid MakeJamb(f32 a_fSide, f32 a_fFrom, f32 a_fWide, f32 a_fHigh, f32 a_fSplay, f32 a_fDeep)
{
    constexpr f32 k_fEdge = 0.04f;
    const f32 from = a_fSide * a_fFrom, splayed = from + a_fSide * a_fSplay, to = from + a_fSide * a_fWide;
    const f32 z = a_fSide; // either way round the outline
    return {.m_avOutline = {{from, 0, -z * k_fEdge},
                            {from, 0, z * k_fEdge},
                            {splayed, 0, z * a_fDeep},
                            {to, 0, z * a_fDeep},
                            {to, 0, -z * a_fDeep},
                            {splayed, 0, -z * a_fDeep}},
            .m_fHeight = a_fHigh,
            .m_bGivesWay = true}; // one sees who is behind it
}

CKHkDoor& AddPlankDoor(Workshop& a_rShop, const Place& a_rPlace, f32 a_fRoomAside)
{
    constexpr f32 k_fHalf = 0.5f * k_fPlankDoorWidth, k_fTop = k_fPlankDoorHeight, k_fPost = 1.1f, k_fPlank = 0.25f;
    Model frame;
    for (const f32 side : {-1.0f, 1.0f}) // the leaves slide behind them
    {
        frame.AddBox(k_Masonry, {side * (k_fHalf + 0.5f * k_fPost), -0.3f, 0}, {k_fPost, k_fTop + 0.3f, 0.5f});
        frame.m_aSolids.push_back(MakeJamb(side, k_fHalf, k_fPost, k_fTop + 1.5f));
    }
    // In pieces: with corners over the doorway, it gives way to who is seen below it.
    constexpr f32 k_fLintel = 0.5f * k_fPlankDoorWidth + 1.2f, k_fOver = 0.5f * k_fPlankDoorWidth - 0.4f;
    for (const auto& [from, to] : {std::pair(-k_fLintel, -k_fOver), {-k_fOver, k_fOver}, {k_fOver, k_fLintel}})
        frame.AddBox(k_Timber, {0.5f * (from + to), k_fTop, 0}, {to - from, 0.26f, 0.62f});
    const Place place = a_rShop.m_Stage.Put(frame, a_rPlace);

    DoorDraft draft;
    draft.m_fRoomAside = a_fRoomAside;
    draft.m_fWidth = k_fPlankDoorWidth;
    draft.m_fHeight = k_fTop;
    draft.m_fOpening = k_fHalf - 0.04f;
    for (const f32 side : {-1.0f, 1.0f})
    {
        Model& rLeaf = side > 0.0f ? draft.m_Right : draft.m_Left;
        for (f32 x = 0.5f * k_fPlank; x < k_fHalf; x += k_fPlank)
            rLeaf.AddBox(k_Planks, {side * x, 0.03f, 0}, {k_fPlank - 0.02f, k_fTop - 0.05f, 0.1f});
        for (const f32 height : {0.4f, 1.7f}) // drawn in one go with the planks
            rLeaf.AddBox({Stuff::Wood, k_Iron.m_Tint}, {side * 0.5f * k_fHalf, height, 0}, {k_fHalf, 0.12f, 0.14f});
    }
    draft.m_pSounds = a_rShop.m_Sounds.AddList({MakeCreak(), MakeThud(0.3f, 90.0f, 0.6f)}, 4.0f, 40.0f);
    return AddDoor(a_rShop.m_Stage, place, std::move(draft));
}
