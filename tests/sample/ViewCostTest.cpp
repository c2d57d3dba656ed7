// What the views of the story cost, all along the road and in the square.

#include "tests/sample/ViewCost.h"
#include "sample/levels/valleys/ValleyLand.h"
#include "showcase/CKHkShowEvening.h"

#include <epoxy/gl.h>

namespace
{
class ViewCost : public ViewCostBase
{
protected:
    ViewCost() : ViewCostBase("ViewCostTest", 1, GetLieOfValleys) { StopScripts(); }

    // They have come through the valley, so that is loaded.
    DrawCount Look(const Place& a_rPlace) override
    {
        if (const Valley eValley = FindValley(a_rPlace.m_vPoint); std::exchange(m_eValley, eValley) != eValley)
            PutHeroes(GetValley(eValley));
        return ViewCostBase::Look(a_rPlace);
    }

    // How often the picture is painted over, on average.
    f32 CountLayers(const Place& a_rPlace)
    {
        Look(a_rPlace);
        GLuint query = 0, pixels = 0;
        glGenQueries(1, &query);
        glBeginQuery(GL_SAMPLES_PASSED, query);
        m_Engine->StepFrame();
        glEndQuery(GL_SAMPLES_PASSED);
        glGetQueryObjectuiv(query, GL_QUERY_RESULT, &pixels);
        glDeleteQueries(1, &query);
        const gfx::Image picture = m_Engine->GetPicture();
        return f32(pixels) / f32(picture.m_i32Width * picture.m_i32Height);
    }

    Valley m_eValley = k_ValleyCount; // where they were last
};
} // namespace

// The plan of the game allows a view 300 draws and 170,000 triangles. What gives way to the camera takes some more
// draws.
TEST_F(ViewCost, IsLowInAllDirections)
{
    constexpr u32 k_ui32MostDraws = 330, k_ui32MostTriangles = 170'000;
    constexpr u32 k_ui32MoreFromGully = 20; // draws, from its end over all that lies before it
    const auto expectCheapAround = [&](const Place& a_rPlace)
    {
        for (const f32 turn : {0.0f, 90.0f, 180.0f, 270.0f})
            ExpectCheap(a_rPlace.At(0, 0, turn), k_ui32MostDraws, k_ui32MostTriangles);
    };
    const Road& rRoad = GetRoad();
    for (f32 along = 0.0f; along < rRoad.GetLength(); along += 24.0f)
        expectCheapAround(rRoad.At(along));
    for (const f32 turn : {0.0f, 90.0f, 180.0f, 270.0f})
        expectCheapAround(GetValley(k_Village).At(1, 4).Around(turn, 5.5f));
    for (const f32 in : {14.0f, 34.0f})
        ExpectCheap(Gully::GetPlace().At(0, in, 180), k_ui32MostDraws + k_ui32MoreFromGully, k_ui32MostTriangles);

    // Back from the hollow way: the gatehouse hides most of the village, which costs little then.
    const f32 gate = rRoad.FindAlong(k_Village, 29.5f);
    for (const f32 beyond : {1.0f, 3.0f, 5.0f})
    {
        const Place place = rRoad.At(gate + beyond).At(0, 0, 180);
        ExpectCheap(place, k_ui32MostDraws, k_ui32MostTriangles);
        EXPECT_LT(CountLayers(place), 2.9f) << beyond;
    }

    const auto apEvenings =
        Pages().m_pLoadingManager->GetObjectsOfFile(CKHkShowEvening::k_FullClassId, CKLevelFile::Level);
    static_cast<CKHkShowEvening&>(*apEvenings.front()).SetEnabled(true); // with all its lamps
    for (const f32 turn : {0.0f, 90.0f, 180.0f, 270.0f})
        expectCheapAround(GetValley(k_Village).At(1, 4).Around(turn, 5.5f));
    for (const f32 x : {-20.0f, 5.0f, 25.0f})
        expectCheapAround(rRoad.At(rRoad.FindAlong(k_Lakeside, x)));
}
