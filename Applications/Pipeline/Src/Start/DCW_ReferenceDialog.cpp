/*
 * Lets the user choose the reference line, shows its type, length and start chainage, and takes
 * the source of the design height. Opening the page, coming back to it and a notice from the line
 * control all lead to ShowLine, which builds the current line's geometry just to display it.
 * TakeLine is the step that commits: it builds the geometry again and puts the line and the height
 * source into the pipeline model. The caller has to heed its result, since false means that the
 * choice was not taken.
 */
#include "DCW_ReferenceDialog.h"

#include "API_HostTexts.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "GTK_Model.h"
#include "GTK_References.h"
#include "GTK_ReferencesList.h"
#include "GUI_ComboBoxCtrl.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbFeature.h"

#include <utility>

namespace DCW {
namespace {

GUI::ComboLineCtrlC* AddOutput(GUI::StandardDialogC& page, TextT label, int kind)
{
    auto* line = new GUI::ComboLineCtrlC(label, StringC(APP_ID, label), kind);
    line->SetCtrlState(GUI::CS_FocusUnable);
    page.AddCtrl(line);
    return line;
}

}  // namespace

ReferenceDialogC::ReferenceDialogC(PipelineModelC& model) : m_model(model)
{
    constexpr int helpId = 203;
    SetHelpId(helpId, APP_ID);
}

void ReferenceDialogC::OnInitDialog()
{
    m_pLineName = new GTK::GtkReferenceComboLineC(&m_model.GetGtkModel());
    m_pLineName->SetLabel(StringC(APP_ID, TX_ReferenceLine));
    AddCtrl(m_pLineName, TX_ReferenceLine);
    m_lineObserver.Attach(m_pLineName->GetSubject());
    m_pLineType = AddOutput(*this, TX_LineKind, GUI::IC_String);
    m_pLineLength = AddOutput(*this, TX_LineLength, GUI::IC_Distance);
    m_pStartChainage = AddOutput(*this, TX_StartChainage, GUI::IC_Chainage);
    m_pHeight = new GUI::ComboLineCtrlC(TX_DesignHeightFrom, StringC(APP_ID, TX_DesignHeightFrom), GUI::IC_ComboBox);
    m_pHeight->GetComboBoxInputCtrl()->AddItem(StringC(APP_ID, TX_HeightFromLine), DHS_Line);
    m_pHeight->GetComboBoxInputCtrl()->AddItem(StringC(APP_ID, TX_HeightTyped), DHS_UserEntered);
    m_pHeight->GetComboBoxInputCtrl()->AddItem(StringC(APP_ID, TX_HeightOfStart), DHS_StartPoint);
    m_pHeight->GetComboBoxInputCtrl()->SetSelectedId(m_model.m_eDesignHeightSource);
    AddCtrl(m_pHeight);
    StandardDialogC::OnInitDialog();
    // ShowLine touches all the output controls, so this call has to follow their creation.
    ShowLine();
    const GTK::GtkModelC& gtk = m_model.GetGtkModel();
    const StringC& before = gtk.m_strLastReferenceName;
    // A line counts as gone when a real name is remembered but the model has no current feature.
    // An empty name or the text for none means that no line was in use, so nothing is missed.
    m_bLineGone = !before.IsEmpty() && before != StringC(0, HT_None) && gtk.GetCurrentFeatureRef().IsNull();
}

/// The line may have been edited in the list.
void ReferenceDialogC::OnDialogActivated()
{
    StandardDialogC::OnDialogActivated();
    ShowLine();
}

void ReferenceDialogC::ShowLine()
{
    m_pLineName->GetReferenceComboBox()->GetListIterator();
    GTK::GtkModelC& gtk = m_model.GetGtkModel();
    const bool isBuilt = !gtk.GetCurrentFeatureRef().IsNull() && gtk.CreateReferenceGeometry(false);
    const GTK::GtkReferenceGeometryC* line = isBuilt ? gtk.GetReferenceGeometry() : nullptr;
    // Without a line the height source is hidden as well, though TakeLine still reads its
    // selection.
    for (GUI::ComboLineCtrlC* output : {m_pLineType, m_pLineLength, m_pStartChainage, m_pHeight}) {
        output->Show(line != nullptr);
    }
    if (line != nullptr) {
        m_pLineType->SetText(gtk.m_poReferencesListIter->GetTypeText());
        m_pLineLength->SetValue(line->GetLength());
        m_pStartChainage->SetValue(line->GetStartChainage());
    }
}

bool ReferenceDialogC::TakeLine()
{
    m_pLineName->GetReferenceComboBox()->GetListIterator();
    GTK::GtkModelC& gtk = m_model.GetGtkModel();
    // Cleared first, so that a failed build leaves the model without a line and not with the one
    // before.
    m_model.m_refReferenceLine = {};
    if (!gtk.CreateReferenceGeometry(true)) {
        return false;
    }
    m_model.m_refReferenceLine = gtk.GetCurrentFeatureRef();
    if (const ODM::DbFeatureRefC& line = m_model.m_refReferenceLine; !line.IsNull()) {
        // A typed design height belongs to one job and one line. The key joins both paths and the
        // line's id: the same line in the same job keeps the height, another line or job drops it.
        // With no line chosen, key and height stay as they are.
        const StringC use = m_model.GetJob()->GetPath() + L"," + line.GetDatabase()->GetPath() + L"," +
                            StringC(std::to_string(line.GetUniqueId()));
        if (std::exchange(m_model.m_strHeightUse, use) != use) {
            m_model.m_userDesignHeight.reset();
        }
    }
    // Nobody measures a day without chainages because another control job is in use, or was: the name stays.
    if (m_bLineGone && m_model.m_refReferenceLine.IsNull()) {
        // The flag is set before the answer is known, and it lives in the model. The question
        // therefore comes once, and a later call with the line still missing passes without it.
        if (!std::exchange(m_model.m_bLineMissed, true) && !Ask(8547, M_LineGone, gtk.m_strLastReferenceName)) {
            return false;
        }
    } else {
        m_model.m_bLineMissed = false;
        gtk.m_strLastReferenceName =
            gtk.GetReferenceGeometry() != nullptr ? gtk.GetReferenceGeometry()->GetName() : StringC(0, HT_None);
    }
    m_model.m_eDesignHeightSource = m_pHeight->GetComboBoxInputCtrl()->GetSelectedId();
    return true;
}

}  // namespace DCW
