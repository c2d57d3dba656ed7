#pragma once

// The scenes that the fuzzer starts from: as few bytes as it takes to have one of everything, linked and in view. Each
// room has its own in seeds/: a class of this kind, and a static SeedScene for each of its scenes.

#include "authoring/World.h"
#include "platform/gfx/Hierarchy.h"
#include "render/CParticleGeometry.h"
#include "render/CSkinGeometry.h"

class CKHkQ4Hero;
class CKSpline4;

class SeedLevel
{
public:
    // Scene and ground go into this sector.
    SeedLevel(World& a_rWorld, SampleLevel& a_rLevel, CKSector& a_rSector);

protected:
    static constexpr CKVector3 k_vInView = {0, 1, 6};
    static constexpr CKBox k_All = {{20, 20, 20}, {-20, -20, -20}};
    static constexpr CKColour k_Grey = {120, 130, 140, 200};
    static const std::vector<gfx::Hierarchy::Node> k_aBones;

    // Goes into the level's file, whether something refers to it or not.
    template <class T>
    T* Add()
    {
        T* pObject = m_rLevel.New<T>();
        m_rLevel.m_Contents.m_apObjects.push_back(pObject);
        return pObject;
    }
    template <class Node = CNode>
    Node* AddNode(CSGBranch* a_pParent = nullptr)
    {
        Node* pNode = m_rLevel.New<Node>();
        pNode->SetPosition(k_vInView);
        (a_pParent ? a_pParent : &m_rRoot)->AddChild(*pNode);
        return pNode;
    }

    template <class Geometry = CGeometry>
    Geometry* AddGeometry(CNode& a_rNode)
    {
        Geometry* pGeometry = m_rLevel.New<Geometry>();
        pGeometry->m_pNextGeometry = std::exchange(a_rNode.m_pFirstGeometry, pGeometry);
        if constexpr (!std::is_same_v<Geometry, CParticleGeometry>)
        {
            pGeometry->m_pAtomic = std::make_unique<gfx::Atomic>();
            pGeometry->m_pAtomic->m_pMesh = MakeMesh(std::is_same_v<Geometry, CSkinGeometry>);
            pGeometry->RecomputeBoundingSphere();
        }
        return pGeometry;
    }

    template <class Node>
    Node* AddSkinnedNode()
    {
        Node* pNode = AddNode<Node>();
        AddGeometry<CSkinGeometry>(*pNode);
        pNode->CreateSkeleton(k_aBones);
        return pNode;
    }
    gfx::Ref<gfx::Mesh> MakeMesh(bool a_bSkinned = false) const;
    CKSpline4* AddCurve();
    CKHkQ4Hero& AddHero(CNode& a_rNode); // whom the camera follows

    World& m_rWorld;
    SampleLevel& m_rLevel;
    CKSector& m_rSector;
    CSGBranch& m_rRoot;
    gfx::Ref<gfx::Texture> m_pTexture;
};

class SeedScene
{
public:
    // One that has sectors of its own is tried in the level's file alone.
    template <class Room>
    SeedScene(const char* a_szName, void (Room::*a_pAdd)(), bool a_bAnywhere = true)
        : m_szName(a_szName)
        , m_bAnywhere(a_bAnywhere)
        , m_Add(
              [=](World& a_rWorld, SampleLevel& a_rLevel, CKSector& a_rSector)
              {
                  auto pRoom = std::make_shared<Room>(a_rWorld, a_rLevel, a_rSector);
                  (pRoom.get()->*a_pAdd)();
                  return pRoom;
              })
    {
        GetAll().push_back(*this);
    }
    static std::vector<SeedScene>& GetAll();

    const char* m_szName;
    bool m_bAnywhere;
    // What it answers is kept until the world has been written.
    std::function<std::shared_ptr<SeedLevel>(World&, SampleLevel&, CKSector&)> m_Add;
};
