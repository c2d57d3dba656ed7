// The hammer's shaft: on a ledge above the road through the gorge.

#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Hammer.h"
#include "sample/props/Ledges.h"

void AddHammerShaft(Workshop& a_rShop)
{
    constexpr BlockStuff k_Crag = {{Stuff::Rock, Rgb(0xB8A498)}, {Stuff::Foliage, Rgb(0x84B848)}};
    constexpr f32 k_fBeforePass = 13.0f, k_fAside = 2.4f, k_fDepth = 1.3f;
    Stage& rStage = a_rShop.m_Stage;
    const Place ledge =
        rStage.m_Land.Drop(GetRoad().Beside(GetRoad().GetPass(k_Fields) - k_fBeforePass, k_fAside)); // faces the road
    rStage.Put(MakeBlock({2.2f, 0, 0}, {1.5f, 1.2f, k_fDepth}, 0, k_Crag), ledge);
    rStage.Put(MakeLedge({}, {2.9f, 2.4f, k_fDepth}, k_Crag), ledge);
    AddPiece(a_rShop, k_HammerShaft, MakeHammerShaft(), {u"The hammer's shaft", u"Le manche du marteau"},
             ledge.ToWorld({-0.3f, 3.4f, 0}));
}
