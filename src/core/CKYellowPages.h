#pragma once

// The one directory of the engine's managers, services and well-known objects. It owns nothing: whoever creates an
// object stores it here and clears the field when it goes, so readers must cope with null.

#include "core/CKTypes.h"

class CKRegisteredBase;
class CAnimationManager;
struct CKAppConfig;
class CKClassRegistry;
class CKClock;
class CKCoreManager;
class CKErrorTable;
class CKFileManager;
class CKFlashManager;
class CKGameLoop;
class CKGameManagerBase;
class CKGraphic;
class CKInput;
class CKLevel;
class CKLoadingManager;
class CKSavingManager;
class CKServiceLife;
class CKServiceManager;
class CKSoundManager;
class CKSrvAvoidance;
class CKSrvBeacon;
class CKSrvBonusBase;
class CKSrvCamera;
class CKSrvCinematic;
class CKSrvCollision;
class CKSrvCounter;
class CKSrvDetect;
class CKSrvFx;
class CKSrvInput;
class CKSrvMusic;
class CKSrvNetwork;
class CKSrvPathFinding;
class CKSrvPhysics;
class CKSrvProjectiles;
class CKSrvSekensor;
class CKSrvShadow;
class CKSrvTrigger;
class CKTrcMessageQueue;
class CLocManager;
class CManager2d;
class CRasterManager;
class CSGRootNode;
class CSGSectorRoot;
class CVideoManager;
class CViewManager;

class CKYellowPages
{
public:
    // Null before the engine core has started.
    static CKYellowPages* Get() { return s_pInstance; }
    static void SetInstance(CKYellowPages* a_pInstance) { s_pInstance = a_pInstance; }

    // Finds an object that lives outside the file being read. The object is written only where the category is served.
    bool GetObject(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Index, CKRegisteredBase*& a_rpObject) const;

    void SetLoadingManagerSelf(CKLoadingManager* a_pLoadingManagerSelf)
    {
        m_pLoadingManagerSelf = a_pLoadingManagerSelf;
    }
    void SetGraphic(CKGraphic* a_pGraphic) { m_pGraphic = a_pGraphic; }
    void SetSceneRoot(CSGRootNode* a_pSceneRoot) { m_pSceneRoot = a_pSceneRoot; }
    void SetPersistentSceneRoot(CSGRootNode* a_pPersistentSceneRoot)
    {
        m_pPersistentSceneRoot = a_pPersistentSceneRoot;
    }
    void SetGlobalSectorRoot(CSGSectorRoot* a_pGlobalSectorRoot) { m_pGlobalSectorRoot = a_pGlobalSectorRoot; }
    void SetInput(CKInput* a_pInput) { m_pInput = a_pInput; }
    void SetSoundManager(CKSoundManager* a_pSoundManager) { m_pSoundManager = a_pSoundManager; }
    void SetClassRegistry(CKClassRegistry* a_pClassRegistry) { m_pClassRegistry = a_pClassRegistry; }
    void SetServiceManager(CKServiceManager* a_pServiceManager) { m_pServiceManager = a_pServiceManager; }
    void SetServiceLife(CKServiceLife* a_pServiceLife) { m_pServiceLife = a_pServiceLife; }
    void SetCoreManager(CKCoreManager* a_pCoreManager) { m_pCoreManager = a_pCoreManager; }
    void SetFileManager(CKFileManager* a_pFileManager) { m_pFileManager = a_pFileManager; }
    void SetGameLoop(CKGameLoop* a_pGameLoop) { m_pGameLoop = a_pGameLoop; }
    void SetManager2d(CManager2d* a_pManager2d) { m_pManager2d = a_pManager2d; }
    void SetFlashManager(CKFlashManager* a_pFlashManager) { m_pFlashManager = a_pFlashManager; }
    void SetRasterManager(CRasterManager* a_pRasterManager) { m_pRasterManager = a_pRasterManager; }
    void SetAnimationManager(CAnimationManager* a_pAnimationManager) { m_pAnimationManager = a_pAnimationManager; }
    void SetClock(CKClock* a_pClock) { m_pClock = a_pClock; }
    void SetLoadingManager(CKLoadingManager* a_pLoadingManager) { m_pLoadingManager = a_pLoadingManager; }
    void SetSavingManager(CKSavingManager* a_pSavingManager) { m_pSavingManager = a_pSavingManager; }
    void SetAppConfig(CKAppConfig* a_pAppConfig) { m_pAppConfig = a_pAppConfig; }
    void SetSrvCollision(CKSrvCollision* a_pSrvCollision) { m_pSrvCollision = a_pSrvCollision; }
    void SetSrvPhysics(CKSrvPhysics* a_pSrvPhysics) { m_pSrvPhysics = a_pSrvPhysics; }
    void SetSrvFx(CKSrvFx* a_pSrvFx) { m_pSrvFx = a_pSrvFx; }
    void SetSrvBonusBase(CKSrvBonusBase* a_pSrvBonusBase) { m_pSrvBonusBase = a_pSrvBonusBase; }
    void SetSrvProjectiles(CKSrvProjectiles* a_pSrvProjectiles) { m_pSrvProjectiles = a_pSrvProjectiles; }
    void SetSrvPathFinding(CKSrvPathFinding* a_pSrvPathFinding) { m_pSrvPathFinding = a_pSrvPathFinding; }
    void SetSrvCamera(CKSrvCamera* a_pSrvCamera) { m_pSrvCamera = a_pSrvCamera; }
    void SetSrvAvoidance(CKSrvAvoidance* a_pSrvAvoidance) { m_pSrvAvoidance = a_pSrvAvoidance; }
    void SetSrvBeacon(CKSrvBeacon* a_pSrvBeacon) { m_pSrvBeacon = a_pSrvBeacon; }
    void SetTrcMessageQueue(CKTrcMessageQueue* a_pTrcMessageQueue) { m_pTrcMessageQueue = a_pTrcMessageQueue; }
    void SetSrvCinematic(CKSrvCinematic* a_pSrvCinematic) { m_pSrvCinematic = a_pSrvCinematic; }
    void SetSrvSekensor(CKSrvSekensor* a_pSrvSekensor) { m_pSrvSekensor = a_pSrvSekensor; }
    void SetSrvShadow(CKSrvShadow* a_pSrvShadow) { m_pSrvShadow = a_pSrvShadow; }
    void SetGameManager(CKGameManagerBase* a_pGameManager) { m_pGameManager = a_pGameManager; }
    void SetLevel(CKLevel* a_pLevel) { m_pLevel = a_pLevel; }
    void SetLocManager(CLocManager* a_pLocManager) { m_pLocManager = a_pLocManager; }
    void SetSrvCounter(CKSrvCounter* a_pSrvCounter) { m_pSrvCounter = a_pSrvCounter; }
    void SetSrvTrigger(CKSrvTrigger* a_pSrvTrigger) { m_pSrvTrigger = a_pSrvTrigger; }
    void SetSrvDetect(CKSrvDetect* a_pSrvDetect) { m_pSrvDetect = a_pSrvDetect; }
    void SetSrvMusic(CKSrvMusic* a_pSrvMusic) { m_pSrvMusic = a_pSrvMusic; }
    void SetSrvInput(CKSrvInput* a_pSrvInput) { m_pSrvInput = a_pSrvInput; }
    void SetVideoManager(CVideoManager* a_pVideoManager) { m_pVideoManager = a_pVideoManager; }
    void SetSrvNetwork(CKSrvNetwork* a_pSrvNetwork) { m_pSrvNetwork = a_pSrvNetwork; }
    void SetErrorTable(CKErrorTable* a_pErrorTable) { m_pErrorTable = a_pErrorTable; }

