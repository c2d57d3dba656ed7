#pragma once

// The one directory of the engine's managers, services and well-known objects. It owns nothing: whoever creates an
// object stores it here and clears the field when it goes, so readers must cope with null.

#include "core/CKTypes.h"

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
    // Null before the core has started.
    static CKYellowPages* Get() { return s_pInstance; }
    static void SetInstance(CKYellowPages* a_pInstance) { s_pInstance = a_pInstance; }

    // Always there.
    CKAppConfig* m_pAppConfig = nullptr;
    CKClassRegistry* m_pClassRegistry = nullptr;
    CKCoreManager* m_pCoreManager = nullptr;
    CKFileManager* m_pFileManager = nullptr;

    // There while the engine runs. A service works only in the levels that list it.
    CKGameLoop* m_pGameLoop = nullptr;
    CKGameManagerBase* m_pGameManager = nullptr;
    CKTrcMessageQueue* m_pTrcMessageQueue = nullptr;
    CKErrorTable* m_pErrorTable = nullptr;
    CKClock* m_pClock = nullptr;
    CKLevel* m_pLevel = nullptr;
    CKLoadingManager* m_pLoadingManager = nullptr;
    CKSavingManager* m_pSavingManager = nullptr;
    CLocManager* m_pLocManager = nullptr;
    CKGraphic* m_pGraphic = nullptr;
    CViewManager* m_pViewManager = nullptr;
    CRasterManager* m_pRasterManager = nullptr;
    CKInput* m_pInput = nullptr;
    CKSoundManager* m_pSoundManager = nullptr;
    CKServiceManager* m_pServiceManager = nullptr;
    CKServiceLife* m_pServiceLife = nullptr;
    CKSrvAvoidance* m_pSrvAvoidance = nullptr;
    CKSrvBeacon* m_pSrvBeacon = nullptr;
    CKSrvBonusBase* m_pSrvBonusBase = nullptr;
    CKSrvCamera* m_pSrvCamera = nullptr;
    CKSrvCinematic* m_pSrvCinematic = nullptr;
    CKSrvCollision* m_pSrvCollision = nullptr;
    CKSrvCounter* m_pSrvCounter = nullptr;
    CKSrvDetect* m_pSrvDetect = nullptr;
    CKSrvFx* m_pSrvFx = nullptr;
    CKSrvInput* m_pSrvInput = nullptr;
    CKSrvMusic* m_pSrvMusic = nullptr;
    CKSrvNetwork* m_pSrvNetwork = nullptr;
    CKSrvPathFinding* m_pSrvPathFinding = nullptr;
    CKSrvPhysics* m_pSrvPhysics = nullptr;
    CKSrvProjectiles* m_pSrvProjectiles = nullptr;
    CKSrvSekensor* m_pSrvSekensor = nullptr;
    CKSrvShadow* m_pSrvShadow = nullptr;
    CKSrvTrigger* m_pSrvTrigger = nullptr;

    // There while a level or the game file has it.
    CSGRootNode* m_pSceneRoot = nullptr;
    CSGRootNode* m_pPersistentSceneRoot = nullptr;
    CSGSectorRoot* m_pGlobalSectorRoot = nullptr; // of the level's first sector
    CAnimationManager* m_pAnimationManager = nullptr;
    CVideoManager* m_pVideoManager = nullptr;
    CManager2d* m_pManager2d = nullptr;
    CKFlashManager* m_pFlashManager = nullptr;

private:
    static inline constinit CKYellowPages* s_pInstance = nullptr;
};

// Short for CKYellowPages::Get(), which everything calls.
inline CKYellowPages& Pages()
{
    return *CKYellowPages::Get();
}
