#pragma once

// Lends out the effects that a level has, and keeps them going.
//
//     if (auto* pExplosion = Pages().m_pSrvFx->Take<CKExplosionNodeFx>(m_pExplosionData, this))
//     {
//         pExplosion->SetPosition(vPlace, this);
//         pExplosion->Start(this);
//         pExplosion->Release(this); // from here on it runs by itself
//     }
//
// What finds no free instance isn't seen; nothing else happens.

#include "core/CKBaseObject.h"
#include "fx/CKFxBase.h"

#include <vector>

class CKParticlesCpnt;

class CKSrvFx : public CKClass<CKSrvFx, CKSrvBase, 1, 14>
{
public:
    // The instances that data of one class and variant share.
    struct Variant
    {
        u8 m_ui8Key = 0;
        std::vector<CKFxBase*> m_apInstances;
    };
    struct FxClass
    {
        std::vector<Variant> m_aVariants;
        CKFullClassId m_FullId = 0;
    };

    CKSrvFx();
    ~CKSrvFx() override;
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;

    void OnLevelStart() override;
    void OnLevelRestart() override { StopAll(); }
    void OnLevelStop() override { StopAll(); }
    void Freeze() override;
    void Unfreeze() override;
    void Update(const CKTimer& a_rTimer) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;

    // Reserves a free instance for the owner and prepares it. Null without one, and without data.
    template <class T>
    T* Take(CKFxDataBase* a_pFxData, CKBaseObject* a_pOwner)
    {
        return static_cast<T*>(TakeInstance(a_pFxData, a_pOwner, T::k_FullClassId));
    }
    CKFxBase* Take(CKFxDataBase* a_pFxData, CKBaseObject* a_pOwner); // of whatever class
    // The same without a reservation, for effects that need no steering. One that all share is taken over.
    CKFxBase* AcquireEffect(CKFxDataBase* a_pFxData, CKBaseObject* a_pOwner);
    // The one that all share, if the level has it.
    template <class T>
    T* FindShared() const
    {
        return static_cast<T*>(FindSingle(T::k_FullClassId));
    }

    std::vector<FxClass> m_aClasses;
    std::vector<CKFxBase*> m_apSingle; // of each class one, for everybody
    std::vector<CKParticlesCpnt*> m_apParticles;

private:
    template <class Function>
    void ForEach(Function a_Function);
    CKFxBase* FindFree(const CKFxDataBase& a_rFxData) const;
    CKFxBase* FindSingle(CKFullClassId a_PlayerId) const;
    CKFxBase* TakeInstance(CKFxDataBase* a_pFxData, CKBaseObject* a_pOwner, CKFullClassId a_PlayerId);
    void StopAll();
};