    CKLoadingManager* m_pLoadingManagerSelf = nullptr;
    CKGraphic* m_pGraphic = nullptr;
    CViewManager* m_pViewManager = nullptr;
    CSGRootNode* m_pSceneRoot = nullptr;
    CSGRootNode* m_pPersistentSceneRoot = nullptr;
    CSGSectorRoot* m_pGlobalSectorRoot = nullptr;
    CKInput* m_pInput = nullptr;
    CKSoundManager* m_pSoundManager = nullptr;
    CKClassRegistry* m_pClassRegistry = nullptr;
    CKServiceManager* m_pServiceManager = nullptr;
    CKServiceLife* m_pServiceLife = nullptr;
    CKCoreManager* m_pCoreManager = nullptr;
    CKFileManager* m_pFileManager = nullptr;
    CKGameLoop* m_pGameLoop = nullptr;
    CManager2d* m_pManager2d = nullptr;
    CKFlashManager* m_pFlashManager = nullptr;
    CRasterManager* m_pRasterManager = nullptr;
    CAnimationManager* m_pAnimationManager = nullptr;
    CKClock* m_pClock = nullptr;
    CKLoadingManager* m_pLoadingManager = nullptr;
    CKSavingManager* m_pSavingManager = nullptr;
    CKAppConfig* m_pAppConfig = nullptr;
    CKSrvCollision* m_pSrvCollision = nullptr;
    CKSrvPhysics* m_pSrvPhysics = nullptr;
    CKSrvFx* m_pSrvFx = nullptr;
    CKSrvBonusBase* m_pSrvBonusBase = nullptr;
    CKSrvProjectiles* m_pSrvProjectiles = nullptr;
    CKSrvPathFinding* m_pSrvPathFinding = nullptr;
    CKSrvCamera* m_pSrvCamera = nullptr;
    CKSrvAvoidance* m_pSrvAvoidance = nullptr;
    CKSrvBeacon* m_pSrvBeacon = nullptr;
    CKTrcMessageQueue* m_pTrcMessageQueue = nullptr;
    CKSrvCinematic* m_pSrvCinematic = nullptr;
    CKSrvSekensor* m_pSrvSekensor = nullptr;
    CKSrvShadow* m_pSrvShadow = nullptr;
    CKGameManagerBase* m_pGameManager = nullptr;
    CKLevel* m_pLevel = nullptr;
    CLocManager* m_pLocManager = nullptr;
    CKSrvCounter* m_pSrvCounter = nullptr;
    CKSrvTrigger* m_pSrvTrigger = nullptr;
    CKSrvDetect* m_pSrvDetect = nullptr;
    CKSrvMusic* m_pSrvMusic = nullptr;
    CKSrvInput* m_pSrvInput = nullptr;
    CVideoManager* m_pVideoManager = nullptr;
    CKSrvNetwork* m_pSrvNetwork = nullptr;
    CKErrorTable* m_pErrorTable = nullptr;

private:
    static inline constinit CKYellowPages* s_pInstance = nullptr;
};

// Short for CKYellowPages::Get(), which everything calls.
inline CKYellowPages& Pages()
{
    return *CKYellowPages::Get();
}
