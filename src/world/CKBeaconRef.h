#pragma once

// Names one of a level's beacons: the small marks that tell where things belong.

#include "core/CKBodyIo.h"

struct CKBeaconRef
{
    static constexpr u16 k_ui16None = 0xFFFF;

    bool IsNone() const { return *this == CKBeaconRef(); }
    void Clear() { *this = CKBeaconRef(); }
    bool operator==(const CKBeaconRef&) const = default;

    u16 m_ui16Sector = k_ui16None;
    u16 m_ui16Cluster = k_ui16None;
    u16 m_ui16Set = k_ui16None;
    u16 m_ui16Index = k_ui16None;
};
template <>
inline constexpr bool k_bPlainInFile<CKBeaconRef> = true;
