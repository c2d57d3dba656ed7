#pragma once

// A level in the making, for the sample world and the tests: the managers, services and groups that every level has,
// and whatever is added to them. Another level may be played meanwhile.

#include "authoring/CKWorldWriter.h"
#include "core/CKMath.h"
#include "core/CKYellowPages.h"
#include "engine/CKServiceManager.h"

class CCollisionMeshBase;
class CKFlashManager;
class CKGroupRoot;
class CKGrpBase;
class CKGrpQ4Meca;
class CKHkMecaBase;
class CKSector;
class CManager2d;
class CSGRootNode;

class CKLevelDraft
{
public:
    CKLevelDraft();
    ~CKLevelDraft();
    CKLevelDraft(const CKLevelDraft&) = delete;
    CKLevelDraft& operator=(const CKLevelDraft&) = delete;

    // An object that goes with the draft.
    template <class T>
    T* New()
    {
        return static_cast<T*>(New(T::k_FullClassId));
    }
    // A group with its bundle, below the root or another group. Members join through AddMember.
    template <class T>
    T* NewGroup(CKGrpBase* a_pParent = nullptr)
    {
        T* pGroup = New<T>();
        LinkGroup(pGroup, a_pParent);
        return pGroup;
    }
    // A mechanism, which is updated before the heroes: whatever carries, stops or takes them over.
    template <class T>
    T* AddMeca()
    {
        T* pMeca = New<T>();
        JoinMecas(pMeca);
        return pMeca;
    }
    // Another sector, with a root for its scene and a kluster for its ground. What hangs from them and is used by
    // nothing else comes and goes with the sector. The first sector exists already, and is always loaded.
    CKSector* NewSector();
    // Whoever enters the box needs this sector, whichever was loaded before. The first sector: needs none beside it.
    void AddAirlock(const CKSector& a_rSector, const CKBox& a_rBox);
    CCollisionMeshBase* NewGround(CKSector& a_rSector); // without triangles yet
    // For the sector's file, though nothing there refers to it: a rigid body, for example.
    void AddToSector(const CKSector& a_rSector, CKBaseObject* a_pObject);
    // All services are active in the level; this one's body holds what is set here.
    template <class T>
    T* GetService()
    {
        for (CKSrvBase* pService : m_pServiceManager->m_aActive)
            if (T* pFound = CastTo<T>(pService))
                return pFound;
        return nullptr;
    }

    bool Write(CKWorldWriter& a_rWriter, i32 a_i32Level);

    CKServiceManager* m_pServiceManager = nullptr;
    CKGraphic* m_pGraphic = nullptr;
    CManager2d* m_pManager2d = nullptr;        // of its renderer
    CKFlashManager* m_pFlashManager = nullptr; // too
    CKCoreManager* m_pCoreManager = nullptr;
    CKLevel* m_pLevel = nullptr;
    CKGroupRoot* m_pRootGroup = nullptr;
    CKGrpQ4Meca* m_pMecas = nullptr; // the game manager has to know it
    CSGRootNode* m_pSceneRoot = nullptr;
    CKWorldWriter::Level m_Contents; // takes what no other object refers to

private:
    class Scope;

    CKBaseObject* New(CKFullClassId a_ClassId);
    void LinkGroup(CKGrpBase* a_pGroup, CKGrpBase* a_pParent);
    void JoinMecas(CKHkMecaBase* a_pMeca);

    CKYellowPages m_Pages; // of this level
    std::vector<CKBaseObject*> m_apOwned;
};
