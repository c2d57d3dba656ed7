#pragma once

// What the land hides isn't drawn: a node made here is there only while an eye in play may see something below it. Ask
// before the land is drawn, and nothing is seen to come or go.

#include "authoring/stage/Land.h"

#include <array>
#include <map>

class CMultiGeometryBasic;
class CSGBranch;
class SampleLevel;

// The highest points of something, one for each square of a few metres.
class Skyline
{
public:
    void Add(const CKVector3& a_vPoint);
    std::vector<CKVector3> GetPoints() const; // the highest first, which are seen soonest

private:
    std::map<std::pair<i32, i32>, CKVector3> m_Highest;
};

class Horizon
{
public:
    Horizon(SampleLevel& a_rLevel, const Land& a_rLand);

    CSGBranch& AddNode(const Skyline& a_rSkyline) { return AddNode(a_rSkyline, *m_pRoot); }
    CSGBranch& AddNode(const Skyline& a_rSkyline, CSGBranch& a_rParent); // which stands at the world's origin

private:
    static constexpr u32 k_ui32Cells = 20; // each way
    static constexpr f32 k_fCellSize = 10.0f;
    static constexpr u32 k_ui32EyeSteps = 2; // in a cell
    static constexpr u32 k_ui32Eyes = k_ui32Cells * k_ui32EyeSteps + 1;

    enum class Pick : u8
    {
        No,
        Perhaps, // it makes no difference
        Yes,
    };
    using Picks = std::array<Pick, k_ui32Cells * k_ui32Cells>;
    using Boxes = std::vector<CMultiGeometryBasic*>;

    f32 FindHighestEye(const CKVector3& a_vPlace) const;
    template <class Function>
    bool AnyEye(std::size_t a_Cell, Function a_Test) const;
    void AddBoxes(Picks a_Picks, f32 a_fFloor, Boxes& a_rapBoxes); // few that hold all picked cells, from a height up
    CMultiGeometryBasic* GetBox(const CKBox& a_rBox);

    SampleLevel& m_rLevel;
    const Land& m_rLand;
    CSGBranch* const m_pRoot;                                // its children aren't saved
    std::vector<CKVector3> m_avEyes;                         // row by row, as high as they get
    std::array<f32, k_ui32Cells * k_ui32Cells> m_afCeilings; // of the cells' eyes
    Boxes m_apElsewhere;                                     // where no eye in play is
    std::vector<CMultiGeometryBasic*> m_apAllBoxes;
};
