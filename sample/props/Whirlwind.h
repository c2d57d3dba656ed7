#pragma once

// What two heroes become together: a funnel of dust and chaff, with lightning in it.

class CKQ4HeroTwisterCpnt;
class SampleLevel;
class ScreenEffects;
class Sounds;

// For the level's group of heroes.
CKQ4HeroTwisterCpnt* AddWhirlwind(SampleLevel& a_rLevel, Sounds& a_rSounds, ScreenEffects& a_rEffects);
