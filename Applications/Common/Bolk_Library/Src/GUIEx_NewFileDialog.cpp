#include "GUIEx_NewFileDialog.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUIEx_FileComboModel.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"

namespace GUIEx {
namespace {

GUI::EditStringCtrlC* GetNameInput(const GUI::DialogC& dialog)
{
    const auto* line = dynamic_cast<GUI::ComboLineCtrlC*>(dialog.GetFirstCtrl());
    VERIFY(line != nullptr);
    return line != nullptr ? line->GetStringInputCtrl() : nullptr;
}

}  // namespace

bool NewFileDialogC::SetModel(GUI::ModelC* model)
{
    const bool fits = dynamic_cast<FileComboModelC*>(model) != nullptr;
    VERIFY(fits);
    return fits && ModelHandlerC::SetModel(model);
}

void NewFileDialogC::OnInitDialog()
{
    constexpr int longestName = 255;

    const auto* model = static_cast<FileComboModelC*>(GetModel());
    VERIFY(model != nullptr);
    if (model == nullptr) {
        return;
    }
    SetTitle(model->m_sNewFileTitle);
    auto* line = new GUI::ComboLineCtrlC(0, StringC(0, HT_NewFile), GUI::IC_String);
    line->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_FileName);
    line->GetStringInputCtrl()->SetCharsCountMax(longestName);
    AddCtrl(line);
    StandardDialogC::OnInitDialog();
}

void NewFileDialogC::RefreshControls()
{
    StandardDialogC::RefreshControls();
    const auto* model = static_cast<FileComboModelC*>(GetModel());
    if (auto* input = GetNameInput(*this); input != nullptr && model != nullptr) {
        input->SetString(model->m_sNewFileName);
    }
}

void NewFileDialogC::UpdateData()
{
    auto* model = static_cast<FileComboModelC*>(GetModel());
    if (const auto* input = GetNameInput(*this); input != nullptr && model != nullptr) {
        model->m_sNewFileName = input->GetString();
    }
}

}  // namespace GUIEx
