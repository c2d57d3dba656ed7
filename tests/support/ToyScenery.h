#pragma once

// A plain village for picture tests. Everything stands on a node of its own below the given one.

#include "authoring/Pictures.h"
#include "authoring/Scenery.h"
#include "render/CSGBkgRootNode.h"
#include "render/CTextureDictionary.h"
#include "render/TextureIo.h"

// Both sides of a picture.
inline void AddTwoSided(ShapeBuilder& a_rShape, const std::array<CKVector3, 4>& a_avCorners,
                        CKVector2 a_vTimes = {1, 1})
{
    const auto& [topLeft, bottomLeft, bottomRight, topRight] = a_avCorners;
    a_rShape.AddQuad(a_avCorners, a_vTimes);
    a_rShape.AddQuad({topRight, bottomRight, bottomLeft, topLeft}, a_vTimes);
}

// Alpha along the edge of something that the alpha test cuts out: magnified, the edge stays smooth.
inline u8 GetEdgeAlpha(f32 a_fPixelsInside)
{
    return u8(std::clamp(200.0f + a_fPixelsInside * 50.0f, 0.0f, 255.0f));
}

// Leaves with holes between them.
inline gfx::Image PaintLeaves(CKColour a_Leaf, i32 a_i32Size = 128)
{
    return Paint(a_i32Size,
                 [=](i32 x, i32 y)
                 {
                     const f32 fromMiddle = std::hypot(f32(x) / f32(a_i32Size) - 0.5f, f32(y) / f32(a_i32Size) - 0.5f);
                     const f32 density = GetNoise(x, y, a_i32Size / 8, a_i32Size) * 0.5f +
                                         GetNoise(x, y, a_i32Size / 32, a_i32Size) * 0.5f + 0.8f - fromMiddle * 2.0f;
                     CKColour colour = Shade(a_Leaf, 0.5f + GetGrain(x, y, a_i32Size));
                     colour.a = GetEdgeAlpha((density - 0.5f) * f32(a_i32Size) / 8.0f);
                     return colour;
                 });
}

// Clouds at the top, haze at the horizon.
inline gfx::Image PaintSky()
{
    return Paint(256,
                 [](i32 x, i32 y)
                 {
                     const f32 height = 1.0f - f32(y) / 256.0f;
                     const f32 cloud = std::clamp(GetGrain(x, y, 256) * 3.0f - 1.4f, 0.0f, 1.0f) * height;
                     const auto mix = [&](f32 a_fHaze, f32 a_fBlue)
                     { return u8(std::lerp(std::lerp(a_fHaze, a_fBlue, height), 250.0f, cloud)); };
                     return CKColour{mix(236.0f, 84.0f), mix(236.0f, 140.0f), mix(236.0f, 214.0f), 255};
                 });
}

// Ridges before nothing: alpha cuts them out.
inline gfx::Image PaintMountains()
{
    constexpr i32 k_i32Size = 512;
    return Paint(k_i32Size,
                 [](i32 x, i32 y)
                 {
                     const auto getRidge = [](i32 a_i32X)
                     {
                         return 120.0f + 180.0f * GetNoise(a_i32X, 0, 128, k_i32Size) +
                                60.0f * GetNoise(a_i32X, 0, 32, k_i32Size) + 12.0f * GetNoise(a_i32X, 0, 8, k_i32Size);
                     };
                     const f32 height = f32(k_i32Size - y);
                     const f32 rough = GetGrain(x, y, k_i32Size) - 0.5f;
                     const auto getRelief = [y](i32 a_i32X)
                     { return GetNoise(a_i32X, y, 64, k_i32Size) + GetNoise(a_i32X, y, 16, k_i32Size) * 0.3f; };
                     const f32 slope = getRelief((x + 5) % k_i32Size) - getRelief(x); // the sun stands at its left
                     CKColour colour = Shade({112, 130, 146, 255}, 1.0f + rough * 0.5f + slope * 2.5f);
                     if (height > 265.0f + rough * 90.0f)
                         colour = Shade({238, 242, 248, 255}, 1.0f + slope * 0.8f); // snow
                     const f32 haze = std::pow(1.0f - std::min(height / 330.0f, 1.0f), 0.9f);
                     for (u8 CKColour::*pChannel : {&CKColour::r, &CKColour::g, &CKColour::b})
                         colour.*pChannel = u8(std::lerp(f32(colour.*pChannel), 236.0f, haze));
                     colour.a = GetEdgeAlpha(getRidge(x) - height);
                     return colour;
                 });
}

