/*
 * Lets the user set the point and height from which a line starts, by typing them or by picking a
 * point from the job. The first backsight point in the model holds the choice: while it is set,
 * the height on the screen is that of the point; while it is null, F1 creates a point from the
 * typed id and height. ShowPoint() and the two methods for typed input keep screen and model in
 * step. F1 copies or creates the point, begins the line there and closes only if both worked.
 */
#include "HRN_FirstBacksight.h"

#include "ABL_DBCommonFunctions.h"
#include "ABL_DataManagementController.h"
#include "ABL_PointListIterator.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GMP_Undefined.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_StandardDialog.h"
#include "HRN_Model.h"
#include "HRN_Sights.h"
#include "HRN_Texts.h"
#include "ODM_DbApplicationTypeFilter.h"
#include "ODM_DbError.h"
#include "ODM_DbPointResRolenameFilter.h"

#include <unordered_set>

namespace HRN {
namespace {

/// Each sight has a point for the mean, which is offered, and one for each face, which are millimetres off. Backsights
/// only repeat the height from which they count.
std::unique_ptr<ABL::PointListIteratorC> MakePointList(ODM::DbDatabaseC* job)
{
    // Ids to leave out are gathered first from both queries, so that one pass over the points can
    // then decide about each by a lookup.
    std::unordered_set<unsigned> leftOut;
    const ODM::DbApplicationTypeFilterC levelling(APPLICATION_ID);
    for (auto face = ODM::DbOPTMeasurementExtentC(job).Query(&levelling); !face.IsAtEnd(); face.Next()) {
        leftOut.insert(face.Get()->GetTechnicalPoint().GetUniqueId());
    }
    const ODM::DbPointResRolenameFilterC backsights(ODM::DbApplicationC::BACKSIGHT);
    for (auto sight = ODM::DbPointResultExtentC(job).Query(&backsights); !sight.IsAtEnd(); sight.Next()) {
        leftOut.insert(sight.Get()->GetTechnicalPoint().GetUniqueId());
    }
    std::vector<unsigned> offered;
    ODM::DbTechnicalPointC::ForEach(job, [&](unsigned id, const StringC&, const SDI::PositionC&) {
        if (!leftOut.contains(id)) {
            offered.push_back(id);
        }
    });
    // The filter gets a pointer without a count, so a 0 follows the ids: points 7 and 9 are passed
    // as 7, 9, 0. With nothing to offer the list is just 0.
    offered.push_back(0);
    return std::make_unique<ABL::PointListIteratorC>(job, ABL::FilterSettingC(6, offered.data()));
}

class FirstBacksightDialogC : public GUI::StandardDialogC {
public:
    enum LineT { LN_PointId = 1, LN_Elevation = 2 };

    FirstBacksightDialogC() : StandardDialogC(Text(TX_FirstBacksight), 6)
    {
        auto* pointId = new GUI::ComboLineCtrlC(LN_PointId, StringC(0, HT_PointId), GUI::IC_String);
        pointId->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_PointId);
        pointId->GetStringInputCtrl()->SetCharsCountMax(ODM::DbAbstractPointC::MAX_POINT_ID_SIZE);
        AddCtrl(pointId);
        AddCtrl(new GUI::ComboLineCtrlC(LN_Elevation, Text(TX_Elevation), GUI::IC_Distance));
    }

    void OnDialogActivated() override
    {
        StandardDialogC::OnDialogActivated();
        SetFocus(LN_PointId);
    }
};

using enum FirstBacksightDialogC::LineT;

}  // namespace

FirstBacksightControllerC::FirstBacksightControllerC(ModelC* model) : m_model(*model)
{
    VERIFY(SetModel(model));
    SetApplicationId(APPLICATION_ID);
}

void FirstBacksightControllerC::OnInitController()
{
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F4, Text(TX_Points));
    VERIFY(AddDialog(DLG_FirstBacksight, new FirstBacksightDialogC, true));
    // A start chosen earlier is shown again when the dialog is opened anew, provided it is still
    // in the database.
    if (m_model.GetFirstBacksightPoint().IsInDB()) {
        ShowPoint(m_model.GetFirstBacksightPoint());
    }
}

// Puts a point on the screen and into the model in one go. Without a grid position both lines, the
// description and the model's point are cleared, so no id is left standing without its height.
void FirstBacksightControllerC::ShowPoint(const ODM::DbTechnicalPointRefC& point)
{
    const auto position = m_model.GetPointGridPosition(point);
    if (position) {
        GetComboLine(LN_PointId)->SetText(point->GetName());
        GetComboLine(LN_Elevation)->SetValue(position->GetHeight());
    } else {
        GetComboLine(LN_PointId)->SetEmpty();
        GetComboLine(LN_Elevation)->SetEmpty();
    }
    GetDialog(DLG_FirstBacksight)->SetText(position ? m_model.DescribeLentHeight(point) : StringC());
    m_model.SetFirstBacksightPoint(position ? point : ODM::DbTechnicalPointRefC());
    // Read back from the control rather than from the point, so that TakeTypedId() later compares
    // two texts that were trimmed the same way.
    m_strTakenId = GetTypedId();
}

StringC FirstBacksightControllerC::GetTypedId() const
{
    StringC id = GetComboLine(LN_PointId)->GetStringInputCtrl()->GetString();
    id.Trim();
    return id;
}

