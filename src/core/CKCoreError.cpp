#include "core/CKCoreError.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKCoreError> s_Descriptor;

const char* CKCoreError::GetErrorText(u32 a_ui32Code) const
{
    switch (a_ui32Code)
    {
    case 0x20000:
        return "Le fichier demandé n'a pu être ouvert.";
    case 0x20001:
        return "La sauvegarde de cet objet a changé et on a plus besoin de lire les anciennes données. il faut donc "
               "faire un seek dans le fichier.";
    case 0x20002:
        return "La lecture de l'objet n'a pas été faite avec succès (surement à cause de changement de version). Les "
               "données de l'objet sont donc remis à leur valeur par défaut.";
    default:
        return "L'erreur n'est pas documentée par le module DEvoz";
    }
}
