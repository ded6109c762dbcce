/*
 * Static helpers for the screens: they find the office program, change which of the two programs
 * is in front, start functions of the host and convert times. They keep no state of their own; the
 * office program's window and connection are reached through the model's communicator and its
 * DriverTasC.
 */
#include "QRT_Utils.h"

#include "ABL_CommandRegistry.h"
#include "ABL_RunningApplications.h"
#include "GMAT_DateTime.h"
#include "GUI_Message.h"
#include "IO_Path.h"
#include "OS_System.h"
#include "QRT_Communicator.h"
#include "QRT_DriverTas.h"
#include "QRT_Model.h"
#include "QRT_Texts.h"

#include <cmath>

namespace QRT {

bool UtilsC::GetOfficeProgramPath(StringC& path)
{
    if (OS::GetProgramPath(L"QUARR-FELD.EXE", path)) {
        return true;
    }
    path = IO::Path::Combine(L"C:\\", L"QUARR-Feld\\Feld.exe");
    return false;
}

void UtilsC::ShowFieldApplication(QuarrantModelC& model)
{
    model.GetCommunicator().GetDriverTas().MinimizeQuarrant();
}

bool UtilsC::ActivateQuarrantApp(QuarrantModelC& model)
{
    DriverTasC& office = model.GetCommunicator().GetDriverTas();
    if (office.IsConnected()) {
        model.RefreshLaserPointerState(true);
        if (office.IsAnswering()) {
            office.MaximizeQuarrant();
            if (model.m_isSurveying() && !office.HasProject()) {  // it was started again
                GUI::ShowInfoText(StringC(APP_ID, I_QRT_PROJECT_AWAY));
            }
            return true;
        }
    }
    GUI::Tell(8002, StringC(APP_ID, M_QRT_QUARR_FELD_SERVER_INACTIVE), GUI::MessageDialogC::MT_Error);
    return false;
}

bool UtilsC::ExecuteFunction(int id)
{
    // The check comes first, so a function that still runs is not started a second time.
    return !ABL::RunningApplicationsC::Get().IsRunning(id) && ABL::CommandRegistryC::Instance()->Execute(id);
}

double UtilsC::GpsTimeToMjd(int week, unsigned milliseconds)
{
    // Week 2300 with 43200000 milliseconds gives 16100 + 44244 + 0.5 = 60344.5.
    constexpr double epoch = 44244.0;  // 6 January 1980
    constexpr double millisecondsOfDay = 86400000.0;
    return week * 7.0 + epoch + milliseconds / millisecondsOfDay;
}

StringC UtilsC::FormatIsoTime(double dateTime)
{
    constexpr double secondsOfDay = 86400.0;
    long year = 0, month = 0, day = 0, hour = 0, minute = 0;
    double second = 0.0;
    // To whole seconds, and then into the middle of one: as a fraction of a day many come a hair too early.
    constexpr double middle = 0.5;
    // A quarter of a day is 21600 seconds; with the half added it splits into 06:00:00.5, and the
    // cast below cuts that to 06:00:00. A value that came out at 05:59:59.9999 would lose a whole
    // second.
    GMAT::SplitDateTime((std::round(dateTime * secondsOfDay) + middle) / secondsOfDay, year, month, day, hour, minute,
                        second);
    StringC text;
    text.Format(L"%04ld-%02ld-%02ldT%02ld:%02ld:%02ldZ", year, month, day, hour, minute, static_cast<long>(second));
    return text;
}

}  // namespace QRT
