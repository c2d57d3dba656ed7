#pragma once

// Drives the level's mechanism components and knows the mechanisms of the loaded sectors.

#include "engine/CKGrpBase.h"
#include "engine/CKUpdateOrder.h"

#include <vector>

class CKHkMecaBase;
class CKMecaCpntBase;

class CKGrpMecaBase : public CKClass<CKGrpMecaBase, CKGrpTreeBase, 4, 11>
{
public:
    CKGrpMecaBase() { m_ui32Priority = k_GroupMechanisms; }
    static CKGrpMecaBase* Get(); // the level's; null without one

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void Unload() override;

    void OnLevelStart() override;
    void OnLevelStop() override;
    void Update(const CKTimer& a_rTimer) override;

    void AddActiveMeca(CKHkMecaBase* a_pMeca); // lists it once only
    void RemoveActiveMeca(CKHkMecaBase* a_pMeca);

    std::vector<CKHkMecaBase*> m_apActiveMecas; // in the order of their activation
    std::vector<CKMecaCpntBase*> m_apCpnts;
};

// The mechanism group of the game, held by the game manager.
class CKGrpQ4Meca : public CKClass<CKGrpQ4Meca, CKGrpMecaBase, 4, 33>
{
};

// A group for what has to be updated after the mechanisms.
class CKGrpMecaLast : public CKClass<CKGrpMecaLast, CKGrpTreeBase, 4, 98>
{
public:
    CKGrpMecaLast() { m_ui32Priority = k_GroupMechanismsLast; }

    i32 GetParentClassId() const override { return GetClassIdOf(CKGrpMecaBase::k_FullClassId); }
};
