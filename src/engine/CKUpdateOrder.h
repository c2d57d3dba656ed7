#pragma once

// Who is updated before whom: the higher key first.

#include "core/CKTypes.h"

// Services, within a frame.
enum CKServiceOrder : u32
{
    k_ServiceProjectiles = 200, // between the contacts and whoever they hit
    k_ServiceBeacons = 190,
    k_ServiceSpeech = 180,
    k_ServiceCounters = 135,
    k_ServiceTriggers = 130,
    k_ServiceZones = 122,
    k_ServiceLife = 120, // the game's groups and objects
    k_ServiceCinematics = 110,
    k_ServiceCamera = 100, // after whatever moves targets and drives cameras
    k_ServiceEffects = 100,
    k_ServiceBonuses = 60, // thrown when everybody has acted
    k_ServiceNetwork = 50,
    k_ServiceShadows = 0, // when everybody stands where he is seen
};

// Groups, within the life service. Their members have keys of their own inside the group.
enum CKGroupOrder : u32
{
    k_GroupMechanisms = 0x80000027, // heroes are carried by them
    k_GroupHeroes = 0x8000001D,
    k_GroupEnemies = 0x80000015, // also the pools' roots
    k_GroupFightZones = 0x80000014,
    k_GroupSquads = 0x80000013,
    k_GroupMechanismsLast = 0x80000009, // what looks at everybody else, collectibles among them
    k_GroupBonuses = 0x80000008,
    k_GroupLevel = 0x80000007, // weather and potion
};
