/*
 * Turns the result number and text of the 3D calculation into the code and message that a surface
 * keeps of its meshing.
 */
#include "PCC_MeshingParameters.h"

#include "C3D_Calculation.h"

namespace PCC {

C3dResult ToC3dResult(unsigned result, const StringC& message)
{
    // Some failures are told apart by their text only.
    const StringC interruption = L"Escape! An interruption request";
    // The text has to go on after the phrase; with the phrase alone, the number decides below. An
    // interruption found here passes on no message.
    if (result != C3D::CalculationI::CR_Ok && message.GetLength() > interruption.GetLength() &&
        message.BeginsWith(interruption)) {
        return {C3dResult::Interrupted, {}};
    }
    switch (result) {
        case C3D::CalculationI::CR_Ok:
            return {C3dResult::Built, {}};
        case C3D::CalculationI::CR_OutOfMemory:
            return {C3dResult::OutOfMemory, message};
        case C3D::CalculationI::CR_Interrupted:
            return {C3dResult::Interrupted, message};
        case C3D::CalculationI::CR_Failed:
            return {C3dResult::Failed, message};
        default:
            return {C3dResult::NotBuilt, message};
    }
}

}  // namespace PCC
