// Corner E: a field at its far end, where a machine makes balls of straw. Three hits on the target open the pen behind
// it.

#include "authoring/Scripts.h"
#include "engine/CKMessages.h"
#include "mechanisms/CKHkEnemyTarget.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/BallGame.h"
#include "sample/props/Layout.h"
#include "sample/props/Lever.h"

void AddBallField(Workshop& a_rShop, const Place& a_rMiddle)
{
    constexpr f32 k_fSide = 7.6f, k_fNear = -6.0f, k_fFar = -17.0f, k_fWayIn = 3.0f;
    Stage& rStage = a_rShop.m_Stage;
    for (const f32 side : {-1.0f, 1.0f})
        PutFence(rStage, std::array{a_rMiddle.At(side * k_fSide, k_fNear).m_vPoint,
                                    a_rMiddle.At(side * k_fWayIn, k_fNear).m_vPoint});

    const CKVector3 vNear = a_rMiddle.At(k_fSide, k_fNear + 4.0f).m_vPoint,
                    vFar = a_rMiddle.At(-k_fSide, k_fFar).m_vPoint;
    CKBox field;
    const CKVector3 corners[] = {vNear - k_vUpwards, vFar + k_vUpwards * 4.0f};
    GrowBoxByPoints(field, corners, 2);

    BallGame game(a_rShop);
    game.AddMachine(rStage.m_Land.Drop(a_rMiddle.At(5.8f, -8.5f, -90.0f)), 4);
    CKHkEnemyTarget& rTarget = game.AddTarget(rStage.m_Land.Drop(a_rMiddle.At(-3.5f, -16.0f, 15.0f)), field);
    Pull(a_rShop,
         AddLever(a_rShop, rStage.m_Land.Drop(a_rMiddle.At(-6.4f, -8.0f, 90.0f)),
                  {u"#$3# Mend the target", u"#$3# R\u00E9parer la cible"}),
         rTarget, CKHkEnemyTarget::k_MsgMakeWhole);
}
