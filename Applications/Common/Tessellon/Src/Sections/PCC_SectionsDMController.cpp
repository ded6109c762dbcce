/*
 * Lists the cross sections with their chainage and number of points, and deletes the current one
 * after a question. Table and controller share one iterator, so the section that is deleted is the
 * one the iterator stands on.
 */
#include "PCC_SectionsDMController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ExitCode.h"
#include "GUI_ListDynCtrl.h"
#include "GUI_ListRow.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_TableDialog.h"
#include "PCC_AppModel.h"
#include "PCC_SectionListIterator.h"
#include "PCC_SectionsModel.h"
#include "PCC_Tokens.h"

namespace PCC {
namespace {

class SectionsDMListDynControl : public GUI::ListDynCtrlC {
public:
    explicit SectionsDMListDynControl(SectionListIterator& sections) : m_sections(sections)
    {
        AddCol(StringC(0, MD_GTK_CHAINAGE_TOK), C_Distance);
        AddCol(StringC(AT_AppId, MD_PCC_SEC_PTS_COUNT_TOK), C_Points);
        SetIterator(&sections);
    }

    // Reads m_sections rather than the iterator passed in; the constructor has set that same one
    // for the list.
    bool FillRow(GUI::ListIteratorC*, GUI::ListRowC* row) override
    {
        StringC points;
        points.Format(L"%d", static_cast<int>(m_sections.GetCurrentItem()->m_Points.GetPointCount()));
        row->SetItemText(C_Distance, m_sections.GetElementStr());
        row->SetItemText(C_Points, points);
        return true;
    }

private:
    enum { C_Distance = 0, C_Points = 1 };

    SectionListIterator& m_sections;
};

}  // namespace

void SectionsDMController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_PCC_SECTIONS_LIST_TOK));
    // Kept besides the dialog because the table has to be refreshed after a deletion.
    m_pList = new SectionsDMListDynControl(m_sections);
    VERIFY(AddDialog(DLG_Table, new GUI::TableDialogC(m_pList), true));
    SetFunctionKeys();
}

void SectionsDMController::SetFunctionKeys()
{
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F4, StringC(0, HT_Delete));
    ShowKey(F4, !m_sections.IsEmpty());  // removed, it would give way to that of the sections' view
    RefreshKeys();
}

void SectionsDMController::OnF1Pressed()
{
    VERIFY(Close(EC_KEY_CONT));
}

void SectionsDMController::OnF4Pressed()
{
    if (m_sections.IsDeletable() &&
        GUI::ShowHostMessage(HT_ConfirmDelete, {m_sections.GetElementStr()}) != GUI::MessageDialogC::MBR_No) {
        // The centre has to be noted before Delete, while the current item is still this section.
        static_cast<AppModel&>(*GetModel()).m_sectionsModel->m_Deleted.push_back(m_sections.GetCurrentItem()->m_Center);
        m_sections.Delete();
        m_pList->Refresh(true);
        // With the last section gone, F4 has to disappear.
        SetFunctionKeys();
    }
}

}  // namespace PCC
