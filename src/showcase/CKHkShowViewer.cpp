#include "showcase/CKHkShowViewer.h"

#include "camera/CKSrvCamera.h"
#include "core/CKAngles.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "enemies/CKEnemyResourceSet.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKHkQ4Enemy.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CAnimatedNode.h"
#include "render/CCloneBinding.h"

#include <algorithm>
#include <cmath>
#include <utility>

static const CKClassDescriptor<CKHkShowViewer> s_Descriptor;

static void LetGiveWay(const CKHkQ4Enemy& a_rEnemy, bool a_bOn)
{
    constexpr u32 k_ui32GivesWay = gfx::InstanceSet::Instance::k_GivesWay;
    const auto set = [=](CNode* a_pNode)
    {
        if (CCloneBinding* pClone = CCloneBinding::Find(a_pNode))
            pClone->m_ui32CloneValue = (pClone->m_ui32CloneValue & ~k_ui32GivesWay) | (a_bOn ? k_ui32GivesWay : 0);
    };
    for (const CKEnemyResourceSet* pLook : a_rEnemy.m_apResourceSets)
    {
        if (!pLook)
            continue;
        std::ranges::for_each(pLook->m_apModels, set);
        std::ranges::for_each(pLook->m_apNodes, set);
    }
}

void CKHkShowViewer::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_bEnemiesGiveWay);
}

// Of whom a hero holds, only dots would stay over the hero's face.
void CKHkShowViewer::ShowHeldOnes() const
{
    constexpr f32 k_fFillsPicture = 2.5f;
    const CKGrpQ4Enemy* pEnemies = CKGrpQ4Enemy::Get();
    if (!m_bEnemiesGiveWay || !pEnemies)
        return;
    for (const CKHkEnemyBase* pActive : pEnemies->GetActiveEnemies())
        if (const auto* pEnemy = CastTo<CKHkQ4Enemy>(pActive))
            LetGiveWay(*pEnemy, !pEnemy->m_pHolder || DistanceVector3(pEnemy->m_vPosition,
                                                                      Pages().m_pSrvCamera->m_vEye) < k_fFillsPicture);
}

void CKHkShowViewer::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fPace = 0.8f; // radians a second
    ShowHeldOnes();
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
