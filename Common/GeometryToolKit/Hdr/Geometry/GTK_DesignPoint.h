#pragma once

#include "GMP_Point3D.h"

namespace GMP {
class SegmentC;
}

namespace GTK {

/// Kinds of places on a reference line; bits, so that a mask filters them.
enum TYPE_DesignPointT : unsigned {
    DPT_Undefined = 0,
    DPT_Invalid = 0x1,
    DPT_Outside = 0x2,  ///< on the straight extension before the start or behind the end
    DPT_BOP = 0x4,      ///< begin of the line
    DPT_EOP = 0x8,      ///< end of the line
    DPT_PC = 0x10,      ///< joint where an arc begins, in a profile also a parabola
    DPT_PT = 0x20,      ///< joint where a straight follows an arc
    DPT_RP = 0x40,      ///< centre of an arc
    DPT_MC = 0x80,      ///< middle of an arc
    DPT_VPI = 0x100,    ///< joint of two straights of a profile
    DPT_PI = 0x200,     ///< joint of two straights
    DPT_APB = 0x400,    ///< corner, at right angles to the element before it
    DPT_APF = 0x800,    ///< corner, at right angles to the element behind it
    DPT_OnLine = 0x2000,
    DPT_OnArc = 0x4000,
    DPT_BPF = 0x8000,         ///< corner where both offset elements meet, with the chainage on the element behind it
    DPT_BPB = 0x10000,        ///< the same with the chainage on the element before it
    DPT_OnLineExt = 0x20000,  ///< on a straight that is extended
    DPT_OnArcExt = 0x40000,   ///< on a tangent at the end of an arc
    // The offset reaches the centre of the arc that begins or ends here, so the point lies on the neighbour:
    DPT_PCB = 0x80000,        ///< on the element before the arc
    DPT_BOP_EXT = 0x100000,   ///< on the extension before the start
    DPT_EOP_EXT = 0x200000,   ///< on the extension behind the end
    DPT_PTF = 0x400000,       ///< end of such an arc
    DPT_BOP_BPF = 0x800000,   ///< DPT_BPF at the begin of a closed line
    DPT_EOP_BPB = 0x1000000,  ///< DPT_BPB at the end of a closed line
    DPT_MCExt = 0x2000000,    ///< as DPT_OnArcExt, seen from the middle of the arc
    DPT_LowPoint = 0x4000000,
    DPT_HighPoint = 0x8000000,
    DPT_OnParabola = 0x10000000,
};

enum TYPE_DesignPointErrorT {
    DPE_None = 0,
    DPE_CalculationFailed = 1,
    DPE_CurveOffsetRadius = 2,       ///< the offset reaches the centre of the arc
    DPE_AnglePointIntersection = 4,  ///< the offset elements do not meet
    DPE_ShortElement = 8,            ///< a nearly straight joint beside an element of less than 10 mm
};

/// A place on a reference line.
class GtkDesignPointC {
public:
    double m_dChainage = 0.0;
    TYPE_DesignPointT m_eType = DPT_Invalid;
    TYPE_DesignPointT m_eVerticalType = DPT_Undefined;
    TYPE_DesignPointErrorT m_eError = DPE_None;
    GMP::Point3DC m_oGmpPoint;
    /// Of the line or one of its extensions, as long as neither is changed.
    const GMP::SegmentC* m_poSegment = nullptr;
    unsigned m_nSegmentIndex = 0;
    double m_dSegmentStartChainage = 0.0;
};

}  // namespace GTK
