#pragma once

namespace WP {

// Settings of a setout task; jobs and archives keep the numbers.

/// What a line is to the task.
enum LineRoleT : int {
    LINE_Mid = 0,  ///< working line
    LINE_2nd = 1,
    LINE_LftSlope = 2,
    LINE_RgtSlope = 3,
    LINE_LftXSlope = 4,
    LINE_RgtXSlope = 5,
    LINE_LftCrown = 6,
    LINE_MidCrown = 7,
    LINE_RgtCrown = 8,
    LINE_Centre = 9,  ///< belongs to the layer, not to the task
};

/// How a shift changes over its range.
enum ShiftT : int { SHF_Linear = 0, SHF_Constant = 1, SHF_Cubic = 2, SHF_Unused = 3, SHF_ReverseArcs = 4 };
/// What holds before and after the range: no shift, the value of its end, or a shift of zero.
enum BeforeAfterT : int { BA_None = 0, BA_Continue = 1, BA_Zero = 2 };
enum SlopeMethodT : int { SLM_None = -1 };
enum BatterRailT : int {};
/// The side of the first line of a slope, cross slope or crown.
enum RefHingeLineT : int { RHL_Left = 0, RHL_Right = 1 };
enum SlopeDirectionT : int {};
/// How the height of a manual slope's hinge is given.
enum SlopeHingeT : int { SLH_Height = 0, SLH_HeightDifference = 1, SLH_DtmLayer = 3 };

}  // namespace WP
