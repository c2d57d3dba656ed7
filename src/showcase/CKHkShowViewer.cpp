#include "showcase/CKHkShowViewer.h"

#include "camera/CKSrvCamera.h"
#include "core/CKAngles.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"

#include <algorithm>
#include <cmath>
#include <utility>

static const CKClassDescriptor<CKHkShowViewer> s_Descriptor;

void CKHkShowViewer::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fPace = 0.8f; // radians a second
    const CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get();
    if (!m_pNode || !pHeroes || pHeroes->GetControlledHeroes().empty())
        return;
    const CKVector3 vHero = pHeroes->GetControlledHeroes().front()->GetPosition();
    const CKVector3 vEye = Pages().m_pSrvCamera->m_vEye;
    const f32 view = HeadingAngleFromZ(GetLevelWay(vHero, vEye));
    const f32 most = k_fPace * a_rTimer.FrameTime();
    const bool bTurns = std::abs(WrapAngleSigned(view - std::exchange(m_fView, view))) > most;
    const f32 turn = WrapAngleSigned(view - m_fHeading);
    const CKGrpQ4Enemy* pEnemies = CKGrpQ4Enemy::Get();
    const bool bFought = std::exchange(m_bFights, pEnemies && pEnemies->IsZoneAlert());
    if (bFought && !m_bFights)
        Pages().m_pSrvCamera->ShowWayOn();
    if (!m_bFights)
        m_fHeading = view;
    else if (!bTurns)
        m_fHeading += std::clamp(turn, -most, most);
    m_pNode->SetPosition(vHero + CKVector3{std::sin(m_fHeading), 0.0f, std::cos(m_fHeading)} * DistanceXZ(vHero, vEye));
}
