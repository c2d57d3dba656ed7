#include "mechanisms/HeldHeroes.h"

#include "camera/CKSrvCamera.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"

#include <algorithm>

void ReturnModel(CKHeroAccess& a_rHero)
{
    CNode* pModel = a_rHero.m_pNode;
    if (!pModel || !Pages().m_pSceneRoot || pModel->m_pParent == Pages().m_pSceneRoot)
        return;
    pModel->UpdateWorldMatrix();
    Pages().m_pSceneRoot->AddChildKeepWorld(*pModel);
}

void LetHeroGo(CKHeroAccess& a_rHero, const CKBaseObject& a_rOwner)
{
    if (a_rHero.GetOwner() != &a_rOwner)
        return;
    ReturnModel(a_rHero);
    a_rHero.DetachFromOwner();
}

void LetAllHeroesGo(CKBaseObject& a_rOwner)
{
    if (Pages().m_pSrvCamera)
        Pages().m_pSrvCamera->m_Holders.Set(a_rOwner, false);
    CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    if (!pTeam)
        return;
    for (CKHeroAccess* pHero : pTeam->GetAllHeroes())
        LetHeroGo(*pHero, a_rOwner);
    pTeam->SetHeroSwitchLocked(a_rOwner, false);
    pTeam->SetInputLocked(a_rOwner, false);
}

bool CKLeftBehind::Update(const CKHeroAccess& a_rHero, const CKVector3& a_vPlace)
{
    constexpr f32 k_fAway = 20.0f;
    const auto apPlayed = CKGrpHeroBase::Get()->GetControlledHeroes();
    if (a_rHero.IsControlled())
    {
        m_bOneOfTwo = apPlayed.size() > 1;
        return false;
    }
    return (m_bOneOfTwo && apPlayed.size() == 1) ||
           std::ranges::none_of(apPlayed, [&](const CKHeroAccess* a_pHero)
                                { return IsWithinDistanceXZ(a_pHero->GetPosition(), a_vPlace, k_fAway); });
}

// --- A seat

void CKHeroSeat::Take(CKHeroAccess& a_rHero, CSGHotSpot& a_rSpot)
{
    constexpr f32 k_fGlide = 0.25f; // seconds
    CNode* pModel = a_rHero.m_pNode;
    if (!pModel || !a_rSpot.m_pOwner)
        return;
    pModel->UpdateWorldMatrix();
    const CKMatrix from = pModel->GetWorldMatrix();
    a_rHero.SetPlacementOwnerDriven(true);
    a_rSpot.m_pOwner->UpdateWorldMatrix();
    a_rSpot.AttachNode(*pModel);
    const CKMatrix parent = a_rSpot.m_pOwner->GetBoneWorldMatrix(a_rSpot.m_ui8Bone);
    const CKMatrix& rSeat = pModel->m_Frame.m_Modelling;
    const auto glide = [](const CKVector3& a_vFrom, const CKVector3& a_vTo) {
        return CKSmoothedPoint{a_vTo, a_vFrom, DistanceVector3(a_vFrom, a_vTo) / k_fGlide};
    };
    m_Place = glide(InverseTransformPoint(parent, from.position), rSeat.position);
    m_Facing = glide(InverseRotateVector(parent, from.at), rSeat.at);
    m_pModel = pModel;
    Update(0.0f);
}

void CKHeroSeat::Update(f32 a_fSeconds)
{
    constexpr f32 k_fBehind = 0.1f; // on the way through there, he would look nowhere
    if (!m_pModel)
        return;
    m_pModel->SetPosition(m_Place.Advance(a_fSeconds));
    CKVector3 vFacing = m_Facing.Advance(a_fSeconds);
    if (NormalizeVector3(vFacing) > k_fBehind)
        m_pModel->AlignAtAxisWithRight(vFacing, k_vWorldUp);
}
