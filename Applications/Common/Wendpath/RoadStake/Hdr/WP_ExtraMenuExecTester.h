#pragma once

#include "ABL_DefaultExecuteTester.h"

namespace WP {

/// Tools of the stake screen.
enum ExtraCommandT {
    EXC_HeightFromDtm = 5001,
    EXC_ManualSlope = 5002,
    EXC_CurrentSlope = 5003,
    EXC_ResetSlope = 5004,
    EXC_SurfaceReferencePeg = 5005,
    EXC_ReferencePeg = 5006,
    EXC_StakePoint = 5007,
    EXC_ApplyCurrentChainage = 5008,
    EXC_RestartSearch = 5009,
    EXC_ShiftReferenceLine = 5010,
    EXC_LayerInformation = 5011,
    EXC_BoxBase = 5012,
    EXC_CurrentAngle = 5013,
    EXC_StakeIntersection = 5014,
    EXC_AlignmentInformation = 5015,
    EXC_PositionOnly = 5016,
    EXC_ResetBacksight = 5017,
    EXC_RailInformation = 5091,
};

/// Whether such a tool can run now; its id is the command's.
class ExtraMenuExecTesterC : public ABL::DefaultExecuteTesterC {
public:
    bool CanExecute() const override;
};

}  // namespace WP