class ToyScenery : public Scenery
{
public:
    // The textures of everything below, for the file of the level. To be made first.
    CTextureDictionary* AddTextures()
    {
        auto* pTextures = New<CTextureDictionary>();
        pTextures->AddTexture("grass", PaintGrain({96, 132, 58, 255}, 0.6f));
        pTextures->AddTexture("path", PaintGrain({168, 140, 100, 255}, 0.5f));
        pTextures->AddTexture("plaster", PaintGrain({226, 214, 186, 255}, 0.25f));
        pTextures->AddTexture("wood", PaintGrain({110, 82, 56, 255}, 0.8f));
        pTextures->AddTexture("stones", PaintStones({168, 160, 148, 255}, {104, 98, 90, 255}, 8, 4));
        pTextures->AddTexture("tiles", PaintStones({178, 82, 52, 255}, {96, 44, 30, 255}, 8, 8));
        pTextures->AddTexture("leaves", PaintLeaves({82, 128, 44, 255}));
        pTextures->AddTexture("water", PaintGrain({70, 130, 150, 255}, 0.7f));
        pTextures->AddTexture("bkg_sky", PaintSky(), gfx::Address::Wrap, gfx::Address::Clamp);
        pTextures->AddTexture("bkg_mountains", PaintMountains(), gfx::Address::Wrap, gfx::Address::Clamp);
        return pTextures;
    }

    CNode* AddGround(CSGBranch& a_rParent, const CKVector3& a_vCentre, f32 a_fWidth, f32 a_fDepth)
    {
        return AddCarpet(a_rParent, "grass", a_vCentre, a_fWidth, a_fDepth);
    }

    CNode* AddPath(CSGBranch& a_rParent, const CKVector3& a_vCentre, f32 a_fWidth, f32 a_fDepth)
    {
        return AddCarpet(a_rParent, "path", a_vCentre + CKVector3{0.0f, 0.02f, 0.0f}, a_fWidth, a_fDepth);
    }

    CNode* AddHouse(CSGBranch& a_rParent, const CKVector3& a_vPlace, f32 a_fHeading, f32 a_fWidth = 6.0f)
    {
        const f32 x = a_fWidth * 0.5f;
        const f32 z = a_fWidth * 0.4f;
        constexpr f32 k_fWall = 2.8f;
        constexpr f32 k_fPlinth = 0.5f;
        constexpr f32 k_fOverhang = 0.4f;
        const f32 ridge = k_fWall + z;
        CNode* pNode = AddNode(a_rParent, a_vPlace, a_fHeading);

        ShapeBuilder plinth(FindTextureByName("stones"));
        plinth.AddBlock({-x - 0.1f, 0, -z - 0.1f}, {x + 0.1f, k_fPlinth, z + 0.1f}, 2.0f);
        AddGeometry(*pNode, plinth);

        ShapeBuilder walls(FindTextureByName("plaster"));
        walls.AddBlock({-x, k_fPlinth, -z}, {x, k_fWall, z}, 3.0f, false);
        for (f32 side : {1.0f, -1.0f}) // gables
        {
            const CKVector3 avCorners[] = {
                {side * x, ridge, 0}, {side * x, k_fWall, side * z}, {side * x, k_fWall, -side * z}};
            const CKVector2 avUvs[] = {{0.5f, 0.0f}, {0.0f, 1.0f}, {1.0f, 1.0f}};
            walls.AddFace(avCorners, avUvs);
        }
        AddGeometry(*pNode, walls);

        ShapeBuilder roof(FindTextureByName("tiles"));
        const f32 eaves = k_fWall - k_fOverhang;
        const f32 length = x + k_fOverhang;
        for (f32 side : {1.0f, -1.0f})
            AddTwoSided(roof,
                        {{{-side * length, ridge, 0},
                          {-side * length, eaves, side * (z + k_fOverhang)},
                          {side * length, eaves, side * (z + k_fOverhang)},
                          {side * length, ridge, 0}}},
                        {length, z * 0.7f});
        AddGeometry(*pNode, roof);

        ShapeBuilder wood(FindTextureByName("wood"));
        wood.AddBlock({-0.55f, 0.0f, -z - 0.16f}, {0.55f, 2.1f, -z}, 1.0f); // door
        for (f32 window : {-x * 0.62f, x * 0.62f})
            wood.AddBlock({window - 0.45f, 1.2f, -z - 0.06f}, {window + 0.45f, 2.1f, -z}, 1.0f);
        AddGeometry(*pNode, wood);
        return pNode;
    }

