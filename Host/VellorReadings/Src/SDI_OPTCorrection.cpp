/*
 * One overall ppm replaces three parts; the atmospheric one stays.
 */
#include "SDI_OPTCorrection.h"

namespace SDI {

void OPTCorrectionC::SetPpm(float ppm)
{
    SetPpm(PPM_Individual, static_cast<double>(ppm));
    SetPpm(PPM_Projection, 0.0);
    SetPpm(PPM_HeightReduction, 0.0);
}

}  // namespace SDI
