#pragma once

// The text of a widget: words on lines in a box. It shows named values ("%NAME%") and the keys of actions, and scrolls
// when it has more lines than there is room for. "\n" begins a new line, "\e" is a space that holds two words together.

#include "core/CKMath.h"
#include "ui/widgets/CWidget2dBase.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

class CKLocText;
class CKLocTextAccessor;
namespace gfx
{
class Font;
}

class CTextPart2d
{
public:
    enum HJustify : u8
    {
        k_JustifyLeft = 0,
        k_JustifyCentre = 1,
        k_JustifyRight = 2,
        k_JustifyBoth = 5,
    };
    enum VJustify : u8
    {
        k_JustifyMiddle = 1,
        k_JustifyTop = 3,
        k_JustifyBottom = 4,
        k_JustifySpread = 5,
    };
    static constexpr std::size_t k_LongestText = 399;
    static constexpr f32 k_fLineHeight = 0.108f; // of the picture's height, at font size 1
    static constexpr i32 k_i32NoFont = -1;
    // Whose keys a text shows, if not those of a certain player.
    static constexpr u32 k_ui32Everybody = 2;
    static constexpr u32 k_ui32WhoeverActs = 3; // in play everybody, in menus who drives them

    virtual ~CTextPart2d() = default;

    void Release(); // empty again
    void TransferBody(CKBodyIo& a_rIo);
    void OnNotify(bool a_bVisible, CEvent2d& a_rEvent);

    virtual void SetLocText(const CKLocText* a_pText); // follows the language
    virtual void SetString(std::u16string_view a_sText);
    virtual void SetStringA(std::string_view a_sText);
    const CKLocText* GetLocText() const;
    const std::u16string& GetString() const { return m_sSource; } // without a localised text
    void BuildLines();                                            // again, from what was set

    virtual void SetColor(CKColour a_Color);
    bool SetFont(i32 a_i32Font); // by its index in the 2D manager; false: there is none now
    void SetFontSize(f32 a_fSize);
    void SetBoxSize(const CKVector2& a_vBox);
    void ScaleBox(const CKVector2& a_vFactor);
    void FitToText();              // the box becomes as large as its text, on one line
    CKVector2 Measure() const;

    CRect2d GetRect(const CWidget2dBase& a_rPlace) const;
    void Draw(const CWidget2dBase& a_rPlace, const CKTimer& a_rTimer);

    CKVector2 m_vBox; // width and height; the picture is 1 high and as wide as its shape
    f32 m_fFontSize = 1.0f;
    f32 m_fLineSpacing = 0.0f; // in line heights
    i32 m_i32Font = k_i32NoFont;
    CKColour m_Color = {255, 255, 255, 255};
    CKColour m_HighlightColor = {255, 255, 255, 255}; // of named values
    HJustify m_eHJustify = k_JustifyLeft;
    VJustify m_eVJustify = k_JustifyTop;
    f32 m_fScrollInterval = 0.0f; // seconds for each line
    CKLocTextAccessor* m_pTextSource = nullptr;
    u32 m_ui32Reader = k_ui32WhoeverActs;

protected:
    CKColour m_DrawnColor = {255, 255, 255, 255}; // of what isn't highlighted

private:
    struct Word
    {
        u16 m_ui16Begin = 0; // in the shown text
        u16 m_ui16Length = 0;
        u16 m_ui16Line = 0;
        bool m_bHidden = true;
        bool m_bEndsLine = false;
        bool m_bGlued = false; // to the next one
        CKVector2 m_vPosition; // of its lower left corner, from the upper left one of the box
    };
    struct Icon
    {
        u32 m_ui32Key = 0;
        u32 m_ui32Player = 0;
        char16_t m_cGlyph = 0;
    };

    void SetShown(std::u16string_view a_sText);
    void SubstituteValues();
    void SubstituteIcons();
    std::size_t AppendKeys(std::u16string_view a_sText); // answers how much of it they replace
    bool IsFor(u32 a_ui32Player, u32 a_ui32Key) const;
    char16_t FindKey(u32 a_ui32Key, u32 a_ui32Player) const; // 0: it isn't for him
    bool AreKeysTrue() const;
    void SplitWords();
    std::u16string_view GetWord(const Word& a_rWord) const;

    void Layout();
    std::size_t FillLine(const gfx::Font& a_rFont, std::size_t a_First, u16 a_ui16Line);
    f32 GetGluedWidth(const gfx::Font& a_rFont, std::size_t a_Word) const;
    void JustifyLine(std::size_t a_First, std::size_t a_End, f32 a_fFree);
    void JustifyLines();
    void Scroll(f32 a_fSeconds);
    f32 GetLineHeight() const { return m_fFontSize * k_fLineHeight; }
    f32 GetLineStep() const { return GetLineHeight() * (1.0f + m_fLineSpacing); }

    const CKLocText* m_pLocText = nullptr;
    std::u16string m_sSource; // as it was set
    std::u16string m_sShown;  // with values and keys
    std::u16string m_sScratch;
    std::vector<Word> m_aWords;
    std::vector<Icon> m_aIcons;         // also of players whose keys look the same
    std::vector<u16> m_aui16Highlights; // where values begin
    u32 m_ui32LineCount = 0;
    u32 m_ui32VisibleLines = 0;
    u32 m_ui32FirstLine = 0;
    f32 m_fScrollTimer = 0.0f;
    bool m_bFromSource = false; // shows the text source's text
    bool m_bFitted = false;
};
