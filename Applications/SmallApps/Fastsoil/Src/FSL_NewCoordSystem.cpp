/*
 * Asks for the name of a new ground coordinate system, stores the system in the measurement job
 * and, if the user agrees, makes the job use it. The dialog shows the parts of the base system for
 * information and lets only the name be edited. F1 checks the name and hands it to
 * BuildGroundCoordinateSystem, which asks its questions, writes within a transaction and reports
 * failures. The controller closes only after the system is stored, and the name reaches the model
 * at that moment.
 */
#include "FSL_NewCoordSystem.h"
#include "FSL_Texts.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_JobSpaceController.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FSL_GroundSystem.h"
#include "FSL_Model.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbTransaction.h"
#include "SDI_Position.h"
#include "TBL_StationSetup.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"

#include <algorithm>
#include <set>
#include <string>

namespace FSL {
namespace {

using M = FastsoilModelC;

void TellNotStored(int text)
{
    GUI::Tell(9007, StringC(APP_ID, text), GUI::MessageDialogC::MT_Error);
}

/// Points that are kept in the grid, as nobody knows in which one they were meant.
int CountPointsInGrid(ODM::DbDatabaseC* job)
{
    // A set, as one point can have several positions: two grid positions with the same id count as
    // one point.
    std::set<std::string> ids;
    ODM::DbTechnicalPointC::ForEach(job, [&ids](unsigned, const StringC& pointId, const SDI::PositionC& position) {
        // Positions with fewer than two dimensions have no place in the grid to be moved, and
        // averaged ones are left out of the count.
        if (position.GetCRS().GetSystemKind() == SDI::CrsC::CS_Grid && position.GetNumOfDimensions() >= 2 &&
            position.GetCoordinateClass() != SDI::PositionC::CC_Averaged) {
            ids.insert(pointId.ToUtf8());
        }
    });
    return static_cast<int>(ids.size());
}

/// A control job, road or terrain in the grid that this job has now.
bool HasOtherJobInGrid(const ODM::DbDatabaseC* job)
{
    using JobsT = ABL::AppSystemInfoC;
    constexpr JobsT::JobModeT others[] = {JobsT::JM_DataJob, JobsT::JM_DtmJob, JobsT::JM_RoadJob, JobsT::JM_RailJob,
                                          JobsT::JM_TunnelJob};
    // The other job counts only if it is open, is not the measurement job itself, has a coordinate
    // system and fits at present. This has to be asked before the job changes its system, as the
    // fit is judged with the present one.
    return std::ranges::any_of(others, [job](JobsT::JobModeT mode) {
        const ODM::DbDatabaseC* const other = JobsT::Instance()->GetJobDatabase(mode);
        return other != nullptr && other != job && !other->GetJob()->GetCoordinateSystem().IsNull() &&
               ABL::DoesJobFit(mode);
    });
}

bool ConfirmUse(const StringC& system, ODM::DbDatabaseC* job)
{
    const int count = CountPointsInGrid(job);
    // Without points in the grid the question has no number in it. The warnings about the station
    // and the other jobs are added independently, so the user may see none, one or both.
    StringC question = count == 0 ? GUI::FormatText(APP_ID, M_FSL_USE_FROM_NOW_ON, system, job->GetJobName())
                                  : GUI::FormatText(APP_ID, M_FSL_USE_FOR_POINTS, system, job->GetJobName(), count);
    if (TPI::Sensor()->GetSetup().GetSetupStatus() != SDI::OPTSetupDataC::ISS_NullState) {
        question += " " + StringC(APP_ID, M_FSL_STATION_LOST);
    }
    if (HasOtherJobInGrid(job)) {
        question += " " + StringC(APP_ID, M_FSL_JOBS_LEFT_BEHIND);
    }
    return GUI::Ask(9008, question);
}

}  // namespace

NewCoordSystemControllerC::NewCoordSystemControllerC(FastsoilModelC* model) : m_model(*model)
{
    VERIFY(SetModel(model));
    SetTitle(StringC(APP_ID, T_FSL_NEW_SYSTEM));
    SetKey(F1, StringC(0, HT_Store));

    // Limits what can be typed to 16 characters.
    constexpr int longestName = 16;
    auto* dialog = new GUI::StandardDialogC;
    m_pName = new GUI::ComboLineCtrlC(M::MI_NEW_COORD_SYSTEM, StringC(0, HT_NewCoordinateSystem), GUI::IC_String);
    m_pName->GetStringInputCtrl()->SetCharsCountMax(longestName);
    dialog->AddCtrl(m_pName);
    const auto show = [dialog](int id, int label, const StringC& text) {
        auto* line = new GUI::ComboLineCtrlC(id, StringC(0, label), GUI::IC_String);
        line->SetCtrlState(GUI::CS_FocusUnable);
        line->SetText(text);
        dialog->AddCtrl(line);
    };
    const M::BaseSystemT& base = m_model.m_base;
    // There is no transformation to name yet, as it is worked out only when the system is stored.
    show(M::MI_TRANSFORMATION, HT_Transformation, StringC(0, HT_MadeWhenStored));
    show(M::MI_ELLIPSOID, HT_Ellipsoid, base.m_ellipsoid.GetName());
    show(M::MI_PROJECTION, HT_Projection, base.m_projection.GetName());
    show(M::MI_GEOID_MODEL, HT_GeoidModel,
         base.m_geoidModel.IsNull() ? StringC(0, HT_None) : base.m_geoidModel->GetName());
    // The group is given by its first and last line, so a new line for the base system belongs
    // between these two.
    VERIFY(dialog->Group(M::MI_TRANSFORMATION, M::MI_GEOID_MODEL));
    dialog->AddCtrl(new GUI::TextCtrlC(StringC(APP_ID, L_FSL_GROUND_DISTANCES)));
    AddDialog(1, dialog, true);
}

void NewCoordSystemControllerC::OnF1Pressed()
{
    StringC name = m_pName->GetStringInputCtrl()->GetString();
    // Trimmed first, so that a name of blanks only counts as missing and the stored name has no
    // blanks around it.
    name.Trim();
    if (name.IsEmpty() || name == StringC(0, HT_None)) {  // lists of systems show "none" under that name
        GUI::ShowInfoText(GUI::GetMissingText(*m_pName));
        m_pName->SetFocus();
    } else if (BuildGroundCoordinateSystem(name)) {
        m_model.SetItemVal(M::MI_NEW_COORD_SYSTEM, name);
        Close(EC_KEY_CONT);
    }
}

bool NewCoordSystemControllerC::ConfirmClose(bool leaving)
{
    // The question comes only when the dialog is being left; otherwise closing goes ahead at once.
    return !leaving || GUI::ConfirmLeaving(*GetDialog(1));
}

// True means that the system is stored, even if the user then declines to use it in the job. False
// keeps the dialog open for another name or another try.
bool NewCoordSystemControllerC::BuildGroundCoordinateSystem(const StringC& name)
{
    ODM::DbDatabaseC* job = ABL::GetMeasurementJob();
    if (!VERIFY(job != nullptr)) {
        return false;
    }
    ODM::DbTransactionC transaction(job);
    try {
        const auto former = ODM::DbTransformationSetC::Find(job, name);
        // This question and the one for a system in use come before Begin, so a "no" leaves the
        // job as it was with nothing to undo.
        if (!former.IsNull() && !GUI::Ask(9006, StringC(APP_ID, M_FSL_REPLACE_SYSTEM))) {
            return false;
        }
        // Once that is written, it is used: the job's points would move without their means and the station.
        const bool isInUse = !former.IsNull() && former == job->GetJob()->GetCoordinateSystem();
        if (isInUse && !ConfirmUse(name, job)) {
            return false;
        }
        transaction.Begin();
        const auto system = WriteGroundSystem(job, name, m_model.m_base, GetGroundTransformation(m_model));
        // Null stands for a name that cannot be used. The transaction is ended before the message,
        // so it does not stay open while the user reads.
        if (system.IsNull()) {
            transaction.Abort();
            TellNotStored(M_FSL_NAME_TAKEN);
            return false;
        }
        transaction.Commit();
        // A system in use was confirmed before writing and is not asked about twice. For any other
        // system the question follows the commit: "no" keeps the new system in the job's list but
        // leaves the job with its former one.
        if (isInUse || ConfirmUse(name, job)) {
            TBL::UseCoordinateSystem(job, system);
        }
        return true;
    } catch (const ODM::DbErrorC& error) {
        constexpr int jobDataError = 9997;
        transaction.Abort();
        ABL::ReportDbError(error, 1, jobDataError);
        TellNotStored(M_FSL_NOT_STORED);
        return false;
    }
}

}  // namespace FSL
