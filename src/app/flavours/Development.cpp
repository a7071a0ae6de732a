/*
 * Switches on both serving and the development tools.
 */
#include "app/Flavour.h"

const Zolvan::Flavour Zolvan::BuildFlavour{.development = true, .mayServe = true};
