#pragma once

// The speech sequences of an object, by number. Where there is none, nothing is said and everything counts as done.

#include "core/CKCpntBase.h"

#include <vector>

class CKSekens;

class CKSekensLauncherCpnt : public CKClass<CKSekensLauncherCpnt, CKCpntBase, 6, 53>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override { m_apSekens.clear(); }

    bool HasSekens(u32 a_ui32Index) const { return GetSekens(a_ui32Index) != nullptr; }
    bool PlaySekens(u32 a_ui32Index);              // false: refused
    void StopSekens(u32 a_ui32Index, bool a_bNow); // otherwise after its line

    bool IsSekensIdle(u32 a_ui32Index) const;
    bool IsSekensActive(u32 a_ui32Index) const; // speaks or waits to
    bool IsSekensCurrent(u32 a_ui32Index) const;
    bool IsSekensDone(u32 a_ui32Index) const;  // or may end at any time
    i32 GetCurrentLine(u32 a_ui32Index) const; // -1 unless it speaks

    std::vector<CKSekens*> m_apSekens;

private:
    CKSekens* GetSekens(u32 a_ui32Index) const;
};
