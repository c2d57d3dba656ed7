// A bolt that jumps between several shapes.

#include "authoring/Copies.h"
#include "authoring/Effects.h"
#include "authoring/Sprites.h"
#include "authoring/World.h"
#include "authoring/stage/Place.h"
#include "fx/effects/CKLightningObjectFx.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CSkinGeometry.h"
#include "sample/props/Blasts.h"

namespace
{

constexpr u8 k_ui8Shapes = 3;
constexpr f32 k_fShown = 0.07f; // seconds that each is seen

// They lie over each other, flat and a metre long, and each has a bone.
class BoltMaker
{
public:
    explicit BoltMaker(gfx::Ref<gfx::Texture> a_pTexture)
    {
        m_pMesh->m_ui32Flags = gfx::Mesh::k_Prelit | gfx::Mesh::k_ModulateColour;
        m_pMesh->m_aParts.emplace_back().m_pMaterial = gfx::Material::Create();
        m_pMesh->m_aParts[0].m_pMaterial->m_pTexture = std::move(a_pTexture);
        m_pMesh->m_pSkin = std::make_unique<gfx::Skin>();
        m_pMesh->m_pSkin->m_aInverseBind.resize(k_ui8Shapes);
        for (m_ui8Shape = 0; m_ui8Shape < k_ui8Shapes; ++m_ui8Shape)
            AddTrunk();
    }

    const gfx::Ref<gfx::Mesh> m_pMesh = gfx::Mesh::Create();

private:
    static constexpr f32 k_fStep = 0.05f;

    void AddTrunk()
    {
        constexpr u32 k_ui32Steps = u32(1.0f / k_fStep + 0.5f);
        std::vector<CKVector3> avKnees;
        f32 aside = 0.0f;
        for (u32 i = 0; i <= k_ui32Steps; ++i)
        {
            const f32 place = f32(i) / f32(k_ui32Steps);
            aside += m_Dice.Spread(0.5f);
            aside *= 1.0f - place * place; // it strikes where it is aimed
            avKnees.push_back({aside, 0.0f, place - 0.5f});
        }
        AddLine(avKnees, 0.24f, 0.13f);
        for (u32 i = 2; i + 4 < k_ui32Steps; i += 1 + u32(m_Dice.Roll(0.0f, 4.0f)))
            AddTwig(avKnees[i], u32(m_Dice.Roll(3.0f, 8.0f)));
    }

    void AddTwig(CKVector3 a_vPoint, u32 a_ui32Steps)
    {
        const f32 drift = m_Dice.OneIn(2) ? 0.5f : -0.5f;
        std::vector<CKVector3> avKnees;
        for (u32 i = 0; i < a_ui32Steps; ++i)
        {
            avKnees.push_back(a_vPoint);
            a_vPoint += CKVector3{drift + m_Dice.Spread(0.4f), 0.0f, 0.7f * k_fStep};
        }
        AddLine(avKnees, 0.1f, 0.0f);
    }

    void AddLine(std::span<const CKVector3> a_avKnees, f32 a_fFirstWidth, f32 a_fLastWidth)
    {
        for (std::size_t i = 0; i < a_avKnees.size(); ++i)
        {
            const f32 width = std::lerp(a_fFirstWidth, a_fLastWidth, f32(i) / f32(a_avKnees.size() - 1));
            for (const f32 side : {-1.0f, 1.0f})
            {
                m_pMesh->m_aPositions.push_back(a_avKnees[i] + CKVector3{side * width, 0.0f, 0.0f});
                m_pMesh->m_aUvs.push_back({side * 0.5f + 0.5f, 0.5f});
                m_pMesh->m_aColours.emplace_back();
                m_pMesh->m_pSkin->m_aVertices.push_back({{m_ui8Shape}, {1.0f}});
            }
            if (i > 0)
                for (int back : {4, 3, 2, 3, 1, 2, 2, 3, 4, 2, 1, 3}) // seen from both sides
                    m_pMesh->m_aParts[0].m_aIndices.push_back(u16(m_pMesh->m_aPositions.size() - std::size_t(back)));
        }
    }

    Dice m_Dice{5};
    u8 m_ui8Shape = 0;
};

// One shape after the other: the others are high above the sky.
gfx::Clip MakeClip()
{
    constexpr f32 k_fJump = 0.004f;
    gfx::Clip clip;
    clip.m_fDuration = k_ui8Shapes * k_fShown;
    clip.m_fRadius = 1.0f;
    const gfx::KeyFrame hidden = {{}, {0.0f, 0.0f, -1000.0f}};
    for (u8 shape = 0; shape < k_ui8Shapes; ++shape)
    {
        const f32 begin = k_fShown * f32(shape);
        auto& raTrack = clip.m_aTracks.emplace_back();
        if (shape > 0)
            raTrack.insert(raTrack.end(), {{0.0f, hidden}, {begin - k_fJump, hidden}});
        raTrack.insert(raTrack.end(), {{begin, {}}, {begin + k_fShown - k_fJump, {}}});
        if (shape + 1 < k_ui8Shapes)
            raTrack.insert(raTrack.end(), {{begin + k_fShown, hidden}, {clip.m_fDuration, hidden}});
    }
    return clip;
}

} // namespace

CKLightningObjectFxData* AddLightning(SampleLevel& a_rLevel)
{
    auto* pBolt = a_rLevel.New<CKLightningObjectFxData>();
    pBolt->m_ui8Mode = CKLightningObjectFxData::k_RandomPhase;
    pBolt->m_fLength = 16.0f;
    auto* pClips = a_rLevel.New<CAnimationDictionary>();
    pClips->m_aui32References = {AddLoneClip(a_rLevel, MakeClip())};
    const std::vector<gfx::Hierarchy::Node> aBones(k_ui8Shapes, {0, true, true});
    for (auto* pPlayer : AddFxPool<CKLightningObjectNodeFx>(a_rLevel, *pBolt, 3))
    {
        auto* pFigure = a_rLevel.New<CAnimatedNode>();
        auto* pGeometry = a_rLevel.New<CSkinGeometry>();
        pGeometry->m_pAtomic = std::make_unique<gfx::Atomic>();
        pGeometry->m_pAtomic->m_pMesh = BoltMaker(a_rLevel.AddTexture("bolt", PaintBolt())).m_pMesh;
        pGeometry->RecomputeBoundingSphere();
        pFigure->m_pFirstGeometry = pGeometry;
        auto* pMaterial = pGeometry->m_pMaterial = a_rLevel.New<CMaterial>();
        pMaterial->SetGeometry(pGeometry);
        pMaterial->m_ui32Flags |= CMaterial::k_Alpha | CMaterial::k_Blending;
        pGeometry->SetDrawMode(CDrawMode::Additive);
        pFigure->CreateSkeleton(aBones);
        ConnectPlayer(a_rLevel, *pFigure);
        pFigure->SetFlags(CSGLeaf::k_Hidden, true);
        a_rLevel.m_pLevel->GetSector(0)->m_pSceneRoot->AddChild(*pFigure);
        pPlayer->m_pNode = pFigure;
        pPlayer->m_pClips = pClips;
    }
    return pBolt;
}
