#pragma once

// What the lamps of an evening light: copies of all triangles near them, as bright as their light is there.

#include "authoring/stage/Model.h"

#include <map>

class Lamplight
{
public:
    explicit Lamplight(const std::vector<CKSphere>& a_raLamps) : m_raLamps(a_raLamps) {}

    void Add(const Model::Part& a_rPart, bool a_bShines); // it is a lamp itself, or a window
    void AddLand(const Model::Part& a_rLand);

    std::vector<Model::Part> GetParts() const; // one for each square of the land

private:
    using Triangle = std::array<Model::Vertex, 3>;

    struct Square
    {
        Model::Part m_Part;
        std::map<std::array<i32, 4>, u32> m_Vertices; // by place and brightness
    };

    void AddPart(const Model::Part& a_rPart, f32 a_fLift, bool a_bShines);
    void Light(const Triangle& a_rTriangle, const std::vector<u32>& a_raui32Lamps, f32 a_fLift);
    void Emit(const Triangle& a_rTriangle);
    std::vector<u32> FindLamps(const Triangle& a_rTriangle) const;
    f32 GetLight(const Model::Vertex& a_rVertex, const std::vector<u32>& a_raui32Lamps) const;
    static f32 GetReach(const CKSphere& a_rLamp) { return 2.6f + 2.9f * a_rLamp.radius; }

    const std::vector<CKSphere>& m_raLamps;
    std::map<std::pair<i32, i32>, Square> m_Squares;
};
