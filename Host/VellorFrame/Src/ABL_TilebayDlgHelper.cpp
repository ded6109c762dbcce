/*
 * Offers the job's codes as a page of buttons, and two small screens that save and load code
 * templates. A chosen button writes its code into the survey model; the model's notification comes
 * back to the page, which marks the button in use. Codes set elsewhere arrive the same way.
 * Whether the page is wanted at all is a stored user switch.
 */
#include "ABL_TilebayDlgHelper.h"

#include "ABL_CodeTemplates.h"
#include "ABL_PointCodes.h"
#include "ABL_SurveyModel.h"
#include "ABL_UserSwitch.h"
#include "API_HostTexts.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Controller.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_GraphMenuDialog.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"

namespace ABL {
namespace {

// An item's id is its index in m_codes, so the list and the items have to be replaced together.
class CodeButtonsC : public GUI::GraphMenuDialogC {
public:
    explicit CodeButtonsC(SurveyModelC* model)
    {
        m_model.SetModel(model);
        m_codeObserver.Attach(model->GetSubject());
    }

    /// The job's codes and their order may have changed since the last showing.
    void RefreshControls() override
    {
        // The old items go by the old list's size, so this has to come before m_codes is
        // overwritten.
        for (size_t i = 0; i < m_codes.size(); ++i) {
            RemoveItem(static_cast<int>(i));
        }
        m_codes = CodeTemplatesC().GetCodes();
        // With quick codes switched off the list is empty, and GetDigits then finds no digits for
        // any button.
        const std::vector<StringC> quickCodes =
            UserSwitchC::IsOn(UserSwitchC::US_QuickCodes) ? GetCodeNames() : std::vector<StringC>();
        for (size_t i = 0; i < m_codes.size(); ++i) {
            const int id = static_cast<int>(i);
            AddItem(StringC(), StringC(), m_codes[i], GetDigits(quickCodes, m_codes[i]), 0, id);
        }
        // The items are new and carry no selection yet. Forgetting the shown code makes
        // ShowCodeInUse select it again even if it is the same as before.
        m_strShown = StringC();
        ShowCodeInUse();
        GraphMenuDialogC::RefreshControls();
    }

    void OnItemChosen(int itemId) override
    {
        // The id is looked up with at(), so one outside the list throws instead of reading past
        // its end.
        static_cast<SurveyModelC*>(m_model.GetModel())->SetCode(m_codes.at(itemId));
        GraphMenuDialogC::OnItemChosen(itemId);
    }

private:
    /// What to type for it.
    static StringC GetDigits(const std::vector<StringC>& quickCodes, const StringC& code)
    {
        // Places count from 1. In a list of 12, the code at index 4 gets place 5 and the digits
        // "05"; a code that is not in the list gets place 13, which the next line rejects.
        const auto place = std::ranges::find(quickCodes, code) - quickCodes.begin() + 1;
        // Two digits reach no further than 99, so the hundredth quick code and those after it get
        // no digits.
        const bool isTyped = place <= std::min<std::ptrdiff_t>(std::ssize(quickCodes), 99);
        return isTyped ? StringC((place < 10 ? "0" : "") + std::to_string(place)) : StringC();
    }

    /// Quick codes change it, too.
    void ShowCodeInUse()
    {
        const StringC code = static_cast<SurveyModelC*>(m_model.GetModel())->GetCodeName();
        // The model also notifies for changes such as annotations; comparing with m_strShown
        // avoids selecting the same button again. A code without a button leaves the former
        // selection as it is.
        if (const auto found = std::ranges::find(m_codes, code); code != m_strShown && found != m_codes.end()) {
            m_strShown = code;
            SetSelection(static_cast<int>(found - m_codes.begin()));
        }
    }

    GUI::ModelHandlerC m_model;
    OBS::ObserverC m_codeObserver{[this](int, int) { ShowCodeInUse(); }};
    std::vector<StringC> m_codes;
    StringC m_strShown;  ///< the code that is seen as chosen
};

/// Asks for a template's name.
class TemplateControllerC : public GUI::ControllerC {
public:
    // The input kind has to suit the subclass: saving reads the line's string input, loading its
    // combo box.
    TemplateControllerC(int titleToken, int inputKind)
        : m_pLine(new GUI::ComboLineCtrlC(1, StringC(0, HT_Name), inputKind))
    {
        auto* dialog = new GUI::StandardDialogC(StringC(0, titleToken));
        dialog->AddCtrl(m_pLine);
        AddDialog(1, dialog, true);
        SetKey(F1, StringC(0, HT_Continue));
    }

protected:
    GUI::ComboLineCtrlC* m_pLine;  ///< held by the dialog
};

// Stays open until a template is stored: an empty name is reported to the user, and a failed Save
// leaves the name there to be changed.
class SaveTemplateC : public TemplateControllerC {
public:
    SaveTemplateC() : TemplateControllerC(HT_StoreCodeTemplate, GUI::IC_String) {}

    void OnF1Pressed() override
    {
        const StringC name = m_pLine->GetStringInputCtrl()->GetString();
        if (name.IsEmpty()) {
            GUI::TellMissing(*m_pLine);
        } else if (CodeTemplatesC().Save(name)) {
            Close(EC_KEY_CONT);
        }
    }
};

// The names are read once, on construction, so a template saved later shows up in the next
// controller.
class LoadTemplateC : public TemplateControllerC {
public:
    LoadTemplateC() : TemplateControllerC(HT_LoadCodeTemplate, GUI::IC_ComboBox)
    {
        for (const StringC& name : CodeTemplatesC().GetNames()) {
            m_pLine->GetComboBoxInputCtrl()->AddItem(name);
        }
    }

    void OnF1Pressed() override
    {
        // Without a selection, as when there are no templates, the screen just closes and the
        // codes stay as they were.
        if (!m_pLine->IsEmpty()) {
            CodeTemplatesC().Use(m_pLine->GetComboBoxInputCtrl()->GetSelectedStr());
        }
        Close(EC_KEY_CONT);
    }
};

}  // namespace

TilebayDlgHelperC::TilebayDlgHelperC(SurveyModelC* model, GUI::TabbedDialogC* dialog, int, const StringC&,
                                     const StringC&)
    : m_pModel(model), m_pDialog(dialog)
{
}

bool TilebayDlgHelperC::IsOn()
{
    return UserSwitchC::IsOn(UserSwitchC::US_CodePage);
}

void TilebayDlgHelperC::SetOn(bool on)
{
    UserSwitchC::Set(UserSwitchC::US_CodePage, on);
}

bool TilebayDlgHelperC::IsAvailable() const
{
    // The page needs a model to write to, a dialog to sit in and the user's consent.
    return m_pModel != nullptr && m_pDialog != nullptr && IsOn();
}

GUI::DialogC* TilebayDlgHelperC::CreatePage(int, bool)
{
    // Checks the model alone; the dialog and the switch are left to IsAvailable, so a caller has
    // to ask there first.
    return m_pModel != nullptr ? new CodeButtonsC(m_pModel) : nullptr;
}

GUI::ControllerC* TilebayDlgHelperC::GetSaveTemplateController()
{
    return new SaveTemplateC;
}

GUI::ControllerC* TilebayDlgHelperC::GetLoadTemplateController()
{
    return new LoadTemplateC;
}

}  // namespace ABL
