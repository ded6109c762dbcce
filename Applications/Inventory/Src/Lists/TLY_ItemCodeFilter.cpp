/*
 * Edits the code filter of the point list, which is either one code or, with the check box ticked,
 * a set of codes. The dialog works on copies, a code model for the field and one line for each
 * code of the set, and F1 writes them back through UpdateData. Adding, removing and other input
 * end in RefreshFilterKeys, which fits the visible lines and the keys to the code in the field.
 */
#include "TLY_ItemCodeFilter.h"

#include "ABL_CommonSurveyModel.h"
#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"
#include "TLY_Message.h"
#include "TLY_Model.h"

#include <algorithm>

namespace TLY {

// The code field has two uses: it holds the single filter code, or the code that F2 adds and F4
// removes. A line in m_codes is also a control of the dialog, so both have to change together.
class ItemCodeFilterControllerC::ItemCodeFilterDialogC : public GUI::StandardDialogC {
public:
    static constexpr std::size_t MOST_CODES = 30;

    explicit ItemCodeFilterDialogC(InventoryModelC& model)
        : StandardDialogC(StringC(TEXTS, TX_CodeFilter)),
          m_model(model),
          m_pCodeModel(new ABL::CommonSurveyModelC),
          m_pInstruction(new GUI::TextCtrlC),
          m_pSeveral(new GUI::CheckBoxCtrlC(StringC(TEXTS, TX_SeveralCodes)))
    {
        constexpr int helpId = 9;
        SetHelpId(helpId, TEXTS);
        m_codeHolder.SetModel(m_pCodeModel);
        const auto& codes = model.m_oFilterCodelist.GetCodes();
        // In the mode for several codes the field starts with the first of the set, so a set of A
        // and B opens with A and with F4 ready to remove it.
        m_pCodeModel->SetCode(model.m_bFilterMultipleCodes && !codes.empty() ? codes.front().GetName()
                                                                             : model.m_strFilterCode);
        AddCtrl(m_pInstruction);
        AddCtrl(ABL::CreateCtrl(ABL::SMC_TYP_PointCode, m_pCodeModel), ABL::SMC_TYP_PointCode);
        AddCtrl(m_pSeveral);
        m_pSeveral->SetValue(model.m_bFilterMultipleCodes);
        for (const CodeC& code : codes) {
            AddCode(code.GetName());
        }
        ShowMode();
    }

    StringC GetCode() const { return m_pCodeModel->GetCodeName(); }
    bool IsSeveral() const { return m_pSeveral->IsChecked(); }
    std::size_t CountCodes() const { return m_codes.size(); }
    bool HasCode(const StringC& code) const
    {
        return std::ranges::find(m_codes, code, &CodeLineC::GetLabel) != m_codes.end();
    }

    // Does not look for duplicates itself; F2 is enabled just for a code that is neither empty nor
    // listed.
    void AddCode(const StringC& code)
    {
        auto* line = new CodeLineC(code);
        AddCtrl(line);
        m_codes.push_back(line);
    }

    void RemoveCode(const StringC& code)
    {
        // The predicate has side effects, which works because it is applied exactly once to each
        // element. RemoveCtrl comes before the delete, so that the dialog does not keep a control
        // that is gone.
        std::erase_if(m_codes, [&](CodeLineC* line) {
            const bool isRemoved = line->GetLabel() == code;
            if (isRemoved) {
                RemoveCtrl(line);
                delete line;
            }
            return isRemoved;
        });
    }

    void RemoveAllCodes()
    {
        while (!m_codes.empty()) {
            RemoveCode(m_codes.back()->GetLabel());
        }
    }

    // Without the tick the lines are hidden but stay in m_codes. They come back with the next
    // tick, and UpdateData stores them in either mode.
    void ShowMode()
    {
        m_pInstruction->SetText(StringC(TEXTS, IsSeveral() ? TX_FilterCodes : TX_FilterOneCode));
        for (CodeLineC* line : m_codes) {
            line->Show(IsSeveral());
        }
        if (!m_codes.empty()) {
            // The last line changes when codes are added or removed, so the grouping is made anew
            // on each call. Without lines there is nothing to group.
            VERIFY(Group(m_pSeveral, m_codes.back()));
        }
    }

