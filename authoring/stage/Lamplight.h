#pragma once

// What the lamps of an evening light: copies of all triangles near them, as bright as their light is there.

#include "authoring/stage/Batch.h"

#include <map>

class Lamplight
{
public:
    explicit Lamplight(const std::vector<CKSphere>& a_raLamps) : m_raLamps(a_raLamps) {}

    // As it is drawn. What shines is a lamp itself, or a window. Where two lie in each other, the first one counts.
    void Add(const Batch& a_rBatch, bool a_bShines);
    void Add(const Model::Part& a_rPart, bool a_bShines) { Add(a_rPart, 0, a_rPart.m_aui32Indices.size(), a_bShines); }
    void AddLand(Model::Part a_Land);

    std::vector<Batch> GetBatches() const; // one for each square of the land

private:
    using Triangle = std::array<Model::Vertex, 3>;

    struct Square
    {
        Model::Part m_Part;
        std::map<std::array<i32, 4>, u32> m_Vertices; // by place and brightness
    };

    void Add(const Model::Part& a_rPart, std::size_t a_From, std::size_t a_To, bool a_bShines);
    void Light(const Triangle& a_rTriangle, const std::vector<u32>& a_raui32Lamps);
    void Emit(Triangle a_Triangle);
    std::vector<u32> FindLamps(const Triangle& a_rTriangle) const;
    bool IsUneven(const Model::Vertex& a_rFrom, const Model::Vertex& a_rTo,
                  const std::vector<u32>& a_raui32Lamps) const;
    f32 GetLight(const Model::Vertex& a_rVertex, const std::vector<u32>& a_raui32Lamps) const;
    static f32 GetReach(const CKSphere& a_rLamp) { return 2.6f + 2.9f * a_rLamp.radius; }

    const std::vector<CKSphere>& m_raLamps;
    std::vector<Batch::Obstacle> m_aObstacles;      // that have been added
    std::size_t m_Obstacle = 0;                     // the one whose triangles are added, from 1 on
    std::map<std::array<i32, 3>, Square> m_Squares; // by place, and obstacle: that goes with its light
};
