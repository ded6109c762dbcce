/*
 * Shows the model's point list in a table, takes back the last station on request and opens the
 * export. The constructor gives the model a new list before the table control takes its pointer
 * from there, and the destructor removes both in reverse order. Activation and each successful
 * deletion run RefreshList, which keeps list, table and delete key in step.
 */
#include "HRN_DataController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_TableDialog.h"
#include "HRN_ExportController.h"
#include "HRN_LineList.h"
#include "HRN_Model.h"
#include "HRN_PointList.h"
#include "HRN_Texts.h"

namespace HRN {

DataControllerC::DataControllerC(ModelC* model)
{
    SetModel(model);
    SetTitle(Text(TX_LevellingData));
    model->SetPointList(std::make_shared<PointListIteratorC>(*model));
    m_pListCtrl = new PointListCtrlC(model->GetPointList());
    VERIFY(AddDialog(DID_Points, new GUI::TableDialogC(m_pListCtrl), true));
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(SHIFT_F4, Text(TX_Export));
}

DataControllerC::~DataControllerC()
{
    RemoveDialog(DID_Points);  // it shows the list
    GetLevelling().SetPointList(nullptr);
}

ModelC& DataControllerC::GetLevelling() const
{
    return static_cast<ModelC&>(*GetModel());
}

void DataControllerC::OnControllerActivated()
{
    RefreshList();
}

void DataControllerC::RefreshList()
{
    PointListIteratorC& points = *GetLevelling().GetPointList();
    // The list is read again first, because both the table and the test for the delete key depend
    // on its rows.
    points.Refresh(true);
    m_pListCtrl->Refresh(true);
    SetKey(F4, points.IsEmpty() ? StringC() : StringC(0, HT_Delete));
    ShowKey(F4, !points.IsEmpty());
}

void DataControllerC::OnF1Pressed()
{
    Close(EC_KEY_CONT);
}

void DataControllerC::OnF4Pressed()
{
    constexpr unsigned notTheLast = 8213;
    constexpr unsigned confirm = 8214;

    ModelC& model = GetLevelling();
    const PointListIteratorC& points = *model.GetPointList();
    if (points.GetSelectedRow() == nullptr) {
        return;
    }
    // A station begins at the foresight of the one before, so taking one from the middle would
    // leave its successors without their starting height.
    if (!points.IsLastStationSelected()) {
        GUI::Tell(notTheLast, GUI::FormatText(APPLICATION_ID, TX_NotTheLast, points.GetLastStationId()));
        return;
    }
    if (GUI::Ask(confirm,
                 GUI::FormatText(APPLICATION_ID, TX_ConfirmDeleteStation, points.GetSelectedRow()->m_strPointId)) &&
        model.DeleteLastStation()) {
        RefreshList();
        m_pListCtrl->SetSelectedStr(model.GetPointList()->GetLastStationId());  // the next to be taken back
        // The line list exists only while a screen has given it to the model, hence the null test.
        if (LineListIteratorC* lines = model.GetLinesList()) {
            lines->Refresh(true);
        }
    }
}

void DataControllerC::OnSHF4Pressed()
{
    Open(CTL_Export, std::make_unique<ExportControllerC>(&GetLevelling()));
}

}  // namespace HRN
