#pragma once

// Scenery drawn in one go, with things in it that give way to whom the view watches. Walls, rocks and roofs go as a
// whole, but what stands on the ground leaves a low foot: so he sees what he would run into.

#include "platform/gfx/Pieces.h"
#include "render/CGeometry.h"

#include <vector>

namespace gfx
{
class Camera;
}

class CShowObstacles : public CKClass<CShowObstacles, CGeometry, 10, 412>
{
public:
    struct Obstacle
    {
        void TransferBody(CKBodyIo& a_rIo);
        CKVector3 ToBoxes(const CKVector3& a_vPoint) const; // from the node
        bool Hides(const CKVector3& a_vPoint, const CKVector3& a_vEye, f32 a_fMargin) const;
        bool FillsPicture(const CKVector3& a_vPoint, const CKVector3& a_vEye, f32 a_fMargin) const; // near the lens
        bool Carries(const CKVector3& a_vPoint) const;

        f32 m_fHeading = 0.0f;       // of its boxes, in radians
        std::vector<CKBox> m_aBoxes; // the first one is around all others, if there are any
        u32 m_ui32First = 0;         // of the mesh's indices
        u32 m_ui32Count = 0;
        bool m_bLeavesFoot = false;
        f32 m_fThins = 1.0f;    // by so much. Of a thing, a veil stays: somebody may want to use it
        bool m_bSlight = false; // it gives way only nearer to the eye than to whom it hides
        bool m_bStays = false;  // somebody may stand on it: one looks through it in a round hole
        bool m_bCrown = false;  // of leaves: it goes wherever it comes near the lens, or some would hang in the air

    private:
        bool IsBetween(const CKVector3& a_vPoint, const CKVector3& a_vEye, f32 a_fLength, f32 a_fMargin) const;
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Draw(const CKTimer& a_rTimer) override;

    void GiveWay(const gfx::Camera& a_rCamera, f32 a_fStep); // 1: at once
    const std::vector<gfx::Piece>& GetPieces() const { return m_aPieces; }

    std::vector<Obstacle> m_aObstacles; // in the order of the indices
    bool m_bGoesWithHouse = false; // a door: the boxes are those of the house in the world, whether it is open or not

protected:
    void DrawAtomic() override;

private:
    std::vector<gfx::Piece> m_aPieces; // one for each
    u16 m_ui16Drawn = 0;               // the last picture with it
};
