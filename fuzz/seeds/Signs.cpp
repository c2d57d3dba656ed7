// What points something out in the world, and small fires.

#include "authoring/Signs.h"
#include "authoring/Effects.h"
#include "fuzz/SeedLevel.h"
#include "fx/effects/CKFireBallFx.h"
#include "fx/nodes/CGlowNodeFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKCounterFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "fx/signs/CKTargetCursorFx.h"
#include "render/CSGRootNode.h"
#include "showcase/CKHkShowSign.h"

namespace
{
class SignSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddSigns();

private:
    CParticlesNodeFx* AddSparks();
    void Show(CKFxDataBase& a_rData);
};
const SeedScene s_aScenes[] = {{"signs", &SignSeeds::AddSigns}};

CParticlesNodeFx* SignSeeds::AddSparks()
{
    return AddParticlesNode(m_rLevel, GetFlatRoot(m_rLevel), {}, std::make_unique<gfx::Emitter>(2), m_pTexture);
}

void SignSeeds::Show(CKFxDataBase& a_rData)
{
    auto* pShow = m_rLevel.AddActor<CKHkShowSign>();
    pShow->m_Plate.radius = 1000.0f;
    pShow->m_fInterval = 0.03f;
    pShow->m_pFxData = &a_rData;
    pShow->m_apThings = {AddNode(), AddNode()};
}

void SignSeeds::AddSigns()
{
    const FxLook look = {.m_pMesh = MakeSign(SignSide::Front), .m_eMaterial = CMaterial::Kind::UvTransform};
    for (const bool projected : {false, true})
    {
        auto* pIcon = Add<CKInputIconFxData>();
        pIcon->m_pTexture = m_pTexture;
        pIcon->m_bProjected = projected;
        AddFxPool<CKInputIconNodeFx>(m_rLevel, *pIcon, 1, look);
        Show(*pIcon);
    }
    auto* pCursor = Add<CKTargetCursorFxData>();
    auto* pRing = AddFxPool<CKTargetCursorNodeFx>(m_rLevel, *pCursor, 1, look)[0];
    pRing->m_pCursorNode = pRing->m_pNode;
    Show(*pCursor);

    auto* pCounter = Add<CKCounterFxData>();
    pCounter->m_Colours.m_aKeys = {{0.0f, {}}, {1.0f, {}}};
    pCounter->m_ui8CounterFlags = CKCounterFxData::k_SameSizeAnywhere;
    auto* pPie = AddFxPool<CKCounterNodeFx>(m_rLevel, *pCounter, 1, {.m_pMesh = MakePie(4)})[0];
    pPie->m_pGaugeNode = pPie->m_pNode;
    pPie->m_pNode->m_pFirstGeometry->m_pNextGeometry = AddFxGeometry(m_rLevel, look);
    pPie->m_pSteadyParticles = AddSparks();
    pPie->m_pBurstParticles = AddSparks();
    pPie->m_Pop.m_aKeys = {{0.0f, 0.0f}, {1.0f, 1.0f}};
    Show(*pCounter);

    auto* pFire = Add<CKFireBallFxData>();
    AddFxPool<CKFireBallNodeFx>(m_rLevel, *pFire, 1, look)[0]->m_pTrail = AddSparks();
    Show(*pFire);

    auto* pLamps = AddNode<CGlowNodeFx>();
    pLamps->SetFlags(CGlowNodeFx::k_Directed | CGlowNodeFx::k_OwnDirections | CGlowNodeFx::k_PointsOnNode |
                         CGlowNodeFx::k_Flickers,
                     true);
    pLamps->m_avPoints = pLamps->m_avDirections = {{0, 0, 1}, {0, 1, 0}};
    pLamps->m_pTexture = m_pTexture;
    using Tank = gfx::ParticleTank;
    pLamps->m_pFirstGeometry = AddFxGeometry(
        m_rLevel, {.m_ui32Particles = 2, .m_ui32ParticleArrays = Tank::k_Positions | Tank::k_Colours | Tank::k_Sizes});
}
} // namespace
