#pragma once

// Base of the components that the mechanism group drives.

#include "core/CKCpntBase.h"

class CKMecaCpntBase : public CKClass<CKMecaCpntBase, CKCpntBase, 6, 40>
{
public:
    void AfterLoad(CKLoadContext) override { Init(); }
    void Unload() override { UnloadCpntData(); }

    virtual void Init() {}           // once, after loading
    virtual void UnloadCpntData() {} // releases what the component has loaded

    virtual void OnLevelStart() {}
    virtual void OnLevelStop() {}
    virtual void Update(const CKTimer& a_rTimer) {}
};

// A component that only names an object.
class CKMecaCpnt : public CKClass<CKMecaCpnt, CKMecaCpntBase, 6, 43>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    CKBaseObject* m_pObject = nullptr;
};
