#include "sample/figures/HeroLooks.h"

namespace figure
{
namespace
{
constexpr CKColour k_Red = {206, 62, 50, 255}, k_Blue = {62, 118, 200, 255}, k_Green = {76, 150, 84, 255};
constexpr CKColour k_Yellow = {246, 196, 66, 255}, k_Plum = {146, 82, 156, 255}, k_Teal = {52, 158, 160, 255};
constexpr CKColour k_Linen = {240, 230, 206, 255}, k_Slate = {72, 80, 108, 255}, k_Earth = {150, 118, 80, 255};
constexpr CKColour k_Rust = {196, 110, 60, 255}, k_Rose = {232, 128, 132, 255}, k_Moss = {120, 136, 72, 255};
constexpr CKColour k_Ginger = {204, 104, 44, 255}, k_Brown = {98, 62, 40, 255}, k_Black = {54, 44, 46, 255};
constexpr CKColour k_Grey = {218, 216, 214, 255}, k_Fairhaired = {234, 192, 104, 255};
constexpr CKColour k_Fair = {252, 206, 172, 255}, k_Tanned = {228, 170, 126, 255}, k_Dark = {170, 116, 82, 255};

constexpr HeroLook k_Joss = {
    {k_Blue, k_Earth, k_Red, k_Brown, k_Fair, Head::Cap, Load::Lantern}, k_Slim, Luggage::Lantern, 1.0f};
constexpr HeroLook k_Orla = {
    {k_Yellow, k_Slate, k_Teal, k_Black, k_Dark, Head::Bun, Load::Basket}, k_Broad, Luggage::LanternSack, 0.85f};
// Limewood, with a cap of brass.
constexpr HeroLook k_Pell = {{.m_Tunic = {58, 132, 78, 255},
                              .m_Trousers = {204, 166, 108, 255},
                              .m_Trim = {224, 172, 62, 255},
                              .m_Hair = {186, 138, 56, 255},
                              .m_Skin = {236, 206, 150, 255},
                              .m_eHead = Head::Cap,
                              .m_eLoad = Load::Lantern},
                             k_Puppet,
                             Luggage::None,
                             1.9f};

constexpr HeroLook MakeEntrant(const Look& a_rLook, bool a_bBroad = false)
{
    return {a_rLook, a_bBroad ? k_Broad : k_Slim, Luggage::None, a_bBroad ? 0.85f : 1.0f};
}

struct Entrant
{
    Words m_aName;
    HeroLook m_Look;
};
const Entrant k_aEntrants[k_ui32EntrantCount] = {
    {{u"Joss", u"Joss"}, k_Joss},
    {{u"Ansa", u"Ansa"}, MakeEntrant({k_Red, k_Linen, k_Yellow, k_Ginger, k_Fair, Head::Plaits, Load::Basket})},
    {{u"Bram", u"Bram"},
     MakeEntrant({k_Green, k_Slate, k_Red, k_Brown, k_Tanned, Head::StrawHat, Load::Lantern, true}, true)},
    {{u"Tobin", u"Tobin"}, MakeEntrant({k_Teal, k_Earth, k_Yellow, k_Ginger, k_Tanned, Head::Cap, Load::Basket})},
    {{u"Orla the miller", u"Orla du moulin"},
     MakeEntrant({k_Linen, k_Slate, k_Teal, k_Black, k_Dark, Head::Bun, Load::Basket}, true)},
    {{u"Fenna", u"Fenna"}, MakeEntrant({k_Plum, k_Linen, k_Yellow, k_Fairhaired, k_Fair, Head::Plaits, Load::Lantern})},
    {{u"Griet", u"Griet"}, MakeEntrant({k_Moss, k_Linen, k_Plum, k_Grey, k_Fair, Head::Bun, Load::Lantern}, true)},
    {{u"Marl", u"Marl"}, MakeEntrant({k_Rust, k_Slate, k_Linen, k_Black, k_Dark, Head::Cap, Load::Basket, true})},
    {{u"Pomfret", u"Pomfret"},
     MakeEntrant({k_Plum, k_Linen, k_Yellow, k_Grey, k_Fair, Head::StrawHat, Load::Lantern, true}, true)},
    {{u"Ysa", u"Ysa"}, MakeEntrant({k_Teal, k_Linen, k_Rose, k_Black, k_Dark, Head::Plaits, Load::Basket})},
    {{u"Dunstan", u"Dunstan"},
     MakeEntrant({k_Earth, k_Slate, k_Blue, k_Grey, k_Tanned, Head::Cap, Load::Lantern, true}, true)},
    {{u"Orla", u"Orla"}, k_Orla},
};
} // namespace

const HeroLook& GetHeroLook(u32 a_ui32Hero)
{
    static constexpr const HeroLook* k_apHeroes[] = {&k_Joss, &k_Orla, &k_Pell};
    return *k_apHeroes[a_ui32Hero % std::size(k_apHeroes)];
}

const HeroLook& GetEntrantLook(u32 a_ui32Entrant)
{
    return k_aEntrants[a_ui32Entrant % k_ui32EntrantCount].m_Look;
}

const Words& GetEntrantName(u32 a_ui32Entrant)
{
    return k_aEntrants[a_ui32Entrant % k_ui32EntrantCount].m_aName;
}
} // namespace figure
