/*
 * Turns the function keys into measurement programs and keeps their labels and the averaging
 * dialog in step with the measurement state. Each key handler asks the measurement for its state,
 * then stops what runs or passes a list of steps to Run. ShowKeys and ShowMean go the other way,
 * from a state to the screen. AddMeanDialog has to come before ShowMean, which looks the dialog up
 * by its ID.
 */
#include "TBL_PointKeys.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_BaseDialog.h"
#include "GUI_Controller.h"
#include "GUI_Message.h"
#include "TBL_MeasProgram.h"
#include "TBL_Measurement.h"
#include "TBL_TelescopeControllers.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_Sensor.h"

namespace TBL {

void PointKeysC::AddMeanDialog()
{
    VERIFY(m_screen.AddDialog(DLG_DistAvg, new DistAvgDlgC(m_measurement.GetSurveyModel())));
}

void PointKeysC::ShowKeys(int state)
{
    // Both go first because no busy state sets both again: averaging leaves F3 without a label,
    // the other busy states leave F2.
    m_screen.RemoveKey(GUI::F2);
    m_screen.RemoveKey(GUI::F3);
    if (state == MeasurementC::MS_Ready) {
        m_screen.SetKey(GUI::F1, StringC(0, HT_MeasureOptic));
        m_screen.SetKey(GUI::F2, StringC(0, HT_Distance));
        m_screen.SetKey(GUI::F3, StringC(0, HT_Store));
    } else {
        m_screen.SetKey(GUI::F1, StringC(0, HT_Stop));
        if (state == MeasurementC::MS_Averaging) {
            m_screen.SetKey(GUI::F2, StringC(0, HT_Clear));
        } else {
            m_screen.SetKey(GUI::F3, StringC(0, HT_Store));
        }
    }
}

void PointKeysC::ShowMean(int state)
{
    const bool isShown = m_screen.GetActiveDialogID() == DLG_DistAvg;
    if (state == MeasurementC::MS_Averaging && !isShown) {
        m_screen.SetActiveDialog(DLG_DistAvg);
    } else if (state != MeasurementC::MS_Averaging && isShown) {
        m_screen.GetDialog(DLG_DistAvg)->Close(EC_KEY_CONT);
    }
}

void PointKeysC::Run(std::initializer_list<int> steps)
{
    MeasProgramC program;
    for (const int step : steps) {
        program.Append(step);
    }
    m_measurement.RunProgram(program, 0.0, 0.0, true);
}

/// In face II the key turns a motorised telescope over, and the next press measures.
bool PointKeysC::CheckFace()
{
    if (m_measurement.CanMeasure(SDI::OPTMeasDataC::FK_Face1)) {
        return true;
    }
    TPI::Sensor()->ResetDist();  // "Store" would give the next point the place of the one before
    if (TPI::Sensor()->IsDeviceAvailable(TPI::InstrumentInfoC::DC_Motorised)) {
        GUI::ShowInfoText(StringC(0, HT_TurnsToFaceOne));
        Run({MeasProgramC::MP_ChangeFace});
    } else {
        GUI::ShowInfoText(StringC(0, HT_FaceOneOnly));
    }
    // False even when the turn has been started, so the caller's own Run does not follow in the
    // same press.
    return false;
}

void PointKeysC::OnF1Pressed()
{
    // Averaging has to be tested first, or the branch for states other than Ready would stop it
    // instead of ending it. CheckFace comes last because it acts: it may reset the distance and
    // turn the telescope, which must not happen on hold.
    if (m_measurement.GetMeasState() == MeasurementC::MS_Averaging) {
        m_measurement.EndAveraging();
    } else if (m_measurement.GetMeasState() != MeasurementC::MS_Ready) {
        m_measurement.StopMeasurement();
    } else if (!m_measurement.IsOnHold() && m_measurement.MayMeasure() && CheckFace()) {
        Run({MeasProgramC::MP_Measure, MeasProgramC::MP_Store});
    }
}

void PointKeysC::OnF2Pressed()
{
    if (m_measurement.GetMeasState() == MeasurementC::MS_Averaging) {
        m_measurement.StopMeasurement();
        TPI::Sensor()->ResetDist();
    } else if (m_measurement.GetMeasState() == MeasurementC::MS_Ready && !m_measurement.IsOnHold() &&
               m_measurement.MayMeasure() && CheckFace()) {
        Run({MeasProgramC::MP_Measure});
    }
}

void PointKeysC::OnF3Pressed()
{
    if (m_measurement.GetMeasState() == MeasurementC::MS_Measuring) {
        m_measurement.StopMeasurement();  // the last distance stays
    }
    if (!m_measurement.IsOnHold() && m_measurement.MayMeasure()) {
        Run({MeasProgramC::MP_Store});
    }
}

void PointKeysC::OnActiveDialogClosed(int id)
{
    // ShowMean closes this dialog too, but after the state has left averaging; the test keeps that
    // from stopping anything.
    if (id == DLG_DistAvg && m_measurement.GetMeasState() == MeasurementC::MS_Averaging) {
        m_measurement.StopMeasurement();
    }
}

}  // namespace TBL
