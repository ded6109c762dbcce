#pragma once

namespace MAT {

/// What the computations answer.
enum ResultT {
    MAT_Undetermined = 1,  ///< known points coincide, or stand so that no solution is fixed
    MAT_DataMissing = 2,
    MAT_NoConvergence = 5,
    MAT_OneSolution = 7,
    MAT_TwoSolutions = 8,
    MAT_SamePlace = 9,    ///< both points coincide in plan
    MAT_2DSolution = 10,  ///< plan only
    MAT_3DSolution = 11,  ///< plan and height
    MAT_NotConvertible = 17,
};

}  // namespace MAT
