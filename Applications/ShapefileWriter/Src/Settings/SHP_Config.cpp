/*
 * Shows the export settings on three pages that share one ShpConfigModelC. The pages fill their
 * controls from the model in RefreshControls and put the values back in UpdateData, so the model
 * carries the state from page to page. The controller builds the pages and passes the archive of
 * stored settings on to the model.
 */
#include "SHP_Config.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "EXP_BaseConfig.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ListMultiColCtrl.h"
#include "GUI_StandardDialog.h"
#include "GUI_TableDialog.h"
#include "OBS_Observer.h"
#include "SHP_ConfigModel.h"

#include <algorithm>
#include <array>

namespace SHP {
namespace {

StringC Text(int token)
{
    return StringC(AT_ExportShp, token);
}

// The table m_boxes ties a flag of the model to its text and its check box, and the three methods
// just walk over it. Another kind of object needs a row there and a larger array size.
class ExportObjectsDlgC : public GUI::StandardDialogC {
public:
    explicit ExportObjectsDlgC(ShpConfigModelC* model) : m_pModel(model) {}

    void OnInitDialog() override
    {
        // Control ids count up from 1 in the order of the table.
        for (int id = 1; auto& [flag, token, box] : m_boxes) {
            box = new GUI::CheckBoxCtrlC(Text(token));
            AddCtrl(box, id++);
        }
        VERIFY(Group(m_boxes.front().m_pBox, m_boxes.back().m_pBox));
        StandardDialogC::OnInitDialog();
    }
    void RefreshControls() override
    {
        for (const auto& [flag, token, box] : m_boxes) {
            box->SetValue(m_pModel->IsExportFlagOn(flag));
        }
        StandardDialogC::RefreshControls();
    }
    void UpdateData() override
    {
        for (const auto& [flag, token, box] : m_boxes) {
            m_pModel->ModifyExportFlag(flag, box->IsChecked());
        }
    }

private:
    struct BoxT {
        unsigned m_uFlag;
        int m_iToken;
        GUI::CheckBoxCtrlC* m_pBox;  ///< held by the page
    };
    ShpConfigModelC* m_pModel;
    std::array<BoxT, 3> m_boxes{{{EXP::E_EXP_Points, P_SHP_POINTS_TOK, nullptr},
                                 {EXP::E_EXP_Lines, P_SHP_LINES_TOK, nullptr},
                                 {EXP::E_EXP_Areas, P_SHP_AREAS_TOK, nullptr}}};
};

class GeneralDlgC : public GUI::StandardDialogC {
public:
    explicit GeneralDlgC(ShpConfigModelC* model) : m_pModel(model) {}

    void OnInitDialog() override
    {
        m_pDimensions = new GUI::ComboLineCtrlC(1, Text(P_SHP_DIMENSIONS_TOK), GUI::IC_ComboBox);
        // The row ids are the stored values: 0 for 2D and 1 for 3D. UpdateData puts the selected
        // id into the model as it is, so changing these ids would change the meaning of settings
        // already saved.
        m_pDimensions->GetComboBoxInputCtrl()->AddItem(Text(V_SHP_2D_TOK), 0);
        m_pDimensions->GetComboBoxInputCtrl()->AddItem(Text(V_SHP_3D_TOK), 1);
        AddCtrl(m_pDimensions);
        m_pEncode = new GUI::CheckBoxCtrlC(Text(P_SHP_CFG_ENCODE_FIELD_TOK));
        AddCtrl(m_pEncode, 2);
        m_pEmpty = new GUI::CheckBoxCtrlC(Text(P_SHP_CFG_EXPORT_EMPTY_TOK));
        AddCtrl(m_pEmpty, 3);
        VERIFY(Group(m_pEncode, m_pEmpty));
        StandardDialogC::OnInitDialog();
    }
    void RefreshControls() override
    {
        m_pDimensions->GetComboBoxInputCtrl()->SetSelectedId(m_pModel->GetDimensions());
        m_pEncode->SetValue(m_pModel->IsEncodeFieldOn());
        m_pEmpty->SetValue(m_pModel->IsExportEmptyOn());
        StandardDialogC::RefreshControls();
    }
    void UpdateData() override
    {
        m_pModel->SetDimensions(m_pDimensions->GetComboBoxInputCtrl()->GetSelectedId());
        m_pModel->SetEncodeField(m_pEncode->IsChecked());
        m_pModel->SetExportEmpty(m_pEmpty->IsChecked());
    }

private:
    ShpConfigModelC* m_pModel;
    // Held by the page.
    GUI::ComboLineCtrlC* m_pDimensions = nullptr;
    GUI::CheckBoxCtrlC* m_pEncode = nullptr;
    GUI::CheckBoxCtrlC* m_pEmpty = nullptr;
};

/// The columns of the tables, each with a mark when it is written.
class ShpFieldTableDlgC : public GUI::TableDialogC {
public:
    enum ColumnT { CI_Name = 0, CI_FieldName = 1, CI_Export = 2 };

    explicit ShpFieldTableDlgC(ShpConfigModelC* model) : m_pModel(model) {}

