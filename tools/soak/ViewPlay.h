#pragma once

// Wanderers go the story's whole road, round after round, and a gauge tells where the view fails them.

#include "tests/support/SaveSlots.h"
#include "tools/soak/ViewGauge.h"
#include "tools/soak/Wanderers.h"

#include <filesystem>
#include <optional>

class ViewPlay
{
public:
    struct Order
    {
        i32 m_i32Level = Wanderers::k_i32Valleys;
        bool m_bInLine = false;
        u32 m_ui32Players = 2;
        u32 m_ui32Rounds = 4;
        u32 m_ui32Seed = 1;             // of the first round
        f32 m_fFrom = 0.0f;             // metres of the way
        f32 m_fTo = 1000.0f;            // the same
        std::filesystem::path m_Folder; // for pictures of what goes wrong; empty: none
    };

    explicit ViewPlay(const Order& a_rOrder);

    void Act(f32 a_fSeconds); // after every frame
    bool IsOver() const { return m_ui32Round > m_Order.m_ui32Rounds; }

private:
    void Start();
    void BeginRound();
    void Draw();
    void TakePicture();

    const Order m_Order;
    AgreeingBox m_Box;
    std::optional<SlotTaker> m_Slots;
    Wanderers m_Friends;
    ViewGauge m_Gauge;
    u32 m_ui32Round = 0;
    f32 m_fPlayed = 0.0f; // seconds of this round
    f32 m_fPage = 0.0f;
    u32 m_ui32Faults = 0;
    bool m_bDrawn = false;
};
