/*
 * Screens that show or change the state of the total station and the grid of its job. The joystick
 * and level screens share LiveControllerC, which fetches each running measurement and leaves it to
 * the derived class which two values to show. Atmosphere and scale read the instrument's
 * correction on opening, change and activate it on F1 and then write it to the measurement job.
 * They stay open when an input is invalid or the instrument does not accept the values. The
 * factories at the end make the controllers known under their host screen numbers.
 */
#include "ABL_AppSystemInfo.h"
#include "ABL_ControllerFactory.h"
#include "ABL_CreateController.h"
#include "ABL_CreateCtrl.h"
#include "ABL_ReportDbError.h"
#include "API_HostTexts.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Controller.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbJob.h"
#include "ODM_DbOPTCorrection.h"
#include "ODM_DbTransformationSet.h"
#include "TBL_StationSetup.h"
#include "TPI_Correction.h"
#include "TPI_RunningAngles.h"

namespace TBL {
namespace {

enum LineT { LI_First = 1, LI_Second = 2 };

/// For the measurements to come; the newest record of the job is the one to which they refer.
void StoreCorrection(const TPI::CorrectionC& correction)
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    // Without a job there is nothing to write, and the correction still holds on the instrument. A
    // database error is reported but does not take the correction back.
    if (job != nullptr) {
        try {
            ODM::DbOPTCorrectionC::Create(job, correction);
        } catch (const ODM::DbErrorC& error) {
            ABL::ReportDbError(error);
        }
    }
}

// Returns the value control inside the new line. The dialog holds the line, so callers may use the
// pointer as long as the dialog exists. With typed false the line only displays and cannot get the
// focus.
GUI::EditValueCtrlC* AddLine(GUI::DialogC& dialog, int id, int label, int kind, bool typed)
{
    auto* const line = new GUI::ComboLineCtrlC(id, StringC(0, label), kind);
    dialog.AddCtrl(line);
    line->SetCtrlState(typed ? GUI::CS_ReadWrite : GUI::CS_FocusUnable);
    return line->GetValueInputCtrl();
}

/// Shows the present angles or tilt while it is open.
class LiveControllerC : public GUI::ControllerC {
public:
    LiveControllerC(int title, int first, int second, int kind) : m_observer([this](int handle, int) { Show(handle); })
    {
        auto* const dialog = new GUI::StandardDialogC(StringC(0, title));
        m_pFirst = AddLine(*dialog, LI_First, first, kind, false);
        m_pSecond = AddLine(*dialog, LI_Second, second, kind, false);
        m_pFirst->SetAnswer();  // read with both hands at the instrument
        m_pSecond->SetAnswer();
        AddDialog(1, dialog, true);
        SetKey(F1, StringC(0, HT_Continue));
    }
    void OnControllerActivated() override
    {
        // Attached before the angles start, so that the first measurement is shown; closing goes
        // the same way and detaches before it stops them.
        m_observer.Attach(TPI::Sensor()->GetMeasSubject(1));
        m_angles.Start();
    }
    void OnControllerClosed(int) override
    {
        m_observer.Detach();
        m_angles.Stop();
    }
    void OnF1Pressed() override { Close(EC_KEY_CONT); }

protected:
    // First and second belong to the upper and lower line, in the order of the labels given to the
    // constructor.
    virtual std::pair<double, double> GetValues(const SDI::OPTMeasDataC& measurement) const = 0;

private:
    void Show(int handle)
    {
        SDI::OPTMeasDataC measurement;
        // The event carries only a handle. When its measurement can no longer be fetched, the
        // lines keep their last values.
        if (TPI::Sensor()->GetMeasurementRunning(static_cast<unsigned short>(handle), measurement)) {
            const auto [first, second] = GetValues(measurement);
            m_pFirst->SetValue(first);
            m_pSecond->SetValue(second);
        }
    }

