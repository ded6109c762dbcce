/*
 * Puts a single colour scale control into a dialog of its own and agrees to run just as a tab;
 * whoever owns the page fills the control through its getter.
 */
#include "PCC_ColorScalePage.h"

#include "API_Assert.h"
#include "GUI_Dialog.h"
#include "GUI_Layout.h"
#include "PCC_ColorScaleCtrl.h"
#include "PCC_Tokens.h"

namespace PCC {

ColorScalePage::ColorScalePage() : m_pColorScaleCtrl(new ColorScaleCtrl(AT_AppId))
{
    m_pColorScaleCtrl->SetId(1);
    auto* layout = new GUI::LayoutC(1);
    layout->Add(m_pColorScaleCtrl);
    auto* dialog = new GUI::DialogC;
    dialog->SetLayout(layout);
    VERIFY(AddDialog(1, dialog, true));
}

bool ColorScalePage::CanRun(WhereToRunFlagT where)
{
    return (where & WTR_TabbedDialog) != 0;
}

}  // namespace PCC
