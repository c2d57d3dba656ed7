#pragma once

// Takes the models of a level and makes everything else of them: meshes with light and shadow painted on, walls, and
// the content of the sectors.
//
// The level says what its land is like, and which parts of it are sectors that come and go. A thing goes into its
// sector only if the land hides it from wherever that sector may be missing; so nothing is seen to come or go.

#include "authoring/World.h"
#include "authoring/stage/Ground.h"
#include "authoring/stage/Horizon.h"

// What a level tells of itself.
struct Setting
{
    struct Sector
    {
        std::vector<CKSphere> m_aAirlocks;   // whoever comes so near needs it
        std::vector<CKVector3> m_avLookouts; // where the eye may be while it is away
    };

    Land m_Land;
    Hour m_Hour = k_LateAfternoon;
    std::vector<Sector> m_aSectors = {};                         // none: everything is always there
    std::function<u32(const CKVector3&)> m_FindSector = nullptr; // each point belongs to one of them
};

class CAnimatedNode;
class CKHkDoor;
struct Batch;

class Stage
{
public:
    struct Doorway
    {
        CKHkDoor* m_pDoor = nullptr;
        CKVector3 m_vMiddle; // of the room around it
        std::vector<const CNode*> m_apOverIt = {};
        bool m_bLeadsOn = true; // behind others are niches, and nobody's way goes through them
    };

    Stage(SampleLevel& a_rLevel, World::Detail a_eDetail, Setting a_Setting);
    ~Stage();

    // The place is dropped onto the land first. Answers where it came to lie.
    Place Put(const Model& a_rModel, const Place& a_rPlace, f32 a_fScale = 1.0f);
    void Put(Model a_Model); // it is where it belongs already
    // Meshes that were built without the stage cast shadows and get its light. The node hangs from a root.
    void Adopt(CNode& a_rNode, f32 a_fRadius, f32 a_fHeight);
    CNode* AddMovable(Model a_Model, CSGBranch& a_rParent, const Place& a_rPlace); // lit as it stands, in the open
    // The same with clips: the first model is its body, each of the others hangs from a bone of the body's.
    CAnimatedNode* AddJointed(std::vector<Model> a_aModels, CSGBranch& a_rParent, const Place& a_rPlace);

    bool IsFree(const CKVector3& a_vPoint, f32 a_fRadius) const; // dry, and nothing is there
    CSGBranch& GetRoot(const CKVector3& a_vTop);                 // for something that reaches up to this point

    CSGBranch& GetSectorRoot(u32 a_ui32Sector) const { return GetRoot(GetSectorNumber(a_ui32Sector)); }
    // For something that never gets farther from this point: it isn't drawn while the land hides it.
    CSGBranch& GetRootAround(const CKVector3& a_vTop, f32 a_fReach = 3.0f);
    CSGBranch& GetLastingRootAround(const CKVector3& a_vTop, f32 a_fReach = 3.0f); // it stays when its sector goes
    // Another one, for those who never get above these points.
    CSGBranch& AddSectorRoot(u32 a_ui32Sector, const Skyline& a_rSkyline);
    static i32 GetSectorNumber(u32 a_ui32Sector) { return i32(a_ui32Sector) + 1; } // the first one is always there

    void Build(); // when everything has been put

    SampleLevel& m_rLevel;
    const Setting m_Setting;
    const Land& m_Land = m_Setting.m_Land;
    Ground m_Ground{m_Land};
    std::vector<Model::Solid> m_aSolids;
    std::vector<CKVector3> m_avChimneys; // of all that has been put
    std::vector<CKSphere> m_aLamps;      // the same
    std::vector<CKVector3> m_avPerches;
    std::vector<Doorway> m_aDoorways;
    CNode* m_pSky = nullptr;    // once it is built
    bool m_bHasEvening = false; // then the lamps light what is near them

private:
    i32 ChooseSector(const CKVector3& a_vTop);
    CSGBranch& GetRoot(i32 a_i32Sector) const;
    CSGBranch& GetRootAround(i32 a_i32Sector, const CKVector3& a_vTop, f32 a_fReach);
    void CastShadows();
    void Light(CNode& a_rNode) const;
    void AddLamplight();
    void AddGeometry(CNode& a_rNode, Stuff a_eStuff, const Batch& a_rBatch, bool a_bThinsOut);

    const bool m_bFine;
    Horizon m_Horizon{m_rLevel, m_Land};
    Daylight m_Daylight{m_Setting.m_Hour};
    std::map<std::array<i32, 3>, bool> m_BlocksInSight;
    std::map<std::array<i32, 5>, CSGBranch*> m_apRootsAround; // by sector, place and reach
    // By sector, square of the land, stuff, and whether all of it thins out before the camera.
    std::map<std::tuple<i32, i32, i32, Stuff, bool>, std::vector<Batch>> m_Batches;
    std::vector<CNode*> m_apAdopted;
};