    GUI::EditValueCtrlC* m_pFirst;
    GUI::EditValueCtrlC* m_pSecond;
    TPI::RunningAnglesC m_angles;
    // Declared last and so destroyed first: no event can reach Show while the other members are
    // being destroyed.
    OBS::ObserverC m_observer;
};

/// Turns the telescope step by step.
class JoystickControllerC : public LiveControllerC {
public:
    JoystickControllerC() : LiveControllerC(HT_Telescope, HT_HzAngle, HT_ZenithAngle, GUI::IC_AngleV)
    {
        SetKey(F2, L"\u2190");
        SetKey(F3, L"\u2192");
        SetKey(F4, L"\u2191");
        SetKey(F5, L"\u2193");
    }
    void OnF2Pressed() override { Turn(-STEP, 0.0); }
    void OnF3Pressed() override { Turn(STEP, 0.0); }
    void OnF4Pressed() override { Turn(0.0, -STEP); }
    void OnF5Pressed() override { Turn(0.0, STEP); }

protected:
    std::pair<double, double> GetValues(const SDI::OPTMeasDataC& measurement) const override
    {
        return {measurement.GetHz(), measurement.GetV()};
    }

private:
    // About 0.57 degrees or 0.64 gon for each key press.
    static constexpr double STEP = 0.01;  ///< radians

    // One step from where the telescope points now, not from where an earlier step was to end. The
    // present face is passed on, so that a step does not ask for the other one. Without angles
    // nothing turns.
    static void Turn(double hz, double v)
    {
        SDI::OPTMeasDataC angles;
        if (TPI::Sensor()->GetAngles(angles)) {
            TPI::Sensor()->Turn(angles.GetHz() + hz, angles.GetV() + v, TPI::Sensor()->GetFace());
        }
    }
};

// The live screen for the two inclinations, across on the first line and along on the second.
class LevelControllerC : public LiveControllerC {
public:
    LevelControllerC() : LiveControllerC(HT_Level, HT_TiltAcross, HT_TiltAlong, GUI::IC_Angle) {}

protected:
    std::pair<double, double> GetValues(const SDI::OPTMeasDataC& measurement) const override
    {
        return {measurement.GetCrossInclination(), measurement.GetLengthInclination()};
    }
};

/// Temperature and pressure, and what they do to distances.
class AtmosphereControllerC : public GUI::ControllerC {
public:
    AtmosphereControllerC()
    {
        auto* const dialog = new GUI::StandardDialogC(StringC(0, HT_Atmosphere));
        m_pTemperature = AddLine(*dialog, LI_First, HT_Temperature, GUI::IC_Float, true);
        m_pTemperature->SetUnitText(L"°C");
        m_pTemperature->SetRange(-60.0, 80.0);
        m_pPressure = AddLine(*dialog, LI_Second, HT_AirPressure, GUI::IC_Float, true);
        m_pPressure->SetUnitText(L"mbar");
        m_pPressure->SetRange(400.0, 1200.0);
        AddDialog(1, dialog, true);
        SetKey(F1, StringC(0, HT_Continue));
    }
    void OnControllerActivated() override
    {
        // The whole correction is read, so that F1 changes its atmospheric values and hands back
        // the rest as it was.
        if (!IsReturning() && m_correction.Get()) {
            // A pressure of 0 counts as not set. The screen then proposes 12 °C and 1013.25 mbar,
            // for which the formula below gives 0 ppm.
            const bool isSet = m_correction.GetPressure() > 0.0;
            m_pTemperature->SetValue(isSet ? m_correction.GetDryTemperature() : 12.0);
            m_pPressure->SetValue(isSet ? m_correction.GetPressure() : STANDARD_PRESSURE);
        }
    }
    void OnF1Pressed() override
    {
        if (!GUI::CheckInputs(*GetDialog(1))) {
            return;
        }
        const double temperature = m_pTemperature->GetValueStd();
        const double pressure = m_pPressure->GetValueStd();
        // The air's refractive index against that of the standard air for which the instrument is made.
        constexpr double refractivity = 294.0, zero = 273.15, standardTemperature = zero + 12.0;
        // Refractivity goes with pressure over absolute temperature; 294 ppm applies at 273.15 K
        // and 1013.25 mbar. At 20 °C and 1013.25 mbar the bracket is 3.5534 - 3.4564 = 0.0970, and
        // times 79.256 that makes about 7.7 ppm, or 7.7 mm on a kilometre. Warmer or thinner air
        // than the standard gives a positive value, colder or denser air a negative one.
        const double ppm = refractivity * zero / STANDARD_PRESSURE *
                           (STANDARD_PRESSURE / standardTemperature - pressure / (zero + temperature));
        m_correction.SetDryTemperature(temperature);
        m_correction.SetPressure(pressure);
        // The qualified name picks the base's SetPpm, which takes the kind of ppm as well as its
        // value.
        m_correction.SDI::OPTCorrectionC::SetPpm(SDI::OPTCorrectionC::PPM_Atmosphere, ppm);
        // The instrument comes first: a correction that it did not accept must not become the
        // job's newest, to which measurements refer.
        if (m_correction.Activate()) {
            StoreCorrection(m_correction);
            Close(EC_KEY_CONT);
        }
    }

private:
    static constexpr double STANDARD_PRESSURE = 1013.25;

