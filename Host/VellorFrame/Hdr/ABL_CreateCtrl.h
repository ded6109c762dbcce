#pragma once

#include "API_Export.h"

namespace GUI {
class BaseCtrlC;
class ModelC;
}  // namespace GUI

namespace ABL {

/// The host's lines. Stored masks have these numbers: the first two are empty lines there.
enum SurveyMaskCtrlT {
    SMC_TYP_UnusedLine = 0,
    SMC_TYP_Separator = 1,
    SMC_TYP_MeasurementJob = 65,
    SMC_TYP_CoordinateSystem = 70,
    SMC_TYP_PointCode = 147,
    SMC_TYP_PointId = 150,

    // Of the receiver, for the model of a GNSS survey.
    SMC_TYP_Quality3D = 154,
    SMC_TYP_AntennaHeight = 240,
    SMC_TYP_Position = 245,

    // Of the total station, for its survey model.
    SMC_TYP_Easting = 305,
    SMC_TYP_Height = 308,
    SMC_TYP_HeightDifference = 309,
    SMC_TYP_HorizontalDistance = 310,
    SMC_TYP_HzAngle = 311,
    SMC_TYP_Northing = 312,
    SMC_TYP_ReflectorHeight = 321,
    SMC_TYP_SlopeDistance = 323,
    SMC_TYP_ZenithAngle = 329,
    SMC_TYP_Reflector = 388,
};

/// A ready-made line that shows a value of the model, follows it by itself and writes input back into it. The line
/// holds the model. It is the caller's until a dialog takes it; null when unknown or when the model does not fit.
VELLOR_EXPORT GUI::BaseCtrlC* CreateCtrl(int kind, GUI::ModelC* model = nullptr, int applicationId = 0);

/// Text token of the value; 65535 when no such line exists.
VELLOR_EXPORT int GetCtrlToken(int kind, int applicationId = 0);

/// False, and reported, for a kind that is taken.
VELLOR_EXPORT bool RegisterCtrl(int kind, GUI::BaseCtrlC* (*make)(GUI::ModelC*), int token);

}  // namespace ABL
