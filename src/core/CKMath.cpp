#include "core/CKMath.h"
