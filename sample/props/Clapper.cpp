#include "sample/props/Clapper.h"

#include "authoring/Sculptor.h"
#include "contests/CKHkVarnithGameHammer.h"

gfx::Ref<gfx::Mesh> MakeClapper()
{
    constexpr CKColour k_Bronze = {214, 152, 78, 255}, k_DarkBronze = {150, 98, 56, 255}, k_Red = {216, 68, 52, 255};
    constexpr f32 k_fEnd = CKHkVarnithGameHammer::k_fShaft;
    const auto lay = [](const CKVector3& v) { return CKVector3{v.x, v.z, -v.y}; };
    Sculptor clapper;
    clapper.AddEgg(k_Bronze, {}, {0.2f, 0.2f, 0.2f}, 14);
    clapper.AddShape(k_DarkBronze, {{0.06f, 0.18f}, {0.05f, 0.21f}, {-0.05f, 0.21f}, {-0.06f, 0.18f}}, lay, 14);
    clapper.AddShape(k_Bronze, {{k_fEnd - 0.18f, 0.035f}, {0.4f, 0.045f}, {0.12f, 0.09f}}, lay, 8);
    clapper.AddShape(k_Red, {{k_fEnd + 0.08f, 0.0f}, {k_fEnd + 0.07f, 0.05f}, {k_fEnd - 0.2f, 0.05f}}, lay, 8);
    return clapper.GetMesh();
}
