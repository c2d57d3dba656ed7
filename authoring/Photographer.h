#pragma once

// Takes pictures of a level while the world is made: the land and all that stands on it, and people with their arms
// hanging. Crowds, particles and whatever else only the game can move are left out.

#include "authoring/stage/Daylight.h"
#include "platform/gfx/Image.h"

class CMaterial;
class CNode;
class CSGLeaf;
class SampleLevel;

struct Shot
{
    CKVector3 m_vEye;
    CKVector3 m_vSpot;          // in the middle of the picture
    f32 m_fFieldOfView = 60.0f; // degrees, from the left to the right
};

class Photographer
{
public:
    Photographer(const SampleLevel& a_rLevel, const Hour& a_rHour); // when the level is complete

    gfx::Image Take(const Shot& a_rShot, i32 a_i32Width, i32 a_i32Height) const;

private:
    enum Pass : u8 // in the order of drawing
    {
        k_Background,
        k_Solid,
        k_Blended,
        k_Additive,
        k_PassCount
    };
    struct Picture // of a texture, and its halves
    {
        std::vector<gfx::Image> m_aLevels;
    };
    struct Thing
    {
        Pass m_ePass;
        const gfx::Mesh* m_pMesh;
        const Picture* m_pPicture = nullptr;
        const Picture* m_pDetail = nullptr; // lies over it
        f32 m_fDetailScale = 1.0f;
        bool m_bHasHoles = false;
        bool m_bTwoSided = false;
        CKSphere m_Sphere;
        std::vector<CKVector3> m_avPoints; // in the world
        std::vector<CKColour> m_aColours;
    };
    class Film;

    void Collect(const CSGLeaf& a_rNode, const CKMatrix& a_rParent);
    void AddThings(const CNode& a_rNode, const CKMatrix& a_rToWorld);
    const Picture* GetPicture(gfx::Texture* a_pTexture);

    const Daylight m_Daylight;
    std::map<const gfx::Texture*, Picture> m_Pictures;
    std::vector<Thing> m_aThings;
};