    TPI::CorrectionC m_correction;
    GUI::EditValueCtrlC* m_pTemperature;
    GUI::EditValueCtrlC* m_pPressure;
};

// Treats the scale as one number: shows the sum of the instrument's ppm parts and on F1 hands over
// a single value.
class ScaleControllerC : public GUI::ControllerC {
public:
    ScaleControllerC()
    {
        auto* const dialog = new GUI::StandardDialogC(StringC(0, HT_Scale));
        m_pPpm = AddLine(*dialog, LI_First, HT_NewPpm, GUI::IC_Ppm, true);
        // The line works with plain ratios, so 0.01 stands for 10000 ppm.
        m_pPpm->SetRange(-0.01, 0.01);
        AddDialog(1, dialog, true);
        SetKey(F1, StringC(0, HT_Continue));
    }
    void OnControllerActivated() override
    {
        if (!IsReturning() && m_correction.Get()) {
            // Parts of 8, 0 and -400 ppm add up to -392 and go into the line as -0.000392. F1
            // multiplies by 1e6 to get back to ppm.
            m_pPpm->SetValue((m_correction.GetPpm(0) + m_correction.GetPpm(1) + m_correction.GetPpm(2)) * 1e-6);
        }
    }
    void OnF1Pressed() override
    {
        if (!GUI::CheckInputs(*GetDialog(1))) {
            return;
        }
        m_correction.SetPpm(static_cast<float>(m_pPpm->GetValueStd() * 1e6));
        if (m_correction.Activate()) {
            StoreCorrection(m_correction);
            Close(EC_KEY_CONT);
        }
    }

private:
    TPI::CorrectionC m_correction;
    GUI::EditValueCtrlC* m_pPpm;
};

/// Of the measurement job. The total station is set up in its grid.
class SystemControllerC : public GUI::ControllerC {
public:
    SystemControllerC() { SetTitle(StringC(0, HT_CoordinateSystem)); }

    void OnInitController() override
    {
        SetKey(F1, StringC(0, HT_Continue));
        auto* const page = new GUI::StandardDialogC;
        // The cast is unchecked and relies on the factory giving a combo line for this type.
        m_pSystems = static_cast<GUI::ComboLineCtrlC*>(ABL::CreateCtrl(ABL::SMC_TYP_CoordinateSystem));
        page->AddCtrl(m_pSystems);
        AddDialog(1, page, true);
    }

    void OnF1Pressed() override
    {
        ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
        const GUI::ComboBoxCtrlC& chosen = *m_pSystems->GetComboBoxInputCtrl();
        const auto id = static_cast<unsigned>(chosen.GetSelectedId());
        // Choosing the present system again just closes the screen. It must not reach
        // UseCoordinateSystem, which would drop station and scale for nothing. For another system
        // the user is asked first, and the screen stays open when he declines or nothing was
        // stored.
        if (id == job->GetJob()->GetCoordinateSystem().GetUniqueId() ||
            (GUI::Ask(HT_ConfirmSystem,
                      GUI::FormatText(0, HT_ConfirmSystem, chosen.GetSelectedStr(), job->GetJobName())) &&
             UseCoordinateSystem(job, ODM::DbTransformationSetExtentC(job).Find(id)))) {
            Close(EC_KEY_CONT);
        }
    }

private:
    GUI::ComboLineCtrlC* m_pSystems = nullptr;  ///< held by the page
};

// Nothing refers to these objects by name; they are there for what their construction does, and
// each ties one controller class to one screen number.
ABL::ControllerFactoryC<SystemControllerC, ABL::HS_CoordinateSystem> coordinateSystem;
ABL::ControllerFactoryC<JoystickControllerC, ABL::HS_Joystick> joystick;
ABL::ControllerFactoryC<LevelControllerC, ABL::HS_Level> level;
ABL::ControllerFactoryC<AtmosphereControllerC, ABL::HS_Atmosphere> atmosphere;
ABL::ControllerFactoryC<ScaleControllerC, ABL::HS_Scale> scale;

}  // namespace
}  // namespace TBL