void FirstBacksightControllerC::OnUserEvent(int event, int ctrlId)
{
    if (event == EV_Entered && ctrlId == LN_PointId) {
        TakeTypedId();
    } else if (event == EV_Entered) {
        TakeTypedHeight();
    }
    ControllerC::OnUserEvent(event, ctrlId);
}

/// Null while the id is empty or unknown.
ODM::DbTechnicalPointRefC FirstBacksightControllerC::FindTypedPoint() const
{
    const StringC id = GetTypedId();
    return id.IsEmpty() ? ODM::DbTechnicalPointRefC() : m_model.FindStart(id);
}

/// A height that came with a point goes with it. One that was typed stays when the same id is entered again.
void FirstBacksightControllerC::TakeTypedId()
{
    // With the height still empty, the same id is looked up again, since there is nothing typed
    // that could be lost.
    if (GetTypedId() == m_strTakenId && !GetComboLine(LN_Elevation)->IsEmpty()) {
        return;
    }
    m_strTakenId = GetTypedId();
    GetDialog(DLG_FirstBacksight)->SetText({});  // of the id before
    // Fetched before ShowPoint() can replace it. It tells where the height on the screen came
    // from.
    const ODM::DbTechnicalPointRefC before = m_model.GetFirstBacksightPoint();
    const ODM::DbTechnicalPointRefC known = FindTypedPoint();
    if (!known.IsNull()) {
        ShowPoint(known);
    } else if (!before.IsNull()) {
        // The new id is unknown, but the height belongs to the point before, so both are dropped.
        // Had no point been chosen, the height would have been typed by hand and would stay for
        // the new id.
        GetComboLine(LN_Elevation)->SetEmpty();
        m_model.SetFirstBacksightPoint({});
    }
}

/// Another height than that of the point counts alone.
void FirstBacksightControllerC::TakeTypedHeight()
{
    const ODM::DbTechnicalPointRefC chosen = m_model.GetFirstBacksightPoint();
    // With no point chosen the id is looked up once more, so typing the height of the point again
    // brings it back. For a point at 100.0, entering 101.0 sets the choice to null, and entering
    // 100.0 afterwards restores it.
    const ODM::DbTechnicalPointRefC point = chosen.IsNull() ? FindTypedPoint() : chosen;
    const double typed = GetComboLine(LN_Elevation)->GetDistanceInputCtrl()->GetValueStd();
    const bool isItsHeight = !point.IsNull() && IsSameHeight(GetElevation(point), typed);
    m_model.SetFirstBacksightPoint(isItsHeight ? point : ODM::DbTechnicalPointRefC());
}

void FirstBacksightControllerC::OnF4Pressed()
{
    ODM::DbDatabaseC* const job = m_model.GetDataJobDatabase();
    if (!VERIFY(job != nullptr)) {
        return;
    }
    // Gathering the points reads the database and may throw. The error is then reported and this
    // dialog stays as it was.
    try {
        Open(CTL_ControlDataMng, std::make_unique<ABL::DataManagementControllerC>(job, MakePointList(job)));
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
    }
}

void FirstBacksightControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    if (id == CTL_ControlDataMng && exitCode == EC_KEY_CONT) {
        try {
            const auto point =
                static_cast<ABL::DataManagementControllerC*>(GetController(id))->GetModel()->GetSelectedPoint();
            if (!point.IsNull()) {
                // A point without a height can't start a line by itself, so a start is looked up
                // under its name. If there is none, the picked point goes to ShowPoint() after
                // all.
                const bool isPlan = GMP::IsNAN(point->GetPosition().GetHeight());
                const auto start = isPlan ? m_model.FindStart(point->GetName()) : ODM::DbTechnicalPointRefC();
                ShowPoint(start.IsNull() ? point : start);
            }
        } catch (const ODM::DbErrorC& error) {
            ABL::ReportDbError(error);
        }
    } else if (id == CTL_ControlDataMng && m_model.GetFirstBacksightPoint().IsInDB()) {
        ShowPoint(m_model.GetFirstBacksightPoint());  // its height may be corrected by now
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

void FirstBacksightControllerC::OnF1Pressed()
{
    if (!GUI::CheckInputs(*GetDialog(DLG_FirstBacksight))) {
        return;
    }
    const ODM::DbTechnicalPointRefC chosen = m_model.GetFirstBacksightPoint();
    const StringC id = GetTypedId();
    // Only an id that is about to name a new point has to be usable. A chosen point exists already
    // and is copied below.
    if (chosen.IsNull() && !ABL::DBCommonFunctionsC::IsPointIdUsable(id)) {
        return;
    }
    // A null result means that no point could be made; the line isn't begun then and the dialog
    // stays open.
    const ODM::DbTechnicalPointRefC point =
        chosen.IsNull()
            ? m_model.CreateKnownHeightPoint(m_model.GetSpelling(id),
                                             GetComboLine(LN_Elevation)->GetDistanceInputCtrl()->GetValueStd())
            : m_model.CopyControlPoint(chosen);
    if (!point.IsNull() && m_model.BeginLineAt(point)) {
        Close(EC_KEY_CONT);
    }
}

bool FirstBacksightControllerC::ConfirmClose(bool leaving)
{
    return !leaving || GUI::ConfirmLeaving(*GetDialog(DLG_FirstBacksight));
}

}  // namespace HRN
