#pragma once

// Progress that is kept for something in one level.

#include "engine/CKGameDataBase.h"

class CKGameDataItemBase : public CKClass<CKGameDataItemBase, CKGameDataBase, 12, 116>
{
public:
    void CheckLinks() override;
    bool IsActive() const override { return m_pOwner && m_pOwner->IsActive(); }
    // The item keeps the progress of this object.
    virtual bool IsItemOf(const CKBaseObject* a_pObject) const { return false; }

    CKGameDataBase* m_pOwner = nullptr; // the level

protected:
    void TransferData(CKBodyIo& a_rIo) override;
    void ResetData() override;
};
