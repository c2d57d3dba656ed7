#pragma once

// What is said of an attempt. The winner's message stays until it has been said.

#include "core/CKTypes.h"

#include <initializer_list>

class CKSekensLauncherCpnt;

class CKContestVoice
{
public:
    void Say(u8 a_ui8Comment);
    void SayOneOf(std::initializer_list<u8> a_aui8Comments);
    void Stop();
    bool HasSpoken() const { return m_ui8Comment != k_ui8None; } // in this attempt
    bool IsSilent() const;
    bool IsSaying(u8 a_ui8Comment) const;

    CKSekensLauncherCpnt* m_pLauncher = nullptr; // from the level's file

private:
    static constexpr u8 k_ui8None = 255;
    u8 m_ui8Comment = k_ui8None;
};
