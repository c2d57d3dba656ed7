#pragma once

// An animated menu or display: texts and pictures on a tree of objects, and scenes that move them. It is told to play
// its scenes by pressing its buttons, and calls back by name.

#include "platform/gfx/Canvas.h"
#include "platform/gfx/State.h"

#include <functional>
#include <list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace gfx
{

class Movie
{
public:
    struct Pose
    {
        CKVector2 m_vPlace = {}; // on the parent
        CKVector2 m_vScale = {1.0f, 1.0f};
        f32 m_fDegrees = 0.0f;
        CKColour m_Colour = {255, 255, 255, 255}; // multiplies everything below
    };
    struct Key
    {
        f32 m_fTime = 0.0f;
        Pose m_Pose;
    };
    struct Call // to the game
    {
        f32 m_fTime = 0.0f;
        std::string m_sName;
    };
    struct Scene // moves its own object. Without a key at time 0 it begins at the pose shown
    {
        std::string m_sButton; // none: begins with the movie
        bool m_bRepeat = false;
        std::vector<Key> m_aKeys;   // by time
        std::vector<Call> m_aCalls; // by time
    };
    struct Picture // the unit square around the object's place
    {
        Brush m_Brush;
        Blend m_eSource = Blend::SourceAlpha;
        Blend m_eDestination = Blend::InverseSourceAlpha;
    };
    enum class Justify : u8
    {
        Left,
        Centre,
        Right,
    };
    struct Text // one line, from the object's place upwards; drawn smaller when it is wider than its box
    {
        std::string m_sFont; // a registered name, looked up whenever it is drawn
        f32 m_fHeight = 0.1f;
        f32 m_fWidth = 1.0f;
        Justify m_eJustify = Justify::Left;
        CKColour m_Colour = {255, 255, 255, 255};
        std::u16string m_sText = {};
    };

    struct Object
    {
        Object() = default;
        Object(const Object&) = delete;
        Object& operator=(const Object&) = delete;
        Object& AddChild(std::string a_sName); // stays where it is in memory

        std::string m_sName;
        Pose m_Start;
        std::optional<Picture> m_Picture; // neither picture nor text: it only carries its children
        std::optional<Text> m_Text;
        std::vector<Scene> m_aScenes;
        std::list<Object> m_aChildren; // drawn in this order, in front of their parent

        Object* m_pParent = nullptr;
        Pose m_Shown; // where it is now

    private:
        friend class Movie;
        void Play(std::size_t a_Scene);
        void Advance(f32 a_fSeconds, const Movie& a_rMovie);

        std::optional<std::size_t> m_Scene; // the one that plays
        f32 m_fTime = 0.0f;                 // in it
        std::size_t m_NextCall = 0;
        Pose m_From; // where it has begun
    };

    Movie() = default;
    Movie(const Movie&) = delete;
    Movie& operator=(const Movie&) = delete;

    void Start();                // start poses; scenes without a button begin
    void Press(i32 a_i32Button); // all scenes of that button begin; one that plays already goes on
    void Advance(f32 a_fSeconds);
    void Draw() const; // needs the context

    // The numbers of names; -1 when absent.
    i32 FindButton(std::string_view a_sName) const;
    i32 FindCall(std::string_view a_sName) const;

    Object* FindObject(std::string_view a_sName); // the first of this name

    // On the stage, as of now. An object is seen when neither it nor one above it is transparent.
    static bool IsShown(const Object& a_rObject);
    static CKVector2 GetPlace(const Object& a_rObject);
    static CKVector2 GetScale(const Object& a_rObject);
    static CKColour GetColour(const Object& a_rObject); // of a text: its letters'

    Object m_Stage;
    CKVector2 m_vSize = {4.0f / 3.0f, 1.0f};
    bool m_bVisible = false;
    std::function<void(i32)> m_fnCall; // with the call's number; from Advance, which it mustn't disturb
};

} // namespace gfx
