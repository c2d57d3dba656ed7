#pragma once

// Places of a movie: wherever the first of them that is seen stands.

#include "platform/gfx/Movie.h"
#include "ui/movie/CKFlashObjectBase.h"

class CKFlashAnimation : public CKClass<CKFlashAnimation, CKFlashObjectBase, 13, 30>
{
public:
    struct Entry
    {
        void TransferBody(CKBodyIo& a_rIo);

        u8 m_ui8Value = 255; // for whoever uses the animation
        std::string m_sName; // of an object of the movie
        const gfx::Movie::Object* m_pObject = nullptr;
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    void Reset() override;
    bool GetPlacement(CFlashPlacement& a_rPlacement) const override;

    std::vector<Entry> m_aEntries;
};
