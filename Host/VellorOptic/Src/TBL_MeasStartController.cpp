#include "TBL_MeasStartController.h"

#include "ABL_AppSystemInfo.h"
#include "API_HostTexts.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbOPTCorrection.h"
#include "ODM_StoreWhole.h"
#include "TBL_Instrument.h"
#include "TBL_Measurement.h"
#include "TBL_StationSetup.h"
#include "TPI_Correction.h"
#include "TPI_Sensor.h"

#include <algorithm>
#include <cmath>

namespace TBL {
namespace {

int Ask(int number, const StringC& text)
{
    constexpr int patience = 60;
    return GUI::ShowMessageBox(GUI::MessageDialogC::MT_Question, number, text, 0, patience);
}

bool Confirm(int number, const StringC& text)
{
    return Ask(number, text) == GUI::MessageDialogC::MBR_Yes;
}

/// Where nobody may be there to answer, the job's own scale comes into force.
void TakeJobScale()
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    if (job == nullptr) {
        return;
    }
    const auto newest = ODM::DbOPTCorrectionExtentC(job).Query(nullptr, ODM::DbSortCriterionC(1));
    TPI::CorrectionC inForce = TPI::Sensor()->GetCorrection();
    if (!newest.IsAtEnd() && newest.Get()->GetCorrection().GetPpm() != inForce.GetPpm()) {
        inForce.SetPpm(static_cast<float>(newest.Get()->GetCorrection().GetPpm()));
        inForce.GiveBack();
    }
}

}  // namespace

bool ConfirmStation()
{
    TPI::InstrumentSetupC setup = TPI::Sensor()->GetSetup();
    if (setup.GetSetupStatus() == SDI::OPTSetupDataC::ISS_NullState) {
        return Confirm(HT_ConfirmNoStation, StringC(0, HT_ConfirmNoStation));
    }
    const StringC job = ABL::AppSystemInfoC::Instance()->GetJobName(ABL::AppSystemInfoC::JM_MeasJob);
    std::vector<StringC> jobs = setup.GetJobs();
    if (!jobs.empty() && std::ranges::find(jobs, job) == jobs.end()) {
        // One station may serve two jobs, but mostly it was forgotten, and the points would lie kilometres away.
        const StringC text = GUI::FormatText(0, HT_ConfirmOtherStation, setup.GetStationId(), jobs.front());
        if (!Confirm(HT_ConfirmOtherStation, text)) {
            return false;
        }
        jobs.push_back(job);
        setup.SetJobs(jobs);
        setup.GiveBack();
    }
    ConfirmScale();
    return true;
}

void ConfirmScale()
{
    constexpr double sameFigure = 0.05;  // ppm

    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    if (job == nullptr) {
        return;
    }
    TPI::CorrectionC inForce = TPI::Sensor()->GetCorrection();
    const auto newest = ODM::DbOPTCorrectionExtentC(job).Query(nullptr, ODM::DbSortCriterionC(1));
    const bool isNew = newest.IsAtEnd();
    const double own = isNew ? 0.0 : newest.Get()->GetCorrection().GetPpm();
    if (std::abs(inForce.GetPpm() - own) < sameFigure) {
        return;
    }
    const StringC present = GUI::FormatNumber(inForce.GetPpm(), 1);
    const int answer =
        isNew ? Ask(HT_ConfirmScale,
                    GUI::FormatText(0, HT_ConfirmScale, TPI::Sensor()->GetCorrectionJob(), present, job->GetJobName()))
              : Ask(HT_ConfirmNewScale,
                    GUI::FormatText(0, HT_ConfirmNewScale, present, job->GetJobName(), GUI::FormatNumber(own, 1)));
    if (answer == GUI::MessageDialogC::MBR_No) {
        inForce.SetPpm(static_cast<float>(own));
        inForce.GiveBack();
    }
    if (answer == GUI::MessageDialogC::MBR_No || answer == GUI::MessageDialogC::MBR_Yes) {
        ODM::StoreWhole(job, [job, &inForce] { ODM::DbOPTCorrectionC::Create(job, inForce); });
    }
}

void MeasStartControllerC::OnControllerActivated()
{
    int exitCode = EC_KEY_CONT;
    if (!IsAvailable()) {
        CheckInstrument(true);  // which says so
    }
    if ((m_uFlags & MSF_SetupReminder) == 0) {
        TakeJobScale();
    } else if (!ConfirmStation()) {
        exitCode = EC_KEY_ESC;
        if (GUI::AppBaseC* const screen = GetParent()) {
            screen->AddGuardController(0, new MeasStartControllerC(m_uFlags));  // it may be kept for the next time
        }
    }
    Close(exitCode);
}

}  // namespace TBL
