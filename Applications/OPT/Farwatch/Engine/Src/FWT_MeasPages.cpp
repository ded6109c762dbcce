/*
 * Builds the two pages shown during a run: one with the readings of the current point, the other
 * with the displacement of the target last evaluated. Both fill a dialog with lines that cannot
 * take the focus and are tied by item numbers to the MeasModel, or to the survey model behind it.
 */
#include "FWT_MeasPages.h"

#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "FWT_MeasModel.h"
#include "FWT_Texts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_StandardDialog.h"
#include "TBL_SurveyModel.h"

namespace FWT {
namespace {

constexpr int DLG_Main = 1;

/// Lines that only show.
class ValuesDialogC : public GUI::StandardDialogC {
public:
    void AddLine(GUI::ComboLineCtrlC* line)
    {
        line->SetCtrlState(GUI::CS_FocusUnable);
        AddCtrl(line);
    }
    void AddLine(int id, int label, int kind) { AddLine(new GUI::ComboLineCtrlC(id, StringC(AT_AppId, label), kind)); }
    void AddValue(int id, int kind, MeasModel& model)
    {
        // The control is made for the survey model, so the MeasModel must already have one when a
        // page is built.
        GUI::BaseCtrlC* const line = ABL::CreateCtrl(kind, model.GetSurveyModel());
        // Without a control the line is left out and the page still opens.
        if (VERIFY(line != nullptr)) {
            line->SetCtrlState(GUI::CS_FocusUnable);
            AddCtrl(line, id);
        }
    }
};

/// How far a target lies from its nominal place. It catches the eye whenever the run warns of the target, though that
/// counts from where it was expected: it may have jumped back.
class MovedLineC : public GUI::ComboLineCtrlC {
public:
    MovedLineC() : ComboLineCtrlC(MeasModel::MI_Dist3D, StringC(AT_AppId, P_FWT_VEC3D_L), GUI::IC_Distance)
    {
        SetAnswer();
    }
    void ShowItem(const GUI::GModelC& model, int itemId) override
    {
        // Set before the base class shows the value, so that the mark and the number belong to the
        // same target. The cast requires the page's model to be a MeasModel.
        GetDistanceInputCtrl()->SetBeyondLimit(static_cast<const MeasModel&>(model).IsBeyondLimit());
        ComboLineCtrlC::ShowItem(model, itemId);
    }
};

}  // namespace

MeasPage::MeasPage(MeasModel* model)
{
    enum CtrlIdT { CTL_Hz = 8, CTL_Vt = 9, CTL_Hd = 10, CTL_Sd = 11, CTL_X = 12, CTL_Y = 13, CTL_Z = 14 };
    using enum ABL::SurveyMaskCtrlT;
    SetModel(model);
    auto* const dialog = new ValuesDialogC;
    dialog->AddLine(MeasModel::MI_PointId, P_FWT_POINT_ID, GUI::IC_String);
    // Lines appear in the order of this list, not of their ids: easting first, horizontal distance
    // last.
    for (const auto& [id, kind] :
         {std::pair(CTL_X, SMC_TYP_Easting), std::pair(CTL_Y, SMC_TYP_Northing), std::pair(CTL_Z, SMC_TYP_Height),
          std::pair(CTL_Hz, SMC_TYP_HzAngle), std::pair(CTL_Vt, SMC_TYP_ZenithAngle),
          std::pair(CTL_Sd, SMC_TYP_SlopeDistance), std::pair(CTL_Hd, SMC_TYP_HorizontalDistance)}) {
        dialog->AddValue(id, kind, *model);
    }
    // A group is given by its first and last line, so moving a pair above can change what belongs
    // together.
    dialog->Group(CTL_X, CTL_Z);
    dialog->Group(CTL_Hz, CTL_Hd);
    AddDialog(DLG_Main, dialog, true);
}

CalcsPage::CalcsPage(MeasModel* model)
{
    SetModel(model);
    auto* const dialog = new ValuesDialogC;
    // Not MI_PointId as on the other page: the displacement shown may belong to an earlier target
    // than the one now being aimed at.
    dialog->AddLine(MeasModel::MI_MeasuredId, P_FWT_POINT_ID, GUI::IC_String);
    dialog->AddLine(new MovedLineC);
    dialog->AddLine(MeasModel::MI_MeasuredTime, MD_FWT_MODIF_TIME, GUI::IC_String);
    // X is labelled as east, Y as north and Z as height. The height comes first, so that it falls
    // into the group that begins with the distance.
    for (const auto& [item, label] :
         {std::pair(MeasModel::MI_DistAlong, P_FWT_DISPL_LONG), std::pair(MeasModel::MI_Offset, P_FWT_DISPL_TRANS),
          std::pair(MeasModel::MI_DeltaZ, P_FWT_DISP_H), std::pair(MeasModel::MI_DeltaX, P_FWT_DISP_E),
          std::pair(MeasModel::MI_DeltaY, P_FWT_DISP_N)}) {
        dialog->AddLine(item, label, GUI::IC_Distance);
    }
    dialog->Group(MeasModel::MI_Dist3D, MeasModel::MI_DeltaZ);
    dialog->Group(MeasModel::MI_DeltaX, MeasModel::MI_DeltaY);
    AddDialog(DLG_Main, dialog, true);
}

}  // namespace FWT
