/*
 * Holds the state of one plumbing job at a time: the survey model, the configuration, the
 * reference point and the last deviation from it. SetReference clears the result,
 * CalculateDeviation fills it from the survey model's current measurement and position, and the
 * tolerance check then reads it. The log row and the line sent to the interface port are both
 * built by GetRow, so they carry the same columns.
 */
#include "PBR_Models.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "GMAT_Angle.h"
#include "TBL_InterfaceOutput.h"
#include "TPI_Calibration.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_MeasData.h"

namespace PBR {

AppModel::AppModel()
{
    m_survey.SetModel(new TBL::SurveyModelC);
    GetSurveyModel()->SetTarget(TBL::SurveyModelC::TG_Prism);
}

AppModel::~AppModel() = default;

void AppModel::SetConfigModel(AppConfigModel* model)
{
    VERIFY(model != nullptr);
    m_config.SetModel(model);
}

void AppModel::SetReference(const StringC& id, const SDI::PositionC& position)
{
    m_strReferenceId = id;
    m_referencePosition = position;
    // The old deviation belongs to the old reference; left in place, it could be checked or stored
    // against the new one.
    m_result.Reset();
}

void AppModel::CalculateDeviation(int faceKind)
{
    TBL::SurveyModelC& survey = *GetSurveyModel();
    m_result = PrismCalcResult(survey.GetCurrentMeasurement(), survey.GetCurrentPosition(), m_referencePosition);
    // Zero keeps the face that came with the measurement. The mean of two faces passes FK_Mean,
    // and StoreOrChangeFace reads that later to tell a mean from a single face.
    if (faceKind != 0) {
        m_result.m_angles.SetFaceKind(faceKind);
    }
    const auto log = [](const char* format, double a, double b, double c) {
        API::Log("PBR_Plumbright", 4, format, a, b, c);
    };
    log("Result pos: (%.3f ; %.3f ; %.3f)", m_result.m_position.GetEasting(), m_result.m_position.GetNorthing(),
        m_result.m_position.GetHeight());
    log("    deltas: (%.3f ; %.3f ; %.3f)", m_result.m_dX, m_result.m_dY, m_result.m_dZ);
    API::Log("PBR_Plumbright", 4, "    angles: hz: %.4f vt: %.4f",
             GMAT::FromRadians(m_result.m_angles.GetHz(), GMAT::AU_Gon),
             GMAT::FromRadians(m_result.m_angles.GetV(), GMAT::AU_Gon));
}

bool AppModel::IsCalculationMeasValid() const
{
    VERIFY(HasResult());
    // A difference equal to the tolerance is already out: with 0.010 allowed, 0.009 passes and
    // 0.010 does not. With the check switched off the difference is not looked at.
    return !GetSettings().m_bToleranceCheck || m_result.GetHorizontalDifference() < GetSettings().m_dTolerance;
}

StringC AppModel::GetRow(const PrismCalcResult& result) const
{
    TPI::CalibrationC calibration;
    calibration.Get();
    return FormatRow(GetSurveyModel()->GetSetup().GetStationId(), GetSurveyModel()->GetPointId(), result,
                     calibration.GetTiltingAxis());
}

void AppModel::SendResult(const PrismCalcResult& result) const
{
    const std::string row = GetRow(result).ToCodePage() + "\n";
    TBL::InterfaceOutputC::Send(static_cast<unsigned char>(GetSettings().m_uPort), row.c_str(),
                                static_cast<int>(row.size()));
}

}  // namespace PBR
