/*
 * Lets the user choose how the listed points are exported, builds the file in memory and writes
 * it. The dialog starts from the choices in the model, and UpdateData puts them back there before
 * MakeFile runs, because the export reads the model and not the controls. OnF1Pressed leads
 * through these steps and ends with a message on what was written, left out or changed. The
 * controller passes on changes of the controls to OnCtrlChanged, which keeps the dependent ones
 * consistent.
 */
#include "TLY_Export.h"

#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "CVT_Error.h"
#include "GMAT_Length.h"
#include "GUIEx_FileNewComboLineCtrl.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_Format.h"
#include "GUI_ProgressDialog.h"
#include "IO_Path.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "TLY_ItemExport.h"
#include "TLY_Message.h"
#include "TLY_Model.h"
#include "TLY_NewFileLines.h"
#include "TLY_PointList.h"
#include "TLY_TextLine.h"
#include "UTLEx_CheckFreeSpace.h"

namespace TLY {
namespace {

void Enable(GUI::BaseCtrlC* ctrl, bool enable)
{
    ctrl->SetCtrlState(enable ? GUI::CS_ReadWrite : GUI::CS_Disabled);
}

StringC GetText(const GUI::ComboLineCtrlC* line)
{
    return line->GetStringInputCtrl()->GetString();
}

int GetChoice(const GUI::ComboLineCtrlC* line)
{
    return line->GetComboBoxInputCtrl()->GetSelectedId();
}

/// What the list has and the file hasn't.
StringC DescribeLeftOut(const ExportT& file)
{
    // Each sentence brings its own leading space, so the result can be appended to another text as
    // it is. Counts of zero add nothing, and with both zero the text stays empty.
    StringC text;
    for (const auto& [count, sentence] :
         {std::pair(file.m_iWithoutCode, M_LeftWithoutCode), std::pair(file.m_iWithoutId, M_LeftWithoutId)}) {
        text += count > 0 ? L" " + GUI::FormatText(TEXTS, sentence, count) : StringC();
    }
    return text;
}

StringC GetFilter(int format)
{
    return format == EF_InventoryData ? L"*.tly" : L"*.csv";
}

}  // namespace

ExportDialogC::ExportDialogC(InventoryModelC& model) : StandardDialogC(StringC(TEXTS, TX_ExportItems)), m_model(model)
{
}

ExportDialogC::~ExportDialogC() = default;

GUI::ComboLineCtrlC* ExportDialogC::AddChoice(int label, std::initializer_list<int> entries, int chosen)
{
    // Only the text and the order of the entries reach the combo box, while the selection is set
    // by id. The order must therefore agree with the values kept in the model, such as
    // EF_InventoryData.
    auto* line = new GUI::ComboLineCtrlC(-1, StringC(TEXTS, label), GUI::IC_ComboBox);
    for (const int entry : entries) {
        line->GetComboBoxInputCtrl()->AddItem(StringC(TEXTS, entry));
    }
    line->GetComboBoxInputCtrl()->SetSelectedId(chosen);
    AddCtrl(line);
    return line;
}

GUI::CheckBoxCtrlC* ExportDialogC::AddCheckBox(int label, bool checked)
{
    auto* box = new GUI::CheckBoxCtrlC(StringC(TEXTS, label));
    box->SetValue(checked);
    AddCtrl(box);
    return box;
}

void ExportDialogC::OnInitDialog()
{
    m_pFormat =
        AddChoice(TX_Format, {TX_FormatData, TX_FormatNorthFirst, TX_FormatEastFirst}, m_model.m_lExportSelection);
    m_pFileLines = std::make_unique<NewFileLinesC>(m_model, *this, GetFilter(m_model.m_lExportSelection),
                                                   m_model.m_eExportDevice, m_model.m_lExportFileChoice);
    // The name comes first, since the extension is appended to it.
    m_pFileLines->GetName().SetNewFileName(m_model.m_oMeasJobHelper.GetJobName());
    m_pFileLines->GetName().AppendDefaultExtension();
    m_pFileLines->GetName().GetFileModel()->SetText(StringC(TEXTS, TX_ExportItems));
    m_pCompanyName = AddTextLine(*this, TX_Company, m_model.m_strExportCompanyName);
    // Starts empty each time, unlike the company name, which is taken from the model.
    m_pComment = AddTextLine(*this, TX_Comment, StringC());
    m_pItemIdAsKey = AddCheckBox(TX_ItemIdForPointId, m_model.m_bExportOption1);
    m_pTime = AddCheckBox(TX_WithTime, m_model.m_bExportOption2);
    m_pIncludePosition =
        AddCheckBox(m_model.m_bUseItemId ? TX_WithPointId : TX_WithCoordinates, m_model.m_bExportIncludePosition);
    m_pCoordinatesType = AddChoice(TX_Coordinates, {TX_Wgs84, TX_LocalGrid}, m_model.m_lExportCoordinatesType);
    VERIFY(Group(m_pIncludePosition, m_pCoordinatesType));
    // Last, because it uses the format, the file lines and nearly all the other controls made
    // above.
    OnCtrlChanged();
}

bool ExportDialogC::IsInventoryData() const
{
    return GetChoice(m_pFormat) == EF_InventoryData;
}

void ExportDialogC::OnCtrlChanged()
{
    const bool isData = IsInventoryData();
    // Read only while the box is enabled, since a text format forces the tick. Example: the box is
    // unticked for inventory data, so the model holds false. Changing to a text format ticks and
    // disables it. Changing back finds it still disabled, skips this read and restores the
    // unticked box from the model. Without the condition the forced tick would replace the user's
    // choice.
    if (m_pIncludePosition->GetCtrlState() == GUI::CS_ReadWrite) {
        m_model.m_bExportIncludePosition = m_pIncludePosition->IsChecked();
    }
    m_pIncludePosition->SetValue(!isData || m_model.m_bExportIncludePosition);  // a text always has them
    m_pFileLines->GetName().ChangeFilter(GetFilter(GetChoice(m_pFormat)));
    Enable(m_pCompanyName, isData);
    Enable(m_pComment, isData);
    Enable(m_pIncludePosition, isData);
    Enable(m_pItemIdAsKey, !isData && m_model.m_bUseItemId);
    // Must follow SetValue above, whose tick it reads. Only inventory data without positions has
    // no use for the type of coordinates.
    Enable(m_pCoordinatesType, !isData || m_pIncludePosition->IsChecked());
}

StringC ExportDialogC::GetPath() const
{
    return m_pFileLines->GetName().GetNewFilePath();
}

void ExportDialogC::UpdateData()
{
    // The choice to include positions is absent here because OnCtrlChanged already keeps it in the
    // model.
    m_model.m_lExportSelection = GetChoice(m_pFormat);
    m_model.m_eExportDevice = m_pFileLines->GetDevice();
    m_model.m_lExportFileChoice = m_pFileLines->GetFolder();
    m_model.m_strExportCompanyName = GetText(m_pCompanyName);
    m_model.m_strExportComment = GetText(m_pComment);
    m_model.m_bExportOption1 = m_pItemIdAsKey->IsChecked();
    m_model.m_bExportOption2 = m_pTime->IsChecked();
    m_model.m_lExportCoordinatesType = GetChoice(m_pCoordinatesType);
}

ExportControllerC::ExportControllerC(InventoryModelC* model)
{
    SetModel(model);
    SetKey(F1, StringC(TEXTS, TX_Export));
}

InventoryModelC& ExportControllerC::GetInventoryModel() const
{
    return static_cast<InventoryModelC&>(*GetModel());
}

ExportDialogC* ExportControllerC::CreateExportDialog()
{
    return new ExportDialogC(GetInventoryModel());
}

void ExportControllerC::OnInitController()
{
    VERIFY(AddDialog(DLG_Export, CreateExportDialog(), true));
}

void ExportControllerC::OnUserEvent(int event, int)
{
    if (event == EV_Chosen || event == EV_Ticked) {
        GetExportDialog().OnCtrlChanged();
    }
}

ExportDialogC& ExportControllerC::GetExportDialog() const
{
    return static_cast<ExportDialogC&>(*GetDialog(DLG_Export));
}

std::optional<ExportT> ExportControllerC::MakeFile(GUI::ProgressDialogC& progress)
{
    const InventoryModelC& model = GetInventoryModel();
    // Plain pointers to the rows of the list, which must stay in place until ExportItems returns.
    std::vector<const PointRowDataC*> points;
    for (int i = 0; i < model.m_pPointListIter->GetItemCount(); ++i) {
        points.push_back(model.m_pPointListIter->GetPointRowData(i));
    }
    try {
        return ExportItems(model, points,
                           {GetAdditionalHeader(), [this](const auto& point) { return GetAdditionalItemData(point); },
                            [this](const auto& point) { return GetAdditionalAttributeData(point); }},
                           [&](int items) {
                               // Whole percent, rounded down: 3 of 8 points give 300 / 8 = 37.
                               // Returning false tells the export that the user has cancelled.
                               progress.SetProgress(items * 100 / static_cast<int>(points.size()));
                               return !progress.IsCancelled();
                           });
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
    } catch (const CVT::ErrorC& error) {
        GUI::ShowHostMessage(CVT::ErrorC::GetMessageNumber(error.GetCode()));
    }
    // Reached only after an error was reported above, so the caller can return without a message
    // of its own.
    return std::nullopt;
}

void ExportControllerC::OnF1Pressed()
{
    const InventoryModelC& model = GetInventoryModel();
    ExportDialogC& dialog = GetExportDialog();
    dialog.UpdateData();
    // The model has taken over the choices by now, even if a failed check ends the export here.
    if (!VERIFY(model.m_pPointListIter != nullptr) || !GUI::CheckInputs(dialog)) {
        return;
    }
    std::optional<ExportT> file;
    {
        // The block ends the life of the progress dialog before any result is told; the file is
        // declared outside so that it outlasts it.
        GUI::ProgressDialogC progress;
        progress.SetTitle(StringC(TEXTS, TX_ExportItems));
        progress.Show();
        file = MakeFile(progress);
        if (!file || progress.IsCancelled()) {
            return;  // what failed was told
        }
    }
    const StringC path = dialog.GetPath();
    // Without items no file is written, and the message gives the reasons for those left out. The
    // screen closes only after a successful write; otherwise it stays open with its choices.
    if (file->m_iItems == 0) {
        GUI::Tell(8455, StringC(TEXTS, M_NothingToExport) + DescribeLeftOut(*file));
    } else if (UTLEx::WriteFile(path, file->m_bytes)) {
        GUI::Tell(8454, DescribeResult(*file, IO::Path::GetFileName(path)), GUI::MessageDialogC::MT_Information);
        Close(EC_KEY_CONT);
    }
}

StringC ExportControllerC::DescribeResult(const ExportT& file, const StringC& fileName) const
{
    const InventoryModelC& model = GetInventoryModel();
    StringC text = GUI::FormatText(TEXTS, M_Exported, file.m_iItems, fileName) + DescribeLeftOut(file);
    // Puts a space before each sentence but adds nothing for an empty one, so optional parts such
    // as the filter text leave no gap.
    const auto add = [&text](const StringC& sentence) { text += (sentence.IsEmpty() ? L"" : L" ") + sentence; };
    add(model.GetFilterText());
    // The format is tested first because a text has coordinates even when the model's flag is
    // false. For the local grid the unit is that of the coordinates, otherwise that of the heights
    // alone.
    if (model.m_lExportSelection != EF_InventoryData || model.m_bExportIncludePosition) {
        const bool isGrid = model.m_lExportCoordinatesType == EC_LocalGrid;
        const StringC unit(GMAT::GetLengthUnitInfo(model.GetExportUnit()).m_szShortName);
        add(GUI::FormatText(TEXTS, isGrid ? M_UnitOfCoordinates : M_UnitOfHeights, unit));
    }
    if (file.m_iReplaced > 0) {
        add(GUI::FormatText(TEXTS, M_LettersReplaced, file.m_iReplaced));
    }
    if (file.m_iSameId > 0) {
        add(GUI::FormatText(TEXTS, M_SameIdInFile, file.m_iSameId));
    }
    if (file.m_bNotes) {
        add(StringC(TEXTS, M_NotesElsewhere));
    }
    return text;
}

}  // namespace TLY
