/*
 * Ties the roles of pipeline items, such as joint, weld or loose end, to point codes and
 * attributes of the job. A constant table decides which lines the dialog has and in what order;
 * code lines are filled from the job's code descriptors, and the attribute lines below are
 * refilled whenever another code is chosen. Choices stay in the controls until F1 calls
 * UpdateData, which writes them to the model's code mapping. A mapping loaded from a code rules
 * file is only shown. The mapping has to be there before the controller is built, since the dialog
 * reads it while it is constructed.
 */
#include "DCW_CodeMapping.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"
#include "OBS_Observer.h"
#include "ODM_DbCodeDescriptor.h"
#include "TLY_AskJob.h"

#include <map>
#include <set>

namespace DCW {
namespace {

// One line of the dialog. Rows of the same owner have to stand together in ROWS with the code
// first, because the dialog groups everything from the code's line to the last line of that owner.
struct RowT {
    RoleT m_role;
    TextT m_label;
    RoleT m_owner;            ///< itself for a code
    bool m_bChoices = false;  ///< attributes with a list of values, too
    bool m_bReal = false;     ///< numbers alone, else all but those
};

/// From top to bottom. Intersections have no place here.
constexpr RowT ROWS[] = {
    {CMI_JOINT, TX_RoleJoint, CMI_JOINT},
    {CMI_JOINT_LENGTH, TX_RoleJointLength, CMI_JOINT, false, true},
    {CMI_WELD, TX_RoleWeld, CMI_WELD},
    {CMI_WELD_LOCATION, TX_RoleWeldLocation, CMI_WELD, true},
    {CMI_WELD_JOINT_BEHIND, TX_RoleWeldJointBehind, CMI_WELD},
    {CMI_WELD_JOINT_AHEAD, TX_RoleWeldJointAhead, CMI_WELD},
    {CMI_WELD_DEPTH_OF_COVER, TX_RoleWeldCover, CMI_WELD, false, true},
    {CMI_LOOSE_END, TX_RoleLooseEnd, CMI_LOOSE_END},
    {CMI_LOOSE_END_LOCATION, TX_RoleLooseEndLocation, CMI_LOOSE_END, true},
    {CMI_LOOSE_END_JOINT_ID, TX_RoleLooseEndJoint, CMI_LOOSE_END},
    {CMI_PUP, TX_RolePup, CMI_PUP},
    {CMI_FIELD_BEND, TX_RoleFieldBend, CMI_FIELD_BEND},
    {CMI_MANUFACTURED_BEND, TX_RoleManufacturedBend, CMI_MANUFACTURED_BEND},
    {CMI_BEND_POINT, TX_RoleBendPoint, CMI_BEND_POINT},
    {CMI_BEND_POINT_BEND_ID, TX_RoleBendPointBend, CMI_BEND_POINT},
    {CMI_GROUND_POINT, TX_RoleGround, CMI_GROUND_POINT},
};

class CodeMappingDialogC : public GUI::StandardDialogC {
public:
    explicit CodeMappingDialogC(PipelineModelC& model)
        : StandardDialogC(StringC(APP_ID, TX_RolesTitle)),
          m_model(model),
          m_bReadOnly(model.GetCodeMapping()->IsLoadedFromCodeRulesFile())
    {
        constexpr int helpId = 211;
        SetHelpId(helpId, APP_ID);
        AddCtrl(new GUI::TextCtrlC(StringC(APP_ID, TX_RolesInstruction)));
        for (const RowT& row : ROWS) {
            AddRow(row);
        }
        // A second pass, because grouping and listing look up the attribute lines of a code, and
        // these come after it in ROWS. In the first pass m_lines.at would throw for them.
        for (const RowT& row : ROWS) {
            if (row.m_role == row.m_owner) {
                VERIFY(Group(m_lines[row.m_role], GetLastOf(row.m_role)));
                ListAttributes(row.m_role);
            }
        }
    }

    void UpdateData() override
    {
        // The lines are plain strings in this case and have no combo box to read.
        if (m_bReadOnly) {
            return;
        }
        for (const auto& [role, line] : m_lines) {
            // Attributes are hidden while their code is set to none; the mapping then keeps the
            // names it has for them.
            if (!line->IsHidden()) {
                m_model.GetCodeMapping()->SetCodelistName(role, line->GetComboBoxInputCtrl()->GetSelectedStr());
            }
        }
    }

private:
    void AddRow(const RowT& row)
    {
        const int kind = m_bReadOnly ? GUI::IC_String : GUI::IC_ComboBox;
        auto* line = new GUI::ComboLineCtrlC(row.m_role, StringC(APP_ID, row.m_label), kind);
        const StringC name = m_model.GetCodeMapping()->GetCodelistName(row.m_role);
        // Has to come before Fill, which finds the line by its role.
        m_lines[row.m_role] = line;
        AddCtrl(line);
        if (m_bReadOnly) {
            line->SetCtrlState(GUI::CS_FocusUnable);
            line->SetText(name);
        } else if (row.m_role == row.m_owner) {
            Fill(row.m_role, GetPointCodes(), name);
            // Attached after filling, so that nothing Fill does to the box can start
            // ListAttributes while the attribute lines are still missing.
            m_codeObserver.Attach(line->GetSubject());
        } else {
            // Only the stored name for now. ListAttributes reads it back from the box as the shown
            // choice and then puts in the real list.
            Fill(row.m_role, {name}, name);
        }
    }

