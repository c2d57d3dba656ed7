#include "render/CKGLError.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKGLError> s_Descriptor;

namespace
{
constexpr u32 k_ui32FirstCode = 0x10000;
constexpr const char* k_szUnknown = "L'erreur n'est pas documentée par le module DAZ";
constexpr const char* k_aszTexts[] = {
    "L'attachement du plugin à échoué.",
    k_szUnknown,
    "L'initialisation du moteur graphique a échouée. Vérifier que vous avez une version récente du pilote de la carte "
    "graphique. Et essayer aussi de fermer toutes les applications actuellement ouverte et de relancer l'application.",
    "La création du raster à échouée",
    "La destruction du raster à échouée",
    "Le stream n'a pu etre ouvert",
    "La géométrie n'a pu etre créée",
    "La géométrie n'a pu etre sauvegardée",
    "La géométrie n'a pu etre chargée",
    "Une géométrie ne peut etre créée sans vertice",
    "Une géométrie ne peut etre créée sans indices de triangulation",
    "La géométrie ne dispose pas de coordonnées de textures alors que le nombre de sets de texture est différent de 0",
    "La géométrie dispose de coordonnées de textures alors que le nombre de sets de texture est 0",
    "Le skin n'a pu etre créé",
    "La création d'un skin nécessite un CHierarchyNode (a_pHierarchyNode) non NULL",
    "La création d'un skin nécessite un tableau de poids (a_pVertexWeights) non NULL",
    "La création d'un skin nécessite un tableau d'association bones/ vertex (a_ui32VertexIndices) non NULL",
    "La hiérarchie n'a pu etre créer",
    "Une hiérarchie ne peut pas avoir 0 bones",
    "Une hiérarchie doit avoir un bone Root",
    "La hiérachie de bones ne contient pas le bon nombre de bones",
    "Le numéro du bone est invalide",
    "La texture n'a pas pu être lu",
    "Le dictionaire de texture n'a pu être créer",
    "Le dictionaire de texture n'a pu être lu",
    "Le dictionaire de texture n'a pu être sauvegardé",
    "Un Ground ne peut être créé sans vertex",
    "Un Ground ne peut être créé sans triangle",
    "OwnerType du BoundingVolume non valide",
};
static_assert(std::size(k_aszTexts) == 0x1D);
} // namespace

const char* CKGLError::GetErrorText(u32 a_ui32Code) const
{
    u32 index = a_ui32Code - k_ui32FirstCode;
    return index < std::size(k_aszTexts) ? k_aszTexts[index] : k_szUnknown;
}
