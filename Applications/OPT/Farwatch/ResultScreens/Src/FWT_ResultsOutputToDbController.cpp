/*
 * Stores the mean coordinates of the marked results as control points in a job the user selects.
 * F1 runs StorePoints, which opens the job, settles all questions in ConfirmSystem and
 * ChoosePoints, and only then writes everything in one StoreWhole call. Points that were typed in
 * or sent are kept, earlier means and measured points are replaced only with consent. The screen
 * closes once at least one point is stored.
 */
#include "FWT_ResultsOutputToDbController.h"

#include "ABL_AppConfigModel.h"
#include "ABL_AppSystemInfo.h"
#include "ABL_JobComboBox.h"
#include "ABL_JobHelper.h"
#include "ABL_PointPlace.h"
#include "ABL_ReportDbError.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_PositionResultsListIterator.h"
#include "FWT_PositionSetModel.h"
#include "FWT_ResultsModel.h"
#include "FWT_ShowMessage.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "GUIEx_ProgressDialog.h"
#include "GUIEx_ProgressManager.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_MessageDialog.h"
#include "GUI_StandardDialog.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbApplication.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbJob.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbTransformationSet.h"
#include "ODM_StoreWhole.h"
#include "SDI_Position.h"

#include <set>

namespace FWT {
namespace {

using M = ResultsModel;
using SDI::PositionC;

// Turns the averages into a local grid position with orthometric height, marked as control and as
// computed by an application. The standard deviations go in as sigmas; X is the easting and Y the
// northing, so X belongs to V_EE although V_NN comes first.
SDI::PositionC MakePosition(const PositionResults& result)
{
    enum VarianceT { V_NN = 0, V_EE = 2, V_HH = 5 };
    SDI::QualityC quality;
    quality.SetSigma(V_EE, result.StdCoords.GetX());
    quality.SetSigma(V_NN, result.StdCoords.GetY());
    quality.SetSigma(V_HH, result.StdCoords.GetZ());
    quality.SetFlags(SDI::QualityC::QF_Plan | SDI::QualityC::QF_Mixed | SDI::QualityC::QF_Height);
    PositionC position;
    position.SetCoordinateClass(PositionC::CC_Control);
    position.SetCoordinateSubClass(PositionC::CSC_PositionAndHeight);
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    position.SetCoordinateSourcePos(PositionC::CSRC_Application);
    position.SetCoordinateSourceHgt(PositionC::CSRC_Application);
    position.SetCoordinates(result.AvgCoords.ToSDI());
    position.SetQuality(quality);
    return position;
}

/// Typed or sent, so nothing that was measured moves it. Means that were stored before give way.
bool IsKnown(const ODM::DbTechnicalPointRefC& point)
{
    const ODM::DbApplicationRefC user = point->GetApplication();
    // A known point without an application counts as typed or sent. One written by StorePoint
    // carries MONITORING_RESULTS and so does not, which lets a later run replace it after asking.
    return point->GetPurpose() == ODM::DbTechnicalPointC::PU_Known &&
           (user.IsNull() || user->GetName() != ODM::DbApplicationC::MONITORING_RESULTS);
}

/// To know where it is: the mean would take its place. Rounds alone say nothing about that.
bool IsMeasured(ODM::DbDatabaseC* job, const StringC& name)
{
    // A point id alone is not enough: it may exist in the job without a measurement found for it.
    const auto id = ODM::DbAbstractPointC::Find(job, name);
    return !id.IsNull() && !ABL::FindLastMeasurement(id).IsNull();
}

// Creates the entry that marks points as monitoring results; IsKnown recognises them by its name.
// It is made once per run and shared by the points stored in it.
ODM::DbApplicationRefC StoreApplication(ODM::DbDatabaseC* job)
{
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    const auto application =
        ODM::DbApplicationC::Create(job, ODM::DbApplicationC::MONITORING_RESULTS, ODM::DbApplicationC::RK_TotalStation,
                                    ODM::DbApplicationC::AT_Farwatch);
    application->SetVersion(version.GetNumber());
    application->SetCreationTime(GMAT::Now());
    application->SetTimeStamp(GMAT::Now());
    return application;
}

void StorePoint(ODM::DbDatabaseC* job, const StringC& name, const PositionC& position,
                const ODM::DbApplicationRefC& application)
{
    // An existing control point is updated in place and gets the new application, so that there is
    // no second one of that name.
    if (const auto existing = FindControlPoint(job, name); !existing.IsNull()) {
        existing->SetPosition(position);
        existing->SetApplication(application);
        existing->SetTimeStamp(GMAT::Now());
        return;
    }
    // The name may already be in the job without a control point, for instance because it was only
    // measured. Its id is then reused.
    auto id = ODM::DbAbstractPointC::Find(job, name);
    if (id.IsNull()) {
        id = ODM::DbAbstractPointC::Create(job, name);
    }
    ODM::DbTechnicalPointC::Create(job, id, position, application);
}

StringC GetSystemName(ODM::DbDatabaseC* job)
{
    const auto system = job->GetJob()->GetCoordinateSystem();
    // No coordinate system gives an empty name, so two jobs that both lack one count as equal in
    // ConfirmSystem.
    return system.IsNull() ? StringC() : system->GetName();
}

/// The means would lie somewhere else in a job with another coordinate system.
bool ConfirmSystem(ODM::DbDatabaseC* job)
{
    constexpr unsigned number = 8018;
    // Names are compared without regard to case, and the question appears only if they differ. A
    // job without a system against a measurement job with one also asks.
    return GetSystemName(job).CompareNoCase(GetSystemName(ABL::GetMeasurementJob())) == 0 ||
           ShowMessage(GUI::MessageDialogC::MT_Question, number,
                       GUI::FormatText(AT_AppId, M_FWT_OTHER_SYSTEM, job->GetJobName())) ==
               GUI::MessageDialogC::MBR_Yes;
}

/// Whether points that exist are replaced.
class OverwriteQuestionC {
public:
    bool Ask(const StringC& name)
    {
        constexpr unsigned number = 1076;
        constexpr int seconds = 60;  // nobody may be there
        // After an answer for all, later points get the same answer without a dialog.
        if (m_forAll) {
            return *m_forAll;
        }
        auto* const question = new GUI::MessageDialogC(GUI::MessageDialogC::MT_Question, number,
                                                       GUI::FormatText(AT_AppId, M_FWT_OVERWRITE_PT, name));
        question->SetKey(GUI::F3, StringC(0, HT_AnswerReplaceAll));
        question->SetKey(GUI::F4, StringC(0, HT_Yes));
        question->SetKey(GUI::F5, StringC(0, HT_AnswerKeepAll));
        question->SetKey(GUI::F6, StringC(0, HT_No));
        question->SetAutoClose(seconds);
        question->Show();
        const int key = question->GetKey();
        // F3 and F5 settle the matter for all remaining points. A key of -1 is remembered like F5,
        // so an unanswered question keeps what exists and does not come back for every point. F4
        // and F6 hold for this one point.
        if (key == GUI::F3 || key == GUI::F5 || key == -1) {
            m_forAll = key == GUI::F3;
        }
        return key == GUI::F3 || key == GUI::F4;
    }

private:
    // Empty until an answer for all was given; then true replaces and false keeps.
    std::optional<bool> m_forAll;
};

}  // namespace

bool ResultsOutputToDbController::SetModel(GUI::ModelC* model)
{
    return VERIFY(dynamic_cast<ResultsModel*>(model) != nullptr) && GControllerC::SetModel(model);
}

const ResultsModel& ResultsOutputToDbController::GetResultsModel() const
{
    return static_cast<const ResultsModel&>(*GetModel());
}

void ResultsOutputToDbController::OnInitController()
{
    constexpr int CTL_Job = 37;
    constexpr int longestAffix = 4;
    const auto makeLine = [](int item, int label, int kind) {
        return new GUI::ComboLineCtrlC(item, StringC(AT_AppId, label), kind);
    };
    SetTitle(StringC(AT_AppId, T_FWT_STORE_PTS));
    SetUserEventHandler(new GUI::UserEventHandlerC);
    SetKey(F1, StringC(0, HT_Continue));

    auto* const dialog = new GUI::StandardDialogC;
    for (auto* const line : {makeLine(M::MI_SetNumSelectedPts, P_FWT_SELECTED_PTS_COUNT, GUI::IC_Int),
                             makeLine(M::MI_SetName, P_FWT_SET_ID, GUI::IC_String)}) {
        // These lines only inform, so the focus passes over them.
        line->SetCtrlState(GUI::CS_FocusUnable);
        dialog->AddCtrl(line);
    }
    VERIFY(dialog->Group(M::MI_SetNumSelectedPts, M::MI_SetName));
    auto* const job = new ABL::JobComboLineC(0);
    job->SetLabel(StringC(0, HT_Job));
    dialog->AddCtrl(job, CTL_Job);
    m_pJobs = job->GetJobComboBox();
    auto* const jobs = ABL::AppSystemInfoC::Instance();
    // Starts with the measurement job, for which ConfirmSystem needs no question.
    m_pJobs->Select(jobs->GetJobName(ABL::AppSystemInfoC::JM_MeasJob),
                    jobs->GetJobDevice(ABL::AppSystemInfoC::JM_MeasJob));
    auto* const type = makeLine(M::MI_StoreAffixType, P_FWT_STORE_PT_AFFIX, GUI::IC_ComboBox);
    type->GetComboBoxInputCtrl()->AddItem(StringC(AT_AppId, V_FWT_PREFIX), 1);
    type->GetComboBoxInputCtrl()->AddItem(StringC(AT_AppId, V_FWT_SUFFIX), 2);
    dialog->AddCtrl(type);
    auto* const affix = makeLine(M::MI_StoreAffixText, P_FWT_PREFIX_SUFFIX, GUI::IC_String);
    affix->GetStringInputCtrl()->SetCharsCountMax(longestAffix);
    affix->SetEmptyAllowed(true);
    dialog->AddCtrl(affix);
    VERIFY(dialog->Group(M::MI_StoreAffixType, M::MI_StoreAffixText));
    VERIFY(AddDialog(1, dialog, true));
    GControllerC::OnInitController();
}

// Returns names with pointers to the model's results, so the results must stay as they are until
// StorePoints has written them. Unmarked results are skipped, known points are counted and
// reported together at the end.
ResultsOutputToDbController::PointsT ResultsOutputToDbController::ChoosePoints(ODM::DbDatabaseC* job) const
{
    const ResultsModel& model = GetResultsModel();
    PointsT points;
    std::set<StringC> names;  // cut to their length, two may be the same
    OverwriteQuestionC question;
    int known = 0;
    for (const PositionResults& result : model.Results()) {
        if (!model.GetResultsListIterator()->IsMarked(result)) {
            continue;
        }
        const StringC name = model.GetStorePointName(result.DesignPos->GetName());
        const auto existing = FindControlPoint(job, name);
        if (!existing.IsNull() && IsKnown(existing)) {
            ++known;
        } else if ((existing.IsNull() && !names.contains(name) && !IsMeasured(job, name)) || question.Ask(name)) {
            points.emplace_back(name, &result);
            names.insert(name);
        }
    }
    if (known > 0) {
        constexpr unsigned number = 8024;
        ShowMessage(GUI::MessageDialogC::MT_Information, number, GUI::FormatText(AT_AppId, M_FWT_KNOWN_STAY, known));
    }
    return points;
}

// Returns how many points were stored, and 0 if the job cannot be opened, the other coordinate
// system is declined, the database fails while choosing, or the writing does not succeed.
int ResultsOutputToDbController::StorePoints()
{
    ABL::JobHelperC jobHelper;
    ODM::DbDatabaseC* const job = jobHelper.Open(m_pJobs->GetSelectedDbInfo(), m_pJobs->GetSelectedDevice());
    if (job == nullptr) {
        return 0;
    }
    PointsT points;
    // Covers the reading and the questions; the writing further down reports through the result of
    // StoreWhole.
    try {
        if (!ConfirmSystem(job)) {
            return 0;
        }
        points = ChoosePoints(job);  // first: no transaction waits for an answer
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return 0;
    }
    GUIEx::ProgressDialog progress;
    progress.SetTitle(StringC(AT_AppId, L_FWT_STORING_PTS));
    progress.Show();
    GUIEx::ProgressManager counter(&progress);
    counter.SetMaximum(points.size());
    int stored = 0;
    const bool isStored = ODM::StoreWhole(job, [&] {
        // Created inside the same unit as the points, so the entry and the points that refer to it
        // are written together.
        const auto application = StoreApplication(job);
        for (const auto& [name, result] : points) {
            StorePoint(job, name, MakePosition(*result), application);
            ++stored;
            if (!counter.Step()) {
                break;
            }
        }
    });
    // The counter has run on even if the whole was not stored: with a failure after 3 of 5 points
    // it stands at 3, yet the answer is 0.
    return isStored ? stored : 0;
}

void ResultsOutputToDbController::OnF1Pressed()
{
    constexpr unsigned number = 9999;
    const int stored = StorePoints();
    ShowMessage(GUI::MessageDialogC::MT_Information, number, GUI::FormatText(AT_AppId, M_FWT_POINTS_STORED, stored));
    // With nothing stored the screen stays open, so the user can pick another job or affix and try
    // again.
    if (stored > 0) {
        Close(EC_KEY_CONT);
    }
}

}  // namespace FWT
