#pragma once

// Something to be put on the stage: coloured triangles of several stuffs, not lit yet, and what of it is solid.

#include "authoring/stage/Place.h"
#include "authoring/stage/Stuff.h"
#include "platform/gfx/Mesh.h"

#include <functional>
#include <map>
#include <vector>

struct Finish
{
    Stuff m_eStuff = Stuff::Plain;
    Tint m_Tint = {1, 1, 1};
};

class Model
{
public:
    struct Vertex
    {
        CKVector3 m_vPoint;
        CKVector3 m_vNormal;
        CKVector2 m_vUv;
        Tint m_Tint;
        f32 m_fAlpha = 1.0f;
    };
    struct Part
    {
        // So many quads, from the top left as seen from the front.
        static Part MakeLattice(u32 a_ui32Columns, u32 a_ui32Rows, const std::function<Vertex(u32, u32)>& a_rGetVertex);
        void Append(const Part& a_rOther);
        void AddBacks(); // it is seen from both sides, also where that isn't a matter of its stuff
        void DropWhatLooksAway(const CKBox& a_rEyes);                          // nobody sees it who is in there
        gfx::Ref<gfx::Mesh> MakeMesh(gfx::Ref<gfx::Texture> a_pTexture) const; // as light as the tints say

        std::vector<Vertex> m_aVertices;
        std::vector<u32> m_aui32Indices;
    };
    // An upright prism. Its outline has no dents and runs counter-clockwise, seen from above.
    struct Solid
    {
        bool Contains(const CKVector3& a_vPoint, f32 a_fMargin) const;

        std::vector<CKVector3> m_avOutline;
        f32 m_fHeight = 0.0f;
        // The top of a platform, corner by corner above the outline, and what it is like
        // (CCollisionMeshBase::StateFlag). Others have none: nobody stands on them.
        std::vector<f32> m_afTops = {};
        u16 m_ui16Surface = 0;
        f32 m_fPlainBorder = 0.0f; // so far from its outline it is like any ground
        bool m_bGivesWay = false;  // to the view
    };
    struct Ring
    {
        f32 m_fRadius;
        f32 m_fHeight;
    };
    using Shape = std::function<CKVector3(f32 a_fAround, f32 a_fUp)>; // both from 0 to 1

    // Corners run counter-clockwise as seen from the front; the texture hangs from the first to the second.
    void AddTriangle(const Finish& a_rFinish, const std::array<CKVector3, 3>& a_avCorners);
    void AddQuad(const Finish& a_rFinish, const std::array<CKVector3, 4>& a_avCorners);
    void AddCloth(const Finish& a_rFinish, const std::array<CKVector3, 4>& a_avCorners); // with two fronts
    // The whole texture, lit as if it faced along the normal. The vectors reach to its edges. What is cut out of its
    // texture is drawn from both sides.
    void AddCard(const Finish& a_rFinish, const CKVector3& a_vCentre, const CKVector3& a_vRight, const CKVector3& a_vUp,
                 const CKVector3& a_vNormal);

    void AddBox(const Finish& a_rFinish, const CKVector3& a_vFoot, const CKVector3& a_vSize);
    void AddBeam(const Finish& a_rFinish, const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fThickness);

    // These are smooth, and closed around an upright axis. Outlines run upwards.
    void AddRound(const Finish& a_rFinish, u32 a_ui32Sides, u32 a_ui32Bands, const Shape& a_rShape);
    void AddTurned(const Finish& a_rFinish, const CKVector3& a_vFoot, const std::vector<Ring>& a_raOutline,
                   u32 a_ui32Sides = 10);
    void AddEgg(const Finish& a_rFinish, const CKVector3& a_vCentre, const CKVector3& a_vRadii, u32 a_ui32Sides = 7);

    void AddSolidBox(const CKVector3& a_vFoot, const CKVector3& a_vSize);
    void AddSolidPost(const CKVector3& a_vFoot, f32 a_fRadius, f32 a_fHeight);

    // Can be stood on. It rises by so much along its z.
    void AddPlatform(const CKVector3& a_vFoot, const CKVector3& a_vSize, u16 a_ui16Surface = 0, f32 a_fRise = 0.0f);

    void Add(const Model& a_rOther, const CKMatrix& a_rMatrix);
    void Add(const Model& a_rOther, const Place& a_rPlace) { Add(a_rOther, a_rPlace.GetMatrix()); }
    CKBox GetBounds() const;

    std::map<Stuff, Part> m_Parts;
    std::vector<Solid> m_aSolids;
    std::vector<CKVector3> m_avChimneys; // where smoke comes out
    std::vector<CKSphere> m_aLamps;      // what glows in the evening, and how wide
    std::vector<CKVector3> m_avPerches;  // where a bird likes to sit
    bool m_bIsBuilding = false;          // the camera never looks through it
    bool m_bHoldsCrowd = false;          // it never vanishes below people

private:
    void AddBlock(const Finish& a_rFinish, const CKVector3& a_vCentre, const std::array<CKVector3, 3>& a_avHalves);
};
