/*
 * Makes sure before measuring that the station and the scale in the sensor suit the measurement
 * job. The controller runs when a survey screen opens: with MSF_SetupReminder it has the user
 * confirm, and without it silently takes over the scale of the job. ConfirmStation asks about a
 * missing, doubtful or foreign station and then calls ConfirmScale. Confirmed answers are put in
 * force in the sensor or recorded in the job, so that the same question does not come back.
 * UseCoordinateSystem gives a job another system and resets station and scale to match.
 */
#include "TBL_MeasStartController.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_CoordinateSystem.h"
#include "ABL_PointMean.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CVT_CoordinateSystem.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbJob.h"
#include "ODM_DbOPTCorrection.h"
#include "ODM_DbTransformationSet.h"
#include "ODM_StoreWhole.h"
#include "TBL_Instrument.h"
#include "TBL_Measurement.h"
#include "TBL_StationSetup.h"
#include "TPI_Correction.h"
#include "TPI_Sensor.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace TBL {
namespace {

int Ask(int number, const StringC& text, int answers = 0)
{
    constexpr int patience = 60;
    return GUI::ShowMessageBox(GUI::MessageDialogC::MT_Question, number, text, answers, patience);
}

// Only MBR_Yes counts, and every other answer is taken as a refusal.
bool Confirm(int number, const StringC& text)
{
    return Ask(number, text) == GUI::MessageDialogC::MBR_Yes;
}

/// Of the newest correction record; none in a job that nobody has measured into.
std::optional<double> FindScale(ODM::DbDatabaseC* job)
{
    try {
        const auto newest = ODM::DbOPTCorrectionExtentC(job).Query(nullptr, ODM::NEWEST_FIRST);
        // No record and a database error both come out as no value. ConfirmScale then reckons with
        // 0.0, while TakeOwnScale leaves the scale alone.
        return newest.IsAtEnd() ? std::nullopt : std::optional(newest.Get()->GetCorrection().GetPpm());
    } catch (const ODM::DbErrorC& error) {  // the card is out
        API::Log(nullptr, 6, "Looking for the scale: %s", error.what());
        return std::nullopt;
    }
}

bool IsInForce(double scale)
{
    constexpr double sameFigure = 0.05;  // ppm
    // With 12.30 in the job, 12.34 in the sensor differs by 0.04 and passes as the same; 12.36
    // differs by 0.06 and does not.
    return std::abs(TPI::Sensor()->GetCorrection().GetPpm() - scale) < sameFigure;
}

void PutInForce(double scale)
{
    // Starts from the correction in force, so that its other values are kept and only the scale
    // changes.
    TPI::CorrectionC correction = TPI::Sensor()->GetCorrection();
    correction.SetPpm(static_cast<float>(scale));
    correction.PutInForce();
}

}  // namespace

// The questions come in a fixed order, and the first refusal ends the check with false. Only the
// scale has no say in the result: whatever is answered there, the station is confirmed.
bool ConfirmStation()
{
    TPI::InstrumentSetupC setup = TPI::Sensor()->GetSetup();
    const bool isStation = setup.GetSetupStatus() != SDI::OPTSetupDataC::ISS_NullState;
    // A yes is not noted here; MeasurementC::MayMeasure remembers it, other callers are asked
    // again.
    if (!isStation && !Confirm(HT_ConfirmNoStation, StringC(0, HT_ConfirmNoStation))) {
        return false;
    }
    const StringC job = ABL::AppSystemInfoC::Instance()->GetJobName(ABL::AppSystemInfoC::JM_MeasJob);
    if (isStation && setup.IsInDoubt()) {
        using enum GUI::MessageDialogC::MessageBoxResultT;
        const int answer = Ask(HT_ConfirmSamePlace, GUI::FormatText(0, HT_ConfirmSamePlace, setup.GetStationId()),
                               MBR_Yes | MBR_No | MBR_Cancel);
        if (answer == MBR_No) {
            TPI::InstrumentSetupC().PutInForce();  // or he would be asked the same again at each key
        }
        // Cancel leaves the setup in doubt, so the question comes again next time; No has just
        // replaced the setup. Neither lets the measurement start.
        if (answer != MBR_Yes) {
            return false;
        }
        setup.EndDoubt();
        setup.PutInForce();
    }
    std::vector<StringC> jobs = setup.GetJobs();
    // A setup that names no job raises no question, because there is nothing to compare with.
    if (isStation && !jobs.empty() && std::ranges::find(jobs, job) == jobs.end()) {
        // One station may serve two jobs, but mostly it was forgotten, and the points would lie kilometres away.
        const StringC text = GUI::FormatText(0, HT_ConfirmOtherStation, setup.GetStationId(), jobs.front());
        if (!Confirm(HT_ConfirmOtherStation, text)) {
            return false;
        }
        // The job joins the list instead of replacing it, so the user can go back to the first job
        // without being asked.
        jobs.push_back(job);
        setup.SetJobs(jobs);
        setup.PutInForce();
    }
    ConfirmScale();
    return true;
}