    CNode* AddTree(CSGBranch& a_rParent, const CKVector3& a_vPlace, f32 a_fHeight = 6.0f)
    {
        CNode* pNode = AddNode(a_rParent, a_vPlace, a_vPlace.x * 40.0f);
        ShapeBuilder trunk(FindTextureByName("wood"));
        const f32 thickness = a_fHeight * 0.035f;
        trunk.AddBlock({-thickness, 0, -thickness}, {thickness, a_fHeight * 0.6f, thickness}, 1.0f, false);
        AddGeometry(*pNode, trunk);

        ShapeBuilder crown(FindTextureByName("leaves"));
        constexpr u32 k_ui32Planes = 4;
        for (u32 i = 0; i < k_ui32Planes; ++i)
        {
            const f32 angle = k_fPi * f32(i) / f32(k_ui32Planes);
            const f32 x = std::cos(angle) * a_fHeight * 0.42f;
            const f32 z = std::sin(angle) * a_fHeight * 0.42f;
            const f32 low = a_fHeight * 0.3f;
            AddTwoSided(crown, {{{x, a_fHeight, z}, {x, low, z}, {-x, low, -z}, {-x, a_fHeight, -z}}});
        }
        gfx::Mesh& rCrown = *crown.GetMesh();
        for (std::size_t i = 0; i < rCrown.m_aPositions.size(); ++i) // light comes from above only
            rCrown.m_aColours[i] = Shade({}, rCrown.m_aPositions[i].y < a_fHeight ? 0.6f : 1.0f);
        CGeometry* pCrown = AddGeometry(*pNode, crown);
        AddMaterial(*pCrown)->m_ui32Flags |= CMaterial::k_Alpha;
        return pNode;
    }

    CNode* AddWall(CSGBranch& a_rParent, const CKVector3& a_vLow, const CKVector3& a_vHigh)
    {
        const CKVector3 vPlace = {(a_vLow.x + a_vHigh.x) * 0.5f, a_vLow.y, (a_vLow.z + a_vHigh.z) * 0.5f};
        CNode* pNode = AddNode(a_rParent, vPlace);
        ShapeBuilder wall(FindTextureByName("stones"));
        wall.AddBlock(a_vLow - vPlace, a_vHigh - vPlace, 2.0f);
        AddGeometry(*pNode, wall);
        return pNode;
    }

    CNode* AddPond(CSGBranch& a_rParent, const CKVector3& a_vCentre, f32 a_fWidth, f32 a_fDepth)
    {
        CNode* pNode = AddCarpet(a_rParent, "water", a_vCentre, a_fWidth, a_fDepth);
        MakeWater(*pNode->m_pFirstGeometry);
        return pNode;
    }

    // Around everything, with the sky behind them.
    CSGBkgRootNode* AddMountains(CSGBranch& a_rParent)
    {
        auto* pRoot = New<CSGBkgRootNode>();
        a_rParent.AddChild(*pRoot);
        constexpr u32 k_ui32Sides = 16;
        const auto addRing = [&](const char* a_szTexture, f32 a_fRadius, f32 a_fLow, f32 a_fHigh, f32 a_fTimes)
        {
            ShapeBuilder ring(FindTextureByName(a_szTexture));
            for (u32 i = 0; i < k_ui32Sides; ++i)
            {
                const auto corner = [&](u32 a_ui32Side, f32 a_fHeight)
                {
                    const f32 angle = k_fTwoPi * f32(a_ui32Side) / f32(k_ui32Sides);
                    return CKVector3{std::sin(angle) * a_fRadius, a_fHeight, std::cos(angle) * a_fRadius};
                };
                const CKVector3 avCorners[] = {corner(i + 1, a_fHigh), corner(i + 1, a_fLow), corner(i, a_fLow),
                                               corner(i, a_fHigh)};
                const f32 u0 = a_fTimes * f32(i) / f32(k_ui32Sides);
                const f32 u1 = a_fTimes * f32(i + 1) / f32(k_ui32Sides);
                const CKVector2 avUvs[] = {{u1, 0}, {u1, 1}, {u0, 1}, {u0, 0}};
                ring.AddFace(avCorners, avUvs);
            }
            ring.GetMesh()->m_ui32Flags = 0; // without shades
            CGeometry* pRing = AddGeometry(*pRoot, ring);
            pRing->SetFlags(CGeometry::k_Fog, false);
            pRing->SetPass(CGeometry::Pass::Background);
            return pRing;
        };
        addRing("bkg_sky", 900.0f, -100.0f, 700.0f, 4.0f);
        CGeometry* pMountains = addRing("bkg_mountains", 800.0f, -40.0f, 160.0f, 6.0f);
        AddMaterial(*pMountains)->m_ui32Flags |= CMaterial::k_Alpha;
        pMountains->ComputeRenderList();
        return pRoot;
    }

private:
    CNode* AddCarpet(CSGBranch& a_rParent, const char* a_szTexture, const CKVector3& a_vCentre, f32 a_fWidth,
                     f32 a_fDepth)
    {
        constexpr f32 k_fTextureSize = 4.0f;
        CNode* pNode = AddNode(a_rParent, a_vCentre);
        ShapeBuilder shape(FindTextureByName(a_szTexture));
        const f32 x = a_fWidth * 0.5f;
        const f32 z = a_fDepth * 0.5f;
        shape.AddQuad({{{-x, 0, -z}, {-x, 0, z}, {x, 0, z}, {x, 0, -z}}},
                      {a_fWidth / k_fTextureSize, a_fDepth / k_fTextureSize});
        AddGeometry(*pNode, shape);
        return pNode;
    }
};
