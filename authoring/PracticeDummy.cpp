#include "authoring/PracticeDummy.h"

#include "render/CKAACylinder.h"
#include "render/CKBoundingSphere.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "world/CKVolumeMask.h"

void SetUpPracticeDummy(CKLevelDraft& a_rLevel, CKGrpQ4Enemy& a_rEnemies, CNode& a_rFigure, CKHkShowDummy& a_rDummy)
{
    constexpr f32 k_fHalfHeight = 0.85f;
    auto& rBody = *a_rLevel.New<CKAACylinder>();
    rBody.m_fRadius = rBody.m_fCylinderRadius = 0.35f;
    rBody.m_fHalfHeight = k_fHalfHeight;
    rBody.SetPosition({0.0f, k_fHalfHeight, 0.0f});
    auto& rFist = *a_rLevel.New<CKBoundingSphere>();
    rFist.m_fRadius = 0.5f;
    rFist.m_ui16VolumeMask = VolumeMask::k_HurtsHeroes;
    rFist.SetPosition({0.0f, 1.0f, 0.8f});

    a_rDummy.m_pNode = &a_rFigure;
    a_rDummy.m_pBody = &rBody;
    a_rDummy.m_pFist = &rFist;
    a_rDummy.m_pBack = a_rLevel.New<CSGHotSpot>();
    a_rDummy.m_pBack->m_pOwner = &a_rFigure;
    a_rDummy.m_pBack->m_vPosition = {0.0f, 0.9f, -0.3f};
    for (CKBoundingVolumeBase* pVolume : {a_rDummy.m_pBody, a_rDummy.m_pFist})
    {
        pVolume->m_ui8VolumeKind = VolumeKind::k_Enemy;
        pVolume->m_pOwner = &a_rDummy;
        a_rFigure.AddChild(*pVolume);
    }
    a_rEnemies.AddMember(&a_rDummy);
}
