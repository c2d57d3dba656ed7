#include "authoring/PracticeDummy.h"

#include "render/CKAACylinder.h"
#include "render/CKBoundingSphere.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "world/CKVolumeMask.h"

CKHkShowDummy& AddPracticeDummy(CKLevelDraft& a_rLevel, CKGrpQ4Enemy& a_rEnemies, CNode& a_rFigure)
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

    auto& rDummy = *a_rLevel.New<CKHkShowDummy>();
    rDummy.m_pNode = &a_rFigure;
    rDummy.m_pBody = &rBody;
    rDummy.m_pFist = &rFist;
    rDummy.m_pBack = a_rLevel.New<CSGHotSpot>();
    rDummy.m_pBack->m_pOwner = &a_rFigure;
    rDummy.m_pBack->m_vPosition = {0.0f, 0.9f, -0.3f};
    for (CKBoundingVolumeBase* pVolume : {rDummy.m_pBody, rDummy.m_pFist})
    {
        pVolume->m_ui8VolumeKind = VolumeKind::k_Enemy;
        pVolume->m_pOwner = &rDummy;
        a_rFigure.AddChild(*pVolume);
    }
    a_rEnemies.AddMember(&rDummy);
    return rDummy;
}
