#pragma once

namespace RCL {

/// Where a position lies on a line, for each alignment.
enum ExtStatusT {
    EXT_Invalid = 0,  ///< not determined
    EXT_None = 1,     ///< on the line
    EXT_BeforeStart = 2,
    EXT_InGap = 3,
    EXT_BeyondEnd = 4,
};

enum AlignmentT { ALN_Horizontal = 0, ALN_Vertical = 1 };

/// What a number along a line means: a chainage, or the plan distance from the start.
enum MeasureKindT { MVK_StaInternal = 0, MVK_DistHz = 1 };

/// "In" bends more and more, "part" is curved at both ends.
enum ElementTypeT {
    ET_None = 0,
    ET_Straight = 1,
    ET_Circle = 2,
    ET_ClothoidIn = 3,
    ET_ClothoidOut = 4,
    ET_PartClothoidIn = 5,
    ET_PartClothoidOut = 6,
    ET_CubicIn = 7,
    ET_CubicOut = 8,
    ET_PartCubicIn = 9,
    ET_PartCubicOut = 10,
    ET_Multipoint = 11,
    ET_Parabola = 12,
    ET_BlossIn = 13,
    ET_BlossOut = 14,
    ET_PartBlossIn = 15,
    ET_PartBlossOut = 16,
    ET_Gap = 1000,
    ET_Unknown = 1001,
};

}  // namespace RCL
