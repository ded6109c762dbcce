/*
 * Gives the profile check its own info page configuration and value model at construction.
 */
#include "WPT_CheckProfileMethod.h"

#include "WPT_CheckModel.h"
#include "WPT_CheckProfileInfoLineConfig.h"

namespace WPT {

CheckProfileMethodC::CheckProfileMethodC()
{
    SetInfoPageConfig(new CheckProfileInfoLineConfigC);
    SetModel(new CheckModelC);
}

}  // namespace WPT