    // The last match in ROWS wins: for CMI_WELD that is the line of CMI_WELD_DEPTH_OF_COVER, for
    // CMI_PUP, which has no attributes, its own line.
    GUI::ComboLineCtrlC* GetLastOf(RoleT code) const
    {
        GUI::ComboLineCtrlC* last = nullptr;
        for (const RowT& row : ROWS) {
            last = row.m_owner == code ? m_lines.at(row.m_role) : last;
        }
        return last;
    }

    // Rebuilds the box with "none" on top and the names below in the order of the set. Empty names
    // and a second "none" are left out, and a selection that is not in the list falls back to
    // "none".
    void Fill(RoleT role, const std::set<StringC>& names, const StringC& selected)
    {
        const StringC none(0, HT_None);
        GUI::ComboBoxCtrlC* box = m_lines.at(role)->GetComboBoxInputCtrl();
        box->Clear();
        box->AddItem(none);
        for (const StringC& name : names) {
            if (!name.IsEmpty() && name != none) {
                box->AddItem(name);
            }
        }
        if (!box->SetSelectedStr(selected)) {
            box->SetSelectedStr(none);
        }
    }

    std::set<StringC> GetPointCodes() const
    {
        return TLY::AskJob([this] {
            std::set<StringC> names;
            for (auto code = ODM::DbCodeDescriptorExtentC(m_model.GetJob()).Query(); !code.IsAtEnd(); code.Next()) {
                if (code.Get()->GetKind() == ODM::DbCodeDescriptorC::CK_Point) {
                    names.insert(code.Get()->GetName());
                }
            }
            return names;
        });
    }

    /// Those of the code that is chosen now. A name that it has as well stays chosen, also past codes without it: who
    /// chooses with the arrow keys comes by all of them.
    void ListAttributes(RoleT code)
    {
        if (m_bReadOnly) {
            return;
        }
        using AttributeT = ODM::DbCodeAttributeDescriptorC;
        const StringC name = m_lines.at(code)->GetComboBoxInputCtrl()->GetSelectedStr();
        // The chosen name is read beforehand, so the query touches no control. A name without a
        // descriptor, "none" for instance, gives an empty list.
        const auto attributes = TLY::AskJob([&] {
            const auto descriptor = ODM::DbCodeDescriptorC::Find(m_model.GetJob(), name);
            return descriptor.IsNull() ? std::vector<ODM::DbCodeAttributeDescriptorRefC>()
                                       : descriptor->GetAttributeDescriptors();
        });
        for (const RowT& row : ROWS) {
            if (row.m_owner != code || row.m_role == code) {
                continue;
            }
            std::set<StringC> names;
            for (const auto& attribute : attributes) {
                const bool hasChoices = (attribute->GetStatus() & AttributeT::CAS_HasChoiceList) != 0;
                const bool isReal = attribute->GetValueType() == API::VT_Real;
                // An attribute with a choice list is offered only where the row allows it, and the
                // type has to match exactly: the depth of cover takes real numbers without a list,
                // the weld location anything but real numbers, with or without a list.
                if ((row.m_bChoices || !hasChoices) && isReal == row.m_bReal) {
                    names.insert(attribute->GetName());
                }
            }
            StringC& chosen = m_chosen[row.m_role];
            const StringC shown = m_lines.at(row.m_role)->GetComboBoxInputCtrl()->GetSelectedStr();
            // Remembers a real choice before Fill can replace it. With "Place" chosen, a code
            // without it shows "none" but "Place" stays in m_chosen; at the next code that has it,
            // "none" is ignored here and Fill selects "Place" again.
            chosen = shown != StringC(0, HT_None) ? shown : chosen;
            Fill(row.m_role, names, chosen);
            m_lines.at(row.m_role)->Show(name != StringC(0, HT_None));
        }
    }

    PipelineModelC& m_model;
    bool m_bReadOnly;
    std::map<RoleT, GUI::ComboLineCtrlC*> m_lines;  ///< the dialog's
    std::map<RoleT, StringC> m_chosen;              ///< attributes
    // The second number is the id of the line, which AddRow set to the role. Only code lines are
    // attached, so it is always the role of a code. Declared after the maps, the observer is
    // destroyed before them.
    OBS::ObserverC m_codeObserver{[this](int, int role) { ListAttributes(static_cast<RoleT>(role)); }};
};

}  // namespace

CodeMappingControllerC::CodeMappingControllerC(PipelineModelC* model)
{
    SetModel(model);
    SetKey(F1, StringC(0, HT_Ok));
    VERIFY(AddDialog(DLG_CodeMapping, new CodeMappingDialogC(*model), true));
}

void CodeMappingControllerC::OnControllerActivated()
{
    auto& model = static_cast<PipelineModelC&>(*GetModel());
    if (!IsReturning() && model.GetCodeMapping()->IsLoadedFromCodeRulesFile()) {
        GUI::Tell(8500, Text(M_RolesFromFile, model.m_strLastCodeRulesFile), GUI::MessageDialogC::MT_Information);
    }
}

void CodeMappingControllerC::OnF1Pressed()
{
    // Takes the choices over before the controller closes; a mapping from a code rules file stays
    // as it is.
    GetDialog(DLG_CodeMapping)->UpdateData();
    Close(EC_KEY_CONT);
}

}  // namespace DCW