    void OnInitDialog() override
    {
        // Texts with application 0 are named by number here, while the export's own go through
        // Text.
        constexpr int name = 9273;

        m_pList = new GUI::ListMultiColCtrlC;
        m_pList->AddCol(StringC(0, name), CI_Name);
        m_pList->AddCol(Text(MD_SHP_FIELDNAME_TOK), CI_FieldName);
        m_pList->AddCol(Text(MD_SHP_EXPORT_TOK), CI_Export);
        AddCtrl(m_pList, 1);
        m_listEvents.Attach(m_pList->GetSubject());
        SetKey(F4, Text(K_SHP_EXPORT_TOK));
        ShowAllKey();
        TableDialogC::OnInitDialog();
    }
    /// Also after a look at another page.
    void RefreshControls() override
    {
        // Read before Clear, so that the same row can be chosen again once the table is rebuilt.
        // Without a chosen row, as on the first call, the first field is taken; the list must
        // therefore hold at least one.
        const short chosen = m_pList->GetSelectedId();
        m_pList->Clear();
        for (const FieldConfig& field : m_pModel->GetFields()) {
            // The field id doubles as row id, which leads from a row straight back to its field.
            // It has to fit into a short and be above 0, since 0 and less count as no selection.
            const auto row = static_cast<short>(field.m_iId);
            m_pList->AddRow(row);
            m_pList->SetCellText(CI_Name, row, field.m_strText);
            m_pList->SetCellText(CI_FieldName, row, StringC(field.m_strName));
            Mark(row, field.m_bOn);
        }
        m_pList->SetSelectedId(chosen > 0 ? chosen : static_cast<short>(m_pModel->GetFields().front().m_iId));
        TableDialogC::RefreshControls();
    }
    void UpdateData() override
    {
        // Goes by the model's own ids, so GetField finds a field for each and its result needs no
        // null check.
        for (const FieldConfig& field : m_pModel->GetFields()) {
            m_pModel->GetField(field.m_iId)->m_bOn = m_pList->IsRowMarked(static_cast<short>(field.m_iId));
        }
    }
    // Changes the list alone; the model learns of it in UpdateData.
    void OnF4Pressed() override
    {
        if (const short row = m_pList->GetSelectedId(); row > 0) {
            Mark(row, !m_pList->IsRowMarked(row));
        }
    }
    void OnSHF5Pressed() override
    {
        // Flipped before it is used: with its start value of true, the first press takes the marks
        // off and the second sets them. Marks changed by hand don't affect it, so the key goes on
        // alternating.
        m_bAllOn = !m_bAllOn;
        for (const FieldConfig& field : m_pModel->GetFields()) {
            Mark(static_cast<short>(field.m_iId), m_bAllOn);
        }
        ShowAllKey();
    }

private:
    // Keeps the mark of a row and the yes or no beside it in step. Code that set the mark alone
    // would leave the old word standing, so the changes made on this page go through here.
    void Mark(short row, bool on)
    {
        constexpr int yes = 5077, no = 5078;

        m_pList->SetRowMark(row, on);
        m_pList->SetCellText(CI_Export, row, StringC(0, on ? yes : no));
    }
    void ShowAllKey()
    {
        // The key names what the next press will do, not the present state: while m_bAllOn is true
        // it offers none.
        constexpr int none = 4825, all = 5202;

        SetKey(SHIFT_F5, StringC(0, m_bAllOn ? none : all));
    }

    ShpConfigModelC* m_pModel;
    GUI::ListMultiColCtrlC* m_pList = nullptr;  ///< held by the page
    bool m_bAllOn = true;
    // Covers marks that the list changes by itself: the new mark is read back and Mark writes the
    // word to match. The handler uses m_pList, which is null at first, so OnInitDialog attaches it
    // after creating the list.
    OBS::ObserverC m_listEvents{[this](int event, int) {
        if (const short row = m_pList->GetSelectedId(); event == GUI::EV_Marked && row > 0) {
            Mark(row, m_pList->IsRowMarked(row));
        }
    }};
};

}  // namespace

ShpConfigControllerC::ShpConfigControllerC(ShpConfigModelC* model) : AppConfigControllerC(AT_ExportShp)
{
    VERIFY(SetModel(model));
    SetTitle(StringC(0, HT_SettingsTitle));
}

// The cast is unchecked. It holds as long as the model set in the constructor, whose type is fixed
// there, stays in place.
ShpConfigModelC* ShpConfigControllerC::GetConfigModel() const
{
    return static_cast<ShpConfigModelC*>(GetModel());
}

// The pages get the model's bare pointer and don't own it, so it has to outlive them.
void ShpConfigControllerC::OnInitController()
{
    AddPage(new ExportObjectsDlgC(GetConfigModel()), Text(TT_SHP_EXPORT_TOK));
    AddPage(new GeneralDlgC(GetConfigModel()), Text(TT_SHP_CFG_SHAPEFILE_TOK));
    AddPage(new ShpFieldTableDlgC(GetConfigModel()), Text(TT_SHP_CFG_PAGE_FIELDS_TOK));
    AppConfigControllerC::OnInitController();
}

// Fills the model, from the archive or with defaults when there is none. Id 1 matches the
// configuration id that the model gives itself; other ids are ignored. The result of Read can be
// dropped, because a failed Read sets the defaults itself.
void ShpConfigControllerC::UpdateModel(unsigned id, CPI::ArchiveC* archive)
{
    if (id != 1) {
        return;
    }
    if (archive == nullptr) {
        GetConfigModel()->SetDefaults();
    } else {
        GetConfigModel()->Read(*archive);
    }
}

// Goes the opposite way to UpdateModel: the model is written out to the archive. Without an
// archive there is nothing to do.
void ShpConfigControllerC::ReadModel(unsigned id, CPI::ArchiveC* archive)
{
    if (id == 1 && archive != nullptr) {
        GetConfigModel()->Write(*archive);
    }
}

}  // namespace SHP
