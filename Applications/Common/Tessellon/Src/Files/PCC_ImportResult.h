#pragma once

namespace PCC {

/// How the reading of a design file ended.
enum ImportResultT {
    IR_Done = 0,
    IR_Failed = 1,  ///< not a file of this type, or no target was set
    IR_Cancelled = 2,
    IR_TooLittle = 3,  ///< fewer than three points, or no face
    IR_CutOff = 4,     ///< done, but the file ends in the middle
};

}  // namespace PCC
