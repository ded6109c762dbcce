/*
 * Lets the user choose the code rules file, whether items have ids, the inventory data file and
 * the way the next item id is counted. The dialog is filled from the model, and UpdateData carries
 * the choices back when the controller handles F1 or F5. F1 closes the controller once the model
 * has validated them. F5 opens the merging of files; if that ends with EC_KEY_CONT, the line for
 * the inventory data file is rebuilt from the model, with the merged file selected if one was
 * made.
 */
#include "TLY_CodeData.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GTK_FileComboLine.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbJob.h"
#include "TLY_AskJob.h"
#include "TLY_MergeFiles.h"
#include "TLY_Model.h"

namespace TLY {
namespace {

GTK::GtkFileComboLineC* MakeFileLine(int device, const StringC& extension, TextT label, TextT title,
                                     const StringC& selected)
{
    auto* line = new GTK::GtkFileComboLineC(device, L"Data/Inventory", extension);
    line->SetLabel(StringC(TEXTS, label));
    line->SetTitle(StringC(TEXTS, title));
    line->SetAllowDelete(true);
    line->SetOfferNone(true);
    line->SetFixedExtension(extension);
    line->SetSelectedFileName(selected);
    return line;
}

// Leaves name and device alone while the file is missing. With nothing selected the path is empty,
// and name becomes the HT_None text rather than an empty string; the device is taken over in that
// case too.
void TakeFile(const GTK::GtkFileComboLineC& line, StringC& name, ABL::AppSystemInfoC::eDevicesT& device)
{
    if (line.IsFileMissing()) {
        return;  // it stays chosen while its card is out
    }
    name = line.GetSelectedFilePath().IsEmpty() ? StringC(0, HT_None) : line.GetSelectedFileName();
    device = static_cast<ABL::AppSystemInfoC::eDevicesT>(line.GetDevice());
}

}  // namespace

CodeDataDialogC::CodeDataDialogC(InventoryModelC& model)
    : StandardDialogC(StringC(TEXTS, TX_CodeData)),
      m_model(model),
      m_useItemIdObserver([this](int, int) { EnableItemIds(); })
{
    constexpr int helpId = 2;
    SetHelpId(helpId, TEXTS);
}

void CodeDataDialogC::OnInitDialog()
{
    // Asked from the job whenever the dialog is set up, so the name in the model follows the job
    // and not an earlier choice.
    m_model.m_strCodelistName = AskJob([this] { return m_model.GetJob()->GetJob()->GetCodelistName(); });
    auto* codes = new GUI::ComboLineCtrlC(-1, StringC(TEXTS, TX_CodesOfJob), GUI::IC_String);
    codes->SetCtrlState(GUI::CS_FocusUnable);
    codes->SetText(m_model.m_strCodelistName);
    AddCtrl(codes);
    m_pCodeRulesFileCombo = MakeFileLine(m_model.m_eLastCodeRulesFilesDevice, L"xml", TX_CodeRules, TX_CodeRulesFiles,
                                         m_model.m_strLastCodeRulesFile);
    AddCtrl(m_pCodeRulesFileCombo);
    m_pUseItemIdCtrl = new GUI::CheckBoxCtrlC(StringC(TEXTS, TX_UseItemIds));
    m_pUseItemIdCtrl->SetValue(m_model.m_bUseItemId);
    // Attached after SetValue, so that setting the first value can't call EnableItemIds before the
    // two controls that it changes have been created below.
    m_useItemIdObserver.Attach(m_pUseItemIdCtrl->GetSubject());
    AddCtrl(m_pUseItemIdCtrl);
    m_pInventoryDataFileCombo = MakeFileLine(m_model.m_eLastInventoryDataFilesDevice, L"tly", TX_InventoryData,
                                             TX_InventoryDataFiles, m_model.m_strLastInventoryDataFile);
    AddCtrl(m_pInventoryDataFileCombo);
    m_pItemIdIncrementCtrl = new GUI::ComboLineCtrlC(-1, StringC(TEXTS, TX_NextItemId), GUI::IC_ComboBox);
    GUI::ComboBoxCtrlC& increment = *m_pItemIdIncrementCtrl->GetComboBoxInputCtrl();
    increment.AddItem(StringC(0, HT_ClassNone), II_None);
    increment.AddItem(StringC(TEXTS, TX_CountsUp), II_Up);
    increment.AddItem(StringC(TEXTS, TX_CountsDown), II_Down);
    increment.SetSelectedId(m_model.m_eItemIdIncrement);
    AddCtrl(m_pItemIdIncrementCtrl);
    VERIFY(Group(codes, m_pCodeRulesFileCombo));
    VERIFY(Group(m_pUseItemIdCtrl, m_pItemIdIncrementCtrl));
    // Brings the controls and F5 in line with the check box for the first time; later the observer
    // does it on each change.
    EnableItemIds();
    StandardDialogC::OnInitDialog();
}

// The inventory data file, the counting of ids and the merge key are of use only with item ids, so
// all three follow the check box.
void CodeDataDialogC::EnableItemIds()
{
    const bool isOn = m_pUseItemIdCtrl->IsChecked();
    const auto state = isOn ? GUI::CS_ReadWrite : GUI::CS_Disabled;
    m_pInventoryDataFileCombo->SetCtrlState(state);
    m_pItemIdIncrementCtrl->SetCtrlState(state);
    EnableKey(F5, isOn);
    RefreshKeys();
}

void CodeDataDialogC::UpdateData()
{
    m_model.m_bUseItemId = m_pUseItemIdCtrl->IsChecked();
    TakeFile(*m_pCodeRulesFileCombo, m_model.m_strLastCodeRulesFile, m_model.m_eLastCodeRulesFilesDevice);
    TakeFile(*m_pInventoryDataFileCombo, m_model.m_strLastInventoryDataFile, m_model.m_eLastInventoryDataFilesDevice);
    m_model.m_eItemIdIncrement = m_pItemIdIncrementCtrl->GetComboBoxInputCtrl()->GetSelectedId();
}

void CodeDataDialogC::OfferMergedFile()
{
    // Reading the flag also clears it, so a merged file is taken over once. m_mergedFile remembers
    // it apart from the dialog's choices, and DropChoices can put it back if the user then leaves
    // without confirming.
    if (std::exchange(m_model.m_bMergeFileCreated, false)) {
        m_model.m_mergedFile = DataFileT{m_model.m_merge.m_eMergeFileDevice, m_model.m_strMergeFileName};
        m_model.m_eLastInventoryDataFilesDevice = m_model.m_mergedFile->m_eDevice;
        m_model.m_strLastInventoryDataFile = m_model.m_mergedFile->m_strName;
    }
    auto* line = MakeFileLine(m_model.m_eLastInventoryDataFilesDevice, L"tly", TX_InventoryData, TX_InventoryDataFiles,
                              m_model.m_strLastInventoryDataFile);
    // The old line may be deleted only after the dialog has exchanged it for the new one. The
    // member must point to the new line before EnableItemIds uses it.
    if (VERIFY(ReplaceCtrl(m_pInventoryDataFileCombo, line))) {
        delete std::exchange(m_pInventoryDataFileCombo, line);
    }
    // The new line knows nothing of the check box yet.
    EnableItemIds();
}

CodeDataControllerC::CodeDataControllerC(InventoryModelC* model)
{
    SetModel(model);
    SetKey(F1, StringC(0, HT_Continue));
    auto* dialog = new CodeDataDialogC(*model);
    dialog->SetKey(F5, StringC(TEXTS, TX_Merge));
    VERIFY(AddDialog(DLG_CodeData, dialog, true));
}

InventoryModelC& CodeDataControllerC::GetInventoryModel() const
{
    return static_cast<InventoryModelC&>(*GetModel());
}

CodeDataDialogC* CodeDataControllerC::GetCodeDataDialog() const
{
    return static_cast<CodeDataDialogC*>(GetDialog(DLG_CodeData));
}

void CodeDataControllerC::OnF1Pressed()
{
    InventoryModelC& model = GetInventoryModel();
    GetCodeDataDialog()->UpdateData();
    // The inventory data file is validated only when item ids are in use. If a check fails, the
    // dialog stays open, but the model already holds the new choices.
    if (model.ValidateCodelist() && model.ValidateCodeRulesFile() &&
        (!model.m_bUseItemId || model.ValidateInventoryDataFile())) {
        Close(EC_KEY_CONT);
    }
}

void CodeDataControllerC::OnF5Pressed()
{
    // Cleared before the merge starts, so that a flag found set afterwards can only come from this
    // merge.
    GetInventoryModel().m_bMergeFileCreated = false;
    GetCodeDataDialog()->UpdateData();  // the file in use is protected
    Open(CTL_MergeFiles, std::make_unique<MergeFilesControllerC>(&GetInventoryModel()));
}

void CodeDataControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    if (id == CTL_MergeFiles && exitCode == EC_KEY_CONT) {
        GetCodeDataDialog()->OfferMergedFile();
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

}  // namespace TLY