    void UpdateData() override
    {
        m_model.m_bFilterMultipleCodes = IsSeveral();
        m_model.m_strFilterCode = GetCode();
        m_model.m_oFilterCodelist.Clear();
        for (const CodeLineC* line : m_codes) {
            m_model.m_oFilterCodelist.AddCode(CodeC(line->GetLabel()));
        }
    }

private:
    /// A name that is only shown.
    class CodeLineC : public GUI::ComboLineCtrlC {
    public:
        explicit CodeLineC(const StringC& code) : ComboLineCtrlC(-1, code, GUI::IC_String)
        {
            SetCtrlState(GUI::CS_FocusUnable);
        }
    };

    InventoryModelC& m_model;
    ABL::CommonSurveyModelC* m_pCodeModel;
    GUI::ModelHandlerC m_codeHolder;
    // The dialog's.
    GUI::TextCtrlC* m_pInstruction;
    GUI::CheckBoxCtrlC* m_pSeveral;
    std::vector<CodeLineC*> m_codes;
};

ItemCodeFilterControllerC::ItemCodeFilterControllerC(InventoryModelC* model)
{
    constexpr int add = 4754;
    constexpr int remove = 6913;
    SetModel(model);
    SetKey(F1, StringC(0, HT_Ok));
    SetKey(F2, StringC(0, add));
    SetKey(F4, StringC(0, remove));
    SetKey(F5, StringC(0, HT_Clear));
    VERIFY(AddDialog(DLG_Filter, new ItemCodeFilterDialogC(*model), true));
    RefreshFilterKeys();
}

ItemCodeFilterControllerC::ItemCodeFilterDialogC& ItemCodeFilterControllerC::GetFilterDialog() const
{
    return static_cast<ItemCodeFilterDialogC&>(*GetDialog(DLG_Filter));
}

// With A and B listed and the box ticked, entering C enables F2 and disables F4, entering A does
// the reverse, and an empty field disables both. Without the tick F2, F4 and F5 are all off.
void ItemCodeFilterControllerC::RefreshFilterKeys()
{
    ItemCodeFilterDialogC& dialog = GetFilterDialog();
    dialog.ShowMode();
    const bool hasCode = dialog.HasCode(dialog.GetCode());
    const bool isCode = dialog.IsSeveral() && !dialog.GetCode().IsEmpty();
    EnableKey(F2, isCode && !hasCode);
    EnableKey(F4, isCode && hasCode);
    EnableKey(F5, dialog.IsSeveral() && dialog.CountCodes() > 0);
    RefreshKeys();
}

void ItemCodeFilterControllerC::OnUserEvent(int, int)
{
    // The event does not matter, since the keys are worked out from the present state of the
    // controls.
    RefreshFilterKeys();
}

void ItemCodeFilterControllerC::OnF1Pressed()
{
    GetFilterDialog().UpdateData();
    Close(EC_KEY_CONT);
}

void ItemCodeFilterControllerC::OnF2Pressed()
{
    const StringC code = GetFilterDialog().GetCode();
    // F2 stays enabled at the limit, so an attempt to add the 31st code brings this message and
    // leaves the set as it is.
    if (GetFilterDialog().CountCodes() >= ItemCodeFilterDialogC::MOST_CODES) {
        Tell(8444, M_FilterFull, code);
        return;
    }
    GetFilterDialog().AddCode(code);
    RefreshFilterKeys();
}

void ItemCodeFilterControllerC::OnF4Pressed()
{
    GetFilterDialog().RemoveCode(GetFilterDialog().GetCode());
    RefreshFilterKeys();
}

void ItemCodeFilterControllerC::OnF5Pressed()
{
    GetFilterDialog().RemoveAllCodes();
    RefreshFilterKeys();
}

}  // namespace TLY
