/*
 * Stores the computed centre of a column as a point, and edits the point of a column that is
 * already stored. For a new column the page gets statistics, a proposed id and a position made
 * from the column; a chosen id that is taken is then checked against the columns of the job. The
 * shared column object gets its name and measured centre last, in TakePointId. The editor reuses
 * the host's page for points and changes it through a posted command, and from there the column
 * can be measured again when an application model was set.
 */
#include "GRD_DataManagementColumn.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DataManagementController.h"
#include "ABL_IdGenerator.h"
#include "ABL_PointIdModel.h"
#include "ABL_PointPlace.h"
#include "ABL_PointUse.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GRD_AppDbResults.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_ColumnStatistics.h"
#include "GRD_Controllers.h"
#include "GRD_Texts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "ODM_DbError.h"
#include "ODM_LevelledStation.h"

#include <algorithm>

namespace GRD {
namespace {

bool IsCornerOrFlange(const StringC& pointId, const Column& column)
{
    // Names are compared, not coordinates or records, so a point counts as soon as it is called
    // the same.
    return std::ranges::any_of(column.GetMeasuredPoints(),
                               [&pointId](const auto& point) { return point->GetName() == pointId; });
}

}  // namespace

// A new column.

ColumnNewController::ColumnNewController(ColumnPtrT column, const ODM::DbApplicationRefC& application)
    : DMPointNewControllerC(1), m_spColumn(std::move(column)), m_application(application)
{
    auto* const model = new ABL::DMPointNewModelC;
    model->SetDatabase(ABL::GetMeasurementJob());
    VERIFY(SetModel(model));
}

void ColumnNewController::OnInitController()
{
    RemoveKey(SHIFT_F1);
    RemoveKey(SHIFT_F6);
    DMPointNewControllerC::OnInitController();
    SetTitle(StringC(AT_AppId, T_GRD_STORE_COLUMN));
    auto* const page = dynamic_cast<GUI::StandardDialogC*>(GetTabbedDialog()->GetPage(0));
    // If page 0 is of another kind, the title is already set but the statistics are left out.
    if (!VERIFY(page != nullptr)) {
        return;
    }
    page->Init();
    // The coordinates come from the column, so the user can't step into these lines. SetAnswer is
    // true for easting and northing and false for the height.
    for (const int line : {HT_Easting, HT_Northing, HT_Height}) {
        GetComboLine(line)->SetCtrlState(GUI::CS_FocusUnable);
        GetComboLine(line)->SetAnswer(line != HT_Height);
    }
    const auto lines = MakeStatisticLines(*m_spColumn);
    for (GUI::ComboLineCtrlC* line : lines) {
        VERIFY(page->AddCtrl(line));
    }
    // The group runs from the first statistic to the last, so MakeStatisticLines has to deliver at
    // least one line.
    VERIFY(page->Group(lines.front(), lines.back()));
}

void ColumnNewController::OnControllerActivated()
{
    DMPointNewControllerC::OnControllerActivated();
    // On the way back from another controller the id and position stay as they are; otherwise the
    // proposal would replace an id that the user has typed.
    if (IsReturning()) {
        return;
    }
    ProposePointId();
    SDI::PositionC position;
    position.SetInstrumentGroup(SDI::PositionC::IG_OPT);
    // Position and height are both marked as computed by the application, in a local grid with
    // orthometric height.
    position.SetCoordinateSourcePos(SDI::PositionC::CSRC_Application);
    position.SetCoordinateSourceHgt(SDI::PositionC::CSRC_Application);
    position.SetCoordinateClass(SDI::PositionC::CC_Control);
    position.SetCoordinateSubClass(SDI::PositionC::CSC_PositionAndHeight);
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    position.SetCoordinates(m_spColumn->GetCenter().ToSDI());
    position.SetQuality(m_spColumn->CalculateCQ());
    GetNewModel()->SetPosition(position);
    // Id and position went into the model, so the page has to read them again.
    GetTabbedDialog()->GetPage(0)->RefreshControls();
}

/// Columns count on from each other, the first one from its corners, and none from the station.
void ColumnNewController::ProposePointId()
{
    const ColumnVecT columns = AppDbResults().LoadColumns();
    if (columns.empty()) {
        ABL::IdGeneratorC(ABL::PointIdModelC::IK_Measured, GetNewModel()).Start();
        return;
    }
    ABL::IdGeneratorC ids(ABL::PointIdModelC::IK_Other, GetNewModel());
    // The last column loaded leads, not the highest name: after C3, C9 and C4 the ids go on from
    // C4.
    ids.SetUsed(columns.back()->GetName());
    ids.Advance();
}

// Expects an id that a stored point already has. The cases are tried in order: a corner or flange
// point is refused, a plate or bolt may be overwritten, a point that is no column's centre is
// refused, and for a column's centre the user decides.
int ColumnNewController::AskOverwrite(const StringC& pointId)
{
    ColumnVecT columns = AppDbResults().LoadColumns();
    // The new column isn't among the loaded ones, and without it the centre could take the name of
    // one of its own corners. Just the local list grows.
    columns.push_back(m_spColumn);
    if (std::ranges::any_of(columns, [&](const auto& column) { return IsCornerOrFlange(pointId, *column); })) {
        GUI::Tell(M_GRD_ERR_COLUMN_POINT, GUI::FormatText(AT_AppId, M_GRD_ERR_COLUMN_POINT, pointId));
        return OW_BackToInput;
    }
    const auto existing = ABL::FindPlace(ODM::DbAbstractPointC::Find(GetNewModel()->GetDatabase(), pointId));
    // Levelled alone isn't enough: a levelled point with height only has one dimension and passes,
    // one that also has easting and northing has three and doesn't.
    const bool isHeight = ODM::IsLevelled(existing->GetStatus()) && existing->GetPosition().GetNumOfDimensions() < 2;
    if (isHeight || existing->GetPurpose() == ODM::DbTechnicalPointC::PU_Peg) {
        return OW_Overwrite;  // its plate or bolt, which stays: the design has one name for all of them
    }
    // A column's centre in the place of a known point would falsify every station set up over it.
    const auto replaced = std::ranges::find(columns, existing, &Column::GetCenterMeasured);
    if (replaced == columns.end()) {
        GUI::Tell(HT_AlreadyExists, GUI::FormatText(0, HT_AlreadyExists, pointId));
        return OW_BackToInput;
    }
    const auto points = (*replaced)->GetMeasuredPoints();
    StringC question = GUI::FormatText(AT_AppId, M_GRD_WRN_OVERWRITE_COLUMN, pointId);
    if (!points.empty()) {
        question += L" " + GUI::FormatText(AT_AppId, M_GRD_REPLACE_MEASURED, static_cast<int>(points.size()));
    }
    // The user is asked first, and the measured points are checked only after a yes. One point
    // that can't be deleted leads back to the input; without measured points the answer alone
    // decides.
    return GUI::Ask(M_GRD_WRN_OVERWRITE_COLUMN, question) && std::ranges::all_of(points, ABL::CanDeletePoint)
               ? OW_Overwrite
               : OW_BackToInput;
}

void ColumnNewController::NoteOverwrittenPoint()
{
    const auto application = GetNewModel()->GetTechPointToOverwrite()->GetApplication();
    // Writes to the log and changes nothing. A point without an application has no column record
    // to mention.
    if (!application.IsNull()) {
        API::Log(LOG, 3, "Updating the already measured column. AppId: %d ", application.GetUniqueId());
    }
}

void ColumnNewController::AddRecords(const ODM::DbTechnicalPointRefC& stored)
{
    // Without an application just the point is stored, and the caller has to see to the column's
    // record.
    if (m_application.IsNull()) {
        return;
    }
    const ColumnPtrT column = m_spColumn->Clone();  // itself it has the centre only once that is stored
    column->SetCenterMeasured(stored);
    if (!AppDbResults().StoreColumn(m_application, *column)) {
        // An exception rather than a return, as point and record belong to one transaction and the
        // point must not stay without its record.
        throw ODM::DbErrorC(ODM::DbErrorC::DE_General, "the column's record was refused");
    }
}

// The base class goes first, then the column takes over id and stored point from the model.
// Whoever shares this column object sees both from here on.
void ColumnNewController::TakePointId()
{
    DMPointNewControllerC::TakePointId();
    m_spColumn->SetName(GetNewModel()->GetPointId());
    m_spColumn->SetCenterMeasured(GetNewModel()->GetStoredPoint());
}

// The editor.

void DataManagementPointModifier::Configure(GUI::ControllerC* controller, GUI::StandardDialogC* dialog,
                                            ColumnPtrT column)
{
    m_pController = controller;
    m_dialog = dialog;
    m_spColumn = std::move(column);
}

void DataManagementPointModifier::Execute(int, int)
{
    using EditorT = ABL::DMPointEditControllerC;
    if (!VERIFY(m_dialog != nullptr) || !VERIFY(m_spColumn != nullptr)) {
        return;
    }
    // A column that doesn't follow its points starts with null, so the loop is skipped and its
    // lines stay open to input. Otherwise the writable lines are locked except the id; lines in
    // another state keep it.
    GUI::CtrlC* const first = m_spColumn->FollowsItsPoints() ? m_dialog->GetFirstCtrl() : nullptr;
    for (GUI::CtrlC* ctrl = first; ctrl != nullptr; ctrl = m_dialog->GetNextCtrl(ctrl)) {
        auto* const line = dynamic_cast<GUI::ComboLineCtrlC*>(ctrl);
        if (line != nullptr && line->GetId() != EditorT::ID_PointId && line->GetCtrlState() == GUI::CS_ReadWrite) {
            line->SetCtrlState(GUI::CS_FocusUnable);
        }
    }
    GUI::CtrlC* const quality = m_dialog->GetCtrl(EditorT::ID_LastQuality);
    GUI::CtrlC* const next = quality != nullptr ? m_dialog->GetNextCtrl(quality) : nullptr;
    // The statistics go between the quality line and the one behind it. If either is absent they
    // are left out, but F5 is still set below.
    if (next != nullptr) {
        const auto lines = MakeStatisticLines(*m_spColumn);
        for (GUI::ComboLineCtrlC* line : lines) {
            // Inserting before the same control keeps the order: lines a and b end up as quality,
            // a, b, next.
            VERIFY(m_dialog->InsertBeforeCtrl(next, line));
        }
        VERIFY(m_dialog->Group(quality, lines.back()));
    }
    if (m_pController != nullptr) {
        m_pController->SetKey(GUI::F5, StringC(0, HT_MeasureOptic));
        m_pController->RefreshKeys();
    }
}

ColumnEditController::ColumnEditController(ABL::DataManagementModelC* model, ColumnPtrT column)
    : DMPointEditControllerC(model), m_spColumn(std::move(column))
{
}

// Has to be called before OnInitController, which looks at this model to decide whether the page
// gets F5.
void ColumnEditController::SetAppModel(GUI::ModelC* appModel)
{
    VERIFY(m_appModelHnd.SetModel(appModel));
}

void ColumnEditController::OnInitController()
{
    DMPointEditControllerC::OnInitController();
    // Columns that come from neither flanges nor corners keep the host's page unchanged.
    if (m_spColumn->GetType() != Column::MT_Flanges && m_spColumn->GetType() != Column::MT_Corners) {
        return;
    }
    SetTitle(StringC(AT_AppId, T_GRD_STORE_COLUMN));
    auto* const dialog = dynamic_cast<GUI::StandardDialogC*>(GetDialog(DLG_Point));
    if (VERIFY(dialog != nullptr)) {
        m_modifier.Configure(m_appModelHnd.GetModel() != nullptr ? this : nullptr, dialog, m_spColumn);
        // Posted instead of executed here, so that the host can fill the page before lines are
        // locked and inserted.
        m_modifier.Post(0, 0);
    }
}

void ColumnEditController::OnF5Pressed()
{
    // The key exists only after the posted command has run, so an earlier F5 does nothing.
    if (m_appModelHnd.GetModel() == nullptr || GetKey(F5) == nullptr) {
        return;
    }
    auto measuring = CreateCentreMeasuring(m_spColumn);
    if (measuring == nullptr) {
        return;
    }
    measuring->SetModel(m_appModelHnd.GetModel());
    Open(CTL_Measure, std::move(measuring));
}

void ColumnEditController::OnActiveControllerClosed(int id, int exitCode)
{
    DMPointEditControllerC::OnActiveControllerClosed(id, exitCode);
    if (id == CTL_Measure && exitCode == EC_KEY_CONT) {
        Close(EC_KEY_CONT);  // this page still shows where the centre was
    }
}

}  // namespace GRD
