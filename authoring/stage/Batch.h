#pragma once

// What of a stage is drawn in one go, and what in it gives way to the view as a whole.

#include "authoring/Scenery.h"
#include "authoring/stage/Model.h"
#include "showcase/CShowObstacles.h"

#include <optional>

struct Batch : Model::Part
{
    using Obstacle = CShowObstacles::Obstacle;

    // None are plants, whose leaves thin out, and buildings that haven't been told to give way.
    static std::optional<Obstacle> FindObstacle(const Model& a_rModel);

    // Those of a tree or a bush give way one by one. Hedges have none: one doesn't look through them.
    static std::vector<Obstacle> FindCrowns(const Model& a_rModel);

    void Append(const Model::Part& a_rPart, const std::optional<Obstacle>& a_rObstacle, bool a_bLeavesFoot);
    void AppendCrowns(const Model::Part& a_rPart, const std::vector<Obstacle>& a_raCrowns);

    template <class Geometry = CShowObstacles>
    CGeometry* AddGeometry(Scenery& a_rScenery, CNode& a_rNode, gfx::Ref<gfx::Texture> a_pTexture) const
    {
        CGeometry* pGeometry = a_rScenery.AddGeometry<Geometry>(a_rNode, MakeMesh(std::move(a_pTexture)));
        static_cast<Geometry*>(pGeometry)->m_aObstacles = m_aObstacles;
        return pGeometry;
    }

    std::vector<Obstacle> m_aObstacles;
};
