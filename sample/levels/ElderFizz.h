#pragma once

// Weather, elder fizz, and the storm that it calls. One in a level.

#include "sample/levels/Workshop.h"

class CKGrpQ4LevelPotion;
class CKHkQ4PotionSpawner;
class CKHkWeatherCenter;

constexpr u8 k_ui8FairWeather = 0, k_ui8StormWeather = 1;

CKHkWeatherCenter& AddWeather(Workshop& a_rShop);

// What happens when the first hero drinks it, wherever he has found it. Once the heroes are there.
CKGrpQ4LevelPotion& AddStorm(Workshop& a_rShop);

// A bottle of it over a plate, and another one a while after the first has worn off; whoever has drunk it can make a
// whirlwind with a friend, too. Null without heroes: they come first, with the bonuses.
CKHkQ4PotionSpawner* AddElderFizz(Workshop& a_rShop, const Place& a_rPlace);
