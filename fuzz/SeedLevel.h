#pragma once

// The scenes that the fuzzer starts from: as few bytes as it takes to have one of everything, linked and in view.

#include "authoring/World.h"

class CAnimatedNode;
class CFlashHotSpot;
class CGeometry;
class CKFlashUI;
class CKHkShowSteered;
class CKMenuInterfaceBase;
class CKSpline4;

class SeedLevel
{
public:
    // Scene and ground go into this sector.
    SeedLevel(World& a_rWorld, SampleLevel& a_rLevel, CKSector& a_rSector);

    void AddMaterials(); // with textures, lights, a zone and a background
    void AddFigure();
    void AddCopies();
    void AddParticles();
    void AddBlasts(); // and what else effects consist of
    void AddEffects();
    void AddGround(); // with a path graph and walkers
    void AddBodies(); // volumes and rigid ones
    void AddCameras();
    void AddSectors();
    void AddSounds();
    void AddFilms();       // in the scene
    void AddScreenFilms(); // while the level is read, and when it begins
    void AddMovies();
    void AddMenus();
    void AddProgress(); // with texts and triggers

private:
    // Goes into the level's file, whether something refers to it or not.
    template <class T>
    T* Add()
    {
        T* pObject = m_rLevel.New<T>();
        m_rLevel.m_Contents.m_apObjects.push_back(pObject);
        return pObject;
    }
    template <class Node = CNode>
    Node* AddNode(CSGBranch* a_pParent = nullptr);
    template <class Geometry = CGeometry>
    Geometry* AddGeometry(CNode& a_rNode);
    template <class Node>
    Node* AddSkinnedNode();
    gfx::Ref<gfx::Mesh> MakeMesh(bool a_bSkinned = false) const;
    CKSpline4* AddCurve();
    CKHkShowSteered* AddHero(CNode* a_pNode); // whom the camera follows
    CKFlashUI* AddMovie(CKMenuInterfaceBase& a_rScreen);
    template <class Widget>
    Widget* AddWidget(CFlashHotSpot& a_rPlace);

    World& m_rWorld;
    SampleLevel& m_rLevel;
    CKSector& m_rSector;
    CSGBranch& m_rRoot;
    gfx::Ref<gfx::Texture> m_pTexture;
};
