#pragma once

// A way that players take through the level: the following camera looks along it while somebody runs there.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

#include <vector>

class CKCameraWay : public CKClass<CKCameraWay, CKBaseObject, 12, 252>
{
public:
    static constexpr f32 k_fSpacing = 1.5f; // about, from point to point

    struct Lead
    {
        CKVector3 m_vAhead; // a level unit vector
        f32 m_fFit = 0.0f;  // 0: he is somewhere else or goes elsewhere; 1: he runs along it
        f32 m_fEnd = 0.0f;  // 1: to the last point; -1: to the first one
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Unload() override;

    // For somebody at this place whose course is a level unit vector, whichever end he goes to.
    Lead FindLead(const CKVector3& a_vPlace, const CKVector3& a_vCourse) const;
    // For somebody beside it: back to it, and on to that end. A level unit vector; none at the end.
    CKVector3 FindWayOn(const CKVector3& a_vPlace, f32 a_fEnd) const;
    f32 FindEnd(const CKVector3& a_vPlace, const CKVector3& a_vCourse) const; // that he goes to
    f32 FindDistance(const CKVector3& a_vPlace) const;

    std::vector<CKVector3> m_avPoints;
    f32 m_fHalfWidth = 3.0f;
    bool m_bRing = false; // from the last point back to the first one

private:
    f32 FindNearest(const CKVector3& a_vPlace) const; // counted in points, like the next one
    CKVector3 GetPoint(f32 a_fAt) const;
};
