#pragma once

// A bottle of elder fizz on a plate: whoever drinks it can make a whirlwind with a friend for a while. One in a level.

#include "sample/levels/Workshop.h"

class CKHkShowPotion;

// Null without heroes: they come first.
CKHkShowPotion* AddElderFizz(Workshop& a_rShop, const Place& a_rPlace);
