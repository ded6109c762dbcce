#pragma once

#include "API_Export.h"

namespace GUI {
class BaseCtrlC;
class ModelC;
}  // namespace GUI

namespace ABL {

/// Kinds that are made here. The first two are empty lines in stored masks.
enum SurveyMaskCtrlT {
    SMC_TYP_UnusedLine = 0,
    SMC_TYP_Separator = 1,
    SMC_TYP_PointCode = 147,
    SMC_TYP_PointId = 150,
};

/// A ready-made line that shows a value of the model, follows it by itself and writes input back into it. The line
/// holds the model. It is the caller's until a dialog takes it; null when unknown or when the model does not fit.
VELLOR_EXPORT GUI::BaseCtrlC* CreateCtrl(int kind, GUI::ModelC* model = nullptr, int applicationId = 0);

/// Text token of the value; 65535 when no such line exists.
VELLOR_EXPORT int GetCtrlToken(int kind, int applicationId = 0);

/// False, and reported, for a kind that is taken.
VELLOR_EXPORT bool RegisterCtrl(int kind, GUI::BaseCtrlC* (*make)(GUI::ModelC*), int token);

}  // namespace ABL
