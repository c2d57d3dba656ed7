#pragma once

// Shows something while somebody stands on a plate, again and again.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"

class CKHkShowPlate : public CKClass<CKHkShowPlate, CKHkBase, 2, 356>
{
public:
    CKHkShowPlate() { m_ui32Priority = 0; } // it may follow what others have moved

    void TransferBody(CKBodyIo& a_rIo) override;
    void OnLevelRestart() override { m_bVisited = false; }
    void OnLevelStop() override { m_bVisited = false; }
    void Update(const CKTimer& a_rTimer) override;

    CKSphere m_Plate;
    f32 m_fInterval = 2.5f;

protected:
    virtual bool IsVisited() const;
    virtual void Begin() {} // also every interval from then on
    virtual void Continue(const CKTimer& a_rTimer) {}
    virtual void End() {}

private:
    bool m_bVisited = false;
    f32 m_fWait = 0.0f;
};
