#pragma once

// Whether the player has seen a film.

#include "engine/CKGameDataItemBase.h"

class CKVideoPlayerBase;

class CKGameVideo : public CKClass<CKGameVideo, CKGameDataItemBase, 12, 111>
{
public:
    bool IsItemOf(const CKBaseObject* a_pObject) const override;

    CKVideoPlayerBase* m_pVideo = nullptr;
    i32 m_i32Value = -1;

protected:
    void TransferData(CKBodyIo& a_rIo) override;
};
