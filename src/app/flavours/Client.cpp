/*
 * Switches off both serving and the development tools.
 */
#include "app/Flavour.h"

const Zolvan::Flavour Zolvan::BuildFlavour{.development = false, .mayServe = false};