void ConfirmScale()
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    if (job == nullptr) {
        return;
    }
    const std::optional<double> own = FindScale(job);
    // A job without a record counts as having scale 0. If the sensor is at 0 too, nothing is asked
    // and nothing is recorded.
    if (IsInForce(own.value_or(0.0))) {
        return;
    }
    const StringC present = GUI::FormatNumber(TPI::Sensor()->GetCorrection().GetPpm(), 1);
    const StringC from = TPI::Sensor()->GetCorrectionJob();  // empty when an earlier version has put it in force
    // Where the job has a scale of its own, or the origin of the present one is unknown, the
    // question sets the two figures side by side. Otherwise it names the job that the present
    // scale comes from.
    const int answer =
        own || from.IsEmpty()
            ? Ask(HT_ConfirmNewScale, GUI::FormatText(0, HT_ConfirmNewScale, present, job->GetJobName(),
                                                      GUI::FormatNumber(own.value_or(0.0), 1)))
            : Ask(HT_ConfirmScale, GUI::FormatText(0, HT_ConfirmScale, from, present, job->GetJobName()));
    // No brings back the job's own scale, or 0 if it has none; Yes keeps the present one. Both go
    // on to record what is then in force, so the next FindScale agrees with the sensor. Any other
    // answer changes nothing.
    if (answer == GUI::MessageDialogC::MBR_No) {
        PutInForce(own.value_or(0.0));
    } else if (answer != GUI::MessageDialogC::MBR_Yes) {
        return;
    }
    // Its card may be out by now.
    if (ODM::DbDatabaseC* const asked = ABL::GetMeasurementJob(); asked != nullptr) {
        ODM::StoreWhole(asked, [asked] { ODM::DbOPTCorrectionC::Create(asked, TPI::Sensor()->GetCorrection()); });
    }
}

bool UseCoordinateSystem(ODM::DbDatabaseC* job, const ODM::DbTransformationSetC& system)
{
    TPI::CorrectionC correction = TPI::Sensor()->GetCorrection();
    // Changed in this copy only; the sensor gets it after the job has stored everything.
    correction.SetPpm(0.0F);
    const CVT::CoordinateSystemC* const active = CVT::GetActiveSystem();
    // A copy of the whole system, to be put back if the job cannot store the new one.
    const auto former = active != nullptr ? std::optional(*active) : std::nullopt;
    const bool isStored = ODM::StoreWhole(job, [&] {
        job->GetJob()->SetCoordinateSystem(system);
        // Others hear of it once it is stored, but the means have to be in it before.
        const auto set = job->GetJob()->GetCoordinateSystem();
        const auto now = set.IsNull() ? std::nullopt : std::optional(ABL::ReadCoordinateSystem(*set));
        // Has to come before the means are renewed, and is the one change in here that the
        // database cannot take back, hence the else branch below.
        CVT::SetActiveSystem(now ? &*now : nullptr);
        ABL::RenewReceiverMeans(job);
        ODM::DbOPTCorrectionC::Create(job, correction);
    });
    if (isStored) {
        TPI::InstrumentSetupC().PutInForce();
        correction.PutInForce();
    } else {
        CVT::SetActiveSystem(former ? &*former : nullptr);
    }
    return isStored;
}

// Differs from ConfirmScale for a job without a record: the scale in force then stays, even if it
// is not 0, and nothing is written to the job.
void MeasStartControllerC::TakeOwnScale()
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    if (const auto own = job == nullptr ? std::nullopt : FindScale(job); own && !IsInForce(*own)) {
        PutInForce(*own);
    }
}

void MeasStartControllerC::OnControllerActivated()
{
    int exitCode = EC_KEY_CONT;
    auto* const measurement = dynamic_cast<MeasurementC*>(GetParent());  // remembers for which station it was answered
    if (!IsAvailable()) {
        CheckInstrument(true);  // which says so
    }
    if ((m_uFlags & MSF_SetupReminder) == 0) {
        // Reached without the reminder flag, so no station question is asked and the screen opens
        // with EC_KEY_CONT.
        TakeOwnScale();
    } else if (!(measurement != nullptr ? measurement->MayMeasure() : ConfirmStation())) {
        exitCode = EC_KEY_ESC;
        if (GUI::AppBaseC* const screen = GetParent()) {
            // A new controller with the same flags, because this one closes below and the question
            // must come again when the screen is next entered.
            screen->AddGuardController(0, new MeasStartControllerC(m_uFlags));  // it may be kept for the next time
        }
    }
    Close(exitCode);
}

}  // namespace TBL
