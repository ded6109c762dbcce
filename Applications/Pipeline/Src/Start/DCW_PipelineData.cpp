/*
 * Asks for the pipeline data on two pages, the code data and the reference line, and lets the user
 * go on only when both pass their checks. F1 runs the checks in this order and turns to the first
 * page that fails. The code data page also leads to the roles of the codes by F3.
 */
#include "DCW_PipelineData.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "DCW_CodeMapping.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "DCW_ReferenceDialog.h"
#include "GMAT_Length.h"
#include "GUI_ComboBoxCtrl.h"

namespace DCW {

PipelineDataControllerC::PipelineDataControllerC(PipelineModelC* model)
{
    SetModel(model);
    SetTitle(StringC(APP_ID, TX_PipelineData));
    SetKey(F1, StringC(0, HT_Continue));
}

void PipelineDataControllerC::OnInitController()
{
    auto* model = static_cast<PipelineModelC*>(GetModel());
    // Kept as a member besides being added as a page, since F1 calls its Check.
    m_pCodeDataController = new CodeDataControllerC(model);
    VERIFY(AddPage(m_pCodeDataController, StringC(APP_ID, TX_CodeData)));
    m_pReferenceController = new ReferenceControllerC(model);
    VERIFY(AddPage(m_pReferenceController, StringC(APP_ID, TX_Line)));
    TabbedControllerC::OnInitController();
}

void PipelineDataControllerC::OnF1Pressed()
{
    if (!m_pCodeDataController->Check()) {
        SetActivePage(PG_CodeData);
    } else if (!m_pReferenceController->Check()) {
        SetActivePage(PG_Reference);
    } else {
        Close(EC_KEY_CONT);
    }
}

CodeDataControllerC::CodeDataControllerC(PipelineModelC* model) : TLY::CodeDataControllerC(model)
{
    constexpr int helpId = 202;
    GetCodeDataDialog()->SetHelpId(helpId, APP_ID);
    SetKey(F3, StringC(APP_ID, TX_Roles));
}

// Takes the input into the model first, as the validations work on the model. They stop at the
// first that fails, and the inventory data file counts only if item ids are used. OnPageActivated
// has to have run before, because it creates m_pUnit.
bool CodeDataControllerC::Check()
{
    auto& model = static_cast<PipelineModelC&>(GetInventoryModel());
    GetCodeDataDialog()->UpdateData();
    model.m_eDataFileUnit = m_pUnit->GetSelectedId();
    return model.ValidateCodelist() && model.ValidateCodeRulesFile() && model.ValidateCodeMapping() &&
           (!model.m_bUseItemId || model.ValidateInventoryDataFile());
}

/// Behind what every inventory asks.
void CodeDataControllerC::OnPageActivated()
{
    // The page can be activated more than once, but the line is added only the first time.
    if (m_pUnit != nullptr) {
        return;
    }
    auto* line = new GUI::ComboLineCtrlC(-1, StringC(APP_ID, TX_LengthsOfDataFiles), GUI::IC_ComboBox);
    m_pUnit = line->GetComboBoxInputCtrl();
    for (const int unit : {GMAT::LU_Metre, GMAT::LU_InternationalFoot, GMAT::LU_UsSurveyFoot}) {
        m_pUnit->AddItem(StringC(GMAT::GetLengthUnitInfo(unit).m_szShortName), unit);
    }
    m_pUnit->SetSelectedId(static_cast<PipelineModelC&>(GetInventoryModel()).m_eDataFileUnit);
    VERIFY(GetCodeDataDialog()->AddCtrl(line));
}

void CodeDataControllerC::OnF1Pressed()
{
    // Handed to the parent, so that F1 on this page checks the reference line too.
    static_cast<PipelineDataControllerC*>(GetParent())->OnF1Pressed();
}

void CodeDataControllerC::OnF3Pressed()
{
    auto& model = static_cast<PipelineModelC&>(GetInventoryModel());
    // First the input, so that the mapping is loaded with what the page shows now. The dialog for
    // the roles reads the mapping while it is built and is opened only if loading worked.
    GetCodeDataDialog()->UpdateData();
    if (model.LoadCodeMappingFromFile()) {
        Open(CTL_CodeMapping, std::make_unique<CodeMappingControllerC>(&model));
    }
}

ReferenceControllerC::ReferenceControllerC(PipelineModelC* model)
{
    SetModel(model);
    VERIFY(AddDialog(DLG_Alignement, new ReferenceDialogC(*model), true));
}

bool ReferenceControllerC::Check()
{
    auto* dialog = static_cast<ReferenceDialogC*>(GetDialog(DLG_Alignement));
    dialog->Init();  // the page may never have been shown
    return dialog->TakeLine();
}

}  // namespace DCW
