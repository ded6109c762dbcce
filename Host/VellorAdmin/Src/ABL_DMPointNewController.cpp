#include "ABL_DMPointNewController.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_CodeBox.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_EditorInputs.h"
#include "ABL_IdGenerator.h"
#include "ABL_PointCode.h"
#include "ABL_PointMean.h"
#include "ABL_PointPlace.h"
#include "ABL_PointUse.h"
#include "API_HostTexts.h"
#include "GMAT_DateTime.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbDatabase.h"
#include "ODM_StoreWhole.h"

namespace ABL {
namespace {

enum LineT {
    LN_PointId = HT_PointId,
    LN_Code = HT_Code,
    LN_Easting = HT_Easting,
    LN_Northing = HT_Northing,
    LN_Height = HT_Height
};

class PageC : public GUI::StandardDialogC {
public:
    PageC(const GUI::ControllerC& controller, DMPointNewModelC& model) : m_controller(controller), m_model(model) {}

    void OnInitDialog() override
    {
        auto* id = new GUI::ComboLineCtrlC(LN_PointId, StringC(0, LN_PointId), GUI::IC_String);
        id->GetStringInputCtrl()->SetCharsCountMax(ODM::DbAbstractPointC::MAX_POINT_ID_SIZE);
        id->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_PointId);
        AddCtrl(id);
        auto* code = new CodeLineC(LN_Code);
        code->SetJob(m_model.GetDatabase());
        code->SelectCode(m_model.GetCode());
        AddCtrl(code);
        const auto [first, second] = InUserOrder(LN_Easting, LN_Northing);
        for (const int line : {first, second, int{LN_Height}}) {
            AddCtrl(new GUI::ComboLineCtrlC(line, StringC(0, line), GUI::IC_Distance));
        }
        for (const int line : {LN_Easting, LN_Northing, LN_Height}) {
            GetLine(line).SetEmptyAllowed(line == LN_Height || m_model.IsHeightEnough());
        }
        Group(first, LN_Height);
        StandardDialogC::OnInitDialog();
        id->SetFocus();
    }

    /// After a look at another screen, what was typed stands on the page alone.
    void RefreshControls() override
    {
        if (!m_controller.IsReturning()) {
            ShowModel();
        }
        StandardDialogC::RefreshControls();
    }

    /// What was not edited keeps every digit that is not shown.
    void UpdateData() override
    {
        SDI::PositionC position = m_model.GetPosition();
        position.SetEasting(GetLine(LN_Easting).GetValueInputCtrl()->GetValueStd());
        position.SetNorthing(GetLine(LN_Northing).GetValueInputCtrl()->GetValueStd());
        position.SetHeight(GetLine(LN_Height).GetValueInputCtrl()->GetValueStd());
        m_model.SetPosition(position);
        StringC id = GetLine(LN_PointId).GetStringInputCtrl()->GetString();
        id.Trim();
        m_model.SetPointId(id);
    }

    GUI::ComboLineCtrlC& GetLine(int id) const { return static_cast<GUI::ComboLineCtrlC&>(*GetCtrl(id)); }

private:
    void ShowModel()
    {
        GetLine(LN_PointId).SetText(m_model.GetPointId());
        SDI::PositionC position = m_model.GetPosition();
        if (!ShowInGrid(position)) {
            GUI::ShowInfoText(StringC(0, HT_NotConverted));
            position = SDI::PositionC();
        }
        m_model.SetPosition(position);
        GetLine(LN_Easting).SetValue(position.GetEasting());
        GetLine(LN_Northing).SetValue(position.GetNorthing());
        GetLine(LN_Height).SetValue(position.GetHeight());
    }

    const GUI::ControllerC& m_controller;
    DMPointNewModelC& m_model;  ///< held by the controller
};

}  // namespace

DMPointNewControllerC::DMPointNewControllerC(int) : TabbedControllerC(0)
{
    SetTitle(StringC(0, HT_Point));
}

DMPointNewModelC* DMPointNewControllerC::GetNewModel() const
{
    return dynamic_cast<DMPointNewModelC*>(GetModel());
}

GUI::BaseCtrlC* DMPointNewControllerC::GetEditCtrl() const
{
    return dynamic_cast<GUI::BaseCtrlC*>(const_cast<DMPointNewControllerC*>(this)->GetCtrl(LN_Easting));
}

void DMPointNewControllerC::OnInitController()
{
    if (GetNewModel() == nullptr) {
        auto* model = new DMPointNewModelC;
        model->SetDatabase(GetMeasurementJob());
        SetModel(model);
    }
    SetKey(F1, StringC(0, HT_Store));
    AddPage(new PageC(*this, *GetNewModel()), StringC(0, HT_Point));
}

