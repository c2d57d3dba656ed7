#pragma once

// Makes the movies of menus and displays. A clip is a part of a movie that comes, goes and moves as one:
//
//     Clip message = display.AddClip({0.667f, 0.62f}, Clip::Hidden);
//     message.AddPicture({}, {0.8f, 0.14f}, pPlate);
//     display.Out(T::k_ShowMessage, message.Show("ShowMessage"));
//
// Sizes are parts of the picture's height, places are middles.

#include "platform/gfx/Movie.h"

class Clip
{
public:
    enum Begin : u8
    {
        Shown,
        Hidden,
    };
    // What the game presses, and what it writes.
    struct Button
    {
        std::string m_sName;
    };
    struct Text
    {
        gfx::Movie::Object& m_rObject;
    };

    explicit Clip(gfx::Movie::Object& a_rObject) : m_pObject(&a_rObject) {}

    Clip AddClip(CKVector2 a_vPlace, Begin a_eBegin = Shown);
    Clip AddPicture(CKVector2 a_vPlace, CKVector2 a_vSize, gfx::Ref<gfx::Texture> a_pTexture,
                    CKColour a_Colour = {255, 255, 255, 255});
    // The name is the text's: what it shows is written there.
    Text AddText(std::string a_sName, CKVector2 a_vPlace, f32 a_fHeight, f32 a_fWidth,
                 CKColour a_Colour = {255, 255, 255, 255}, const char* a_szFont = "Outlined");

    // Scenes. Every one has a name of its own in the movie. At its end it makes a call, if there is one.
    Button Show(std::string a_sName, std::string a_sCall = {});
    Button Hide(std::string a_sName, CKVector2 a_vMove = {}, std::string a_sCall = {}); // moves away by this
    Button Pulse(std::string a_sName, f32 a_fLargest = 1.3f);                           // for a number that changes
    Button On(std::string a_sName, std::vector<gfx::Movie::Key> a_aKeys, std::vector<gfx::Movie::Call> a_aCalls = {});

    gfx::Movie::Object& GetObject() const { return *m_pObject; }
    const std::string& GetName() const { return m_pObject->m_sName; }

private:
    gfx::Movie::Pose GetShownPose() const;

    gfx::Movie::Object* m_pObject;
};

// A plate of any size whose border stays as it is in the texture.
class Plate
{
public:
    // The border is a part of the texture's width, and so high in the picture.
    Plate(Clip a_Parent, gfx::Ref<gfx::Texture> a_pTexture, f32 a_fBorder, f32 a_fHeight);
    void SetPlace(CKVector2 a_vPlace, CKVector2 a_vSize);

private:
    std::vector<Clip> m_aParts; // three rows from the top
    f32 m_fHeight;
};