void DMPointNewControllerC::OnControllerActivated()
{
    DMPointNewModelC* model = GetNewModel();
    if (model == nullptr || IsReturning()) {
        return;
    }
    IdGeneratorC ids(PointIdModelC::IK_Other, model);
    if (model->GetStoredPoint().IsNull()) {
        ids.Start();
    } else {
        ids.Advance();
    }
    model->SetTechPointToOverwrite({});
}

int DMPointNewControllerC::AskOverwrite(const StringC& pointId)
{
    const auto known = FindTyped(ODM::DbAbstractPointC::Find(GetNewModel()->GetDatabase(), pointId));
    if (!known.empty() && IsComputed(known.front())) {
        GUI::Tell(HT_AlreadyExists, GUI::FormatText(0, HT_AlreadyExists, pointId));
        return OW_BackToInput;
    }
    return GUI::Ask(HT_ConfirmOverwrite, GUI::FormatText(0, HT_ConfirmOverwrite, pointId)) ? OW_Overwrite
                                                                                           : OW_BackToInput;
}

void DMPointNewControllerC::OnF1Pressed()
{
    if (!GUI::CheckInputs(*GetTabbedDialog())) {
        return;
    }
    GetTabbedDialog()->UpdateData();
    const SDI::PositionC& position = GetNewModel()->GetPosition();
    if (!CheckCoordinates(position, *GetCtrl(LN_Easting), *GetCtrl(LN_Northing))) {
        return;
    }
    const auto* code = dynamic_cast<CodeLineC*>(GetCtrl(LN_Code));
    ODM::DbDatabaseC* const job = GetNewModel()->GetDatabase();
    if (ConfirmPlace(job, position) && (code == nullptr || ConfirmNewCode(job, code->GetCode())) && Store()) {
        Close(EC_KEY_CONT);
    }
}

bool DMPointNewControllerC::ConfirmClose(bool leaving)
{
    return TabbedControllerC::ConfirmClose(leaving) && (!leaving || GUI::ConfirmLeaving(*GetTabbedDialog()));
}

bool DMPointNewControllerC::Store()
{
    DMPointNewModelC& model = *GetNewModel();
    ODM::DbDatabaseC* const job = model.GetDatabase();
    const StringC id = model.GetPointId();
    if (job == nullptr || !DBCommonFunctionsC::IsPointIdUsable(id, job)) {
        return false;
    }
    // What is typed is a known point of its own, beside whatever was measured.
    auto pointId = ODM::DbAbstractPointC::Find(job, id);
    const bool isNew = FindPlace(pointId).IsNull();
    const auto known = FindTyped(pointId);
    const auto existing = known.empty() ? ODM::DbTechnicalPointRefC() : known.front();
    if ((!isNew && AskOverwrite(id) != OW_Overwrite) || (!existing.IsNull() && !ConfirmMovePoint(existing))) {
        return false;
    }
    model.SetTechPointToOverwrite(existing);
    if (!existing.IsNull()) {
        NoteOverwrittenPoint();
    }
    SDI::PositionC position = model.GetPosition();
    if (position.GetCRS().GetSystemKind() == SDI::CrsC::CS_None) {
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    }
    if (position.GetCoordinateClass() == SDI::PositionC::CC_Unset) {
        position.SetCoordinateClass(SDI::PositionC::CC_Control);
    }
    const auto* code = dynamic_cast<CodeLineC*>(GetCtrl(LN_Code));
    ODM::DbTechnicalPointRefC point = existing;
    const bool isStored = ODM::StoreWhole(job, [&] {
        if (existing.IsNull()) {
            if (pointId.IsNull()) {
                pointId = ODM::DbAbstractPointC::Create(job, id);
            }
            point = ODM::DbTechnicalPointC::Create(job, pointId, position);
        } else {
            const ODM::DbTechnicalPointRefC measured = FindPlaceOfRow(FindLastMeasurement(pointId));
            position.SetCoordinateClass(existing->GetCoordinateClass());  // by which applications find their points
            MovePoint(point, position);
            if (measured.IsNull() || measured == existing) {
                point->SetTimeStamp(GMAT::Now());  // what was measured there follows, but no lamp of the same number
            }
        }
        // One that is only proposed doesn't replace the code that a point has.
        if (code != nullptr && (isNew || (!code->GetCode().IsEmpty() && code->IsInputChanged()))) {
            StoreCode(point, code->GetCode());
        }
        AddRecords(point);
        if (!isNew) {
            RenewPointMean(pointId);  // what stands there follows
        }
    });
    if (!isStored) {
        return false;
    }
    model.SetStoredPoint(point);
    model.SetCode(code != nullptr ? code->GetCode() : StringC());
    TakePointId();
    return true;
}

}  // namespace ABL
