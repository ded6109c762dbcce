/*
 * Shows what is known of an item in a dialog whose lines can't take the focus. OpenItemDetails
 * refuses ids that don't exist, and the controller looks the item up when it is initialized.
 * Attributes are listed if the stored values fit the code and their own conditions are met.
 */
#include "DCW_ItemDetails.h"

#include "ABL_PointCode.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "DCW_KnownItem.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "GUI_StandardDialog.h"
#include "TLY_AskJob.h"

#include <algorithm>

namespace DCW {
namespace {

void AddText(GUI::StandardDialogC& dialog, const StringC& label, const StringC& text)
{
    auto* line = new GUI::ComboLineCtrlC(-1, label, GUI::IC_String);
    line->SetCtrlState(GUI::CS_FocusUnable);
    line->SetText(text);
    dialog.AddCtrl(line);
}

/// An attribute whose condition isn't met has no meaning.
bool Applies(const KnownItemT& item, const TLY::CodeC* rules, const StringC& attribute)
{
    const TLY::AttributeC* found = rules != nullptr ? rules->FindAttribute(attribute) : nullptr;
    // Without rules for the code or the attribute there is no condition to fail, and an attribute
    // without conditions passes all_of as well.
    return found == nullptr ||
           std::ranges::all_of(found->GetParentConditions(), [&item](const TLY::AttributeParentConditionC& condition) {
               return condition.HasValue(item.GetValue(condition.GetParentAttributeName()));
           });
}

}  // namespace

ItemDetailsControllerC::ItemDetailsControllerC(PipelineModelC* model, const StringC& itemId, const StringC& title)
    : m_strItemId(itemId)
{
    SetModel(model);
    SetTitle(title);
    SetKey(F1, StringC(0, HT_Continue));
}

void ItemDetailsControllerC::OnInitController()
{
    auto& model = static_cast<PipelineModelC&>(*GetModel());
    auto* dialog = new GUI::StandardDialogC;
    std::optional<KnownItemT> item = TLY::AskJob([&] { return FindKnownItem(model, m_strItemId); });
    // An item can be known without having a point, and then the line for the point id is left out.
    if (item && !item->m_point.IsNull()) {
        AddText(*dialog, StringC(0, HT_PointId), TLY::AskJob([&item] { return item->m_point->GetName(); }));
    }
    AddText(*dialog, StringC(APP_ID, TX_ItemId), m_strItemId);
    if (item) {
        AddText(*dialog, StringC(0, HT_Code), item->m_strCode.IsEmpty() ? StringC(0, HT_None) : item->m_strCode);
        const TLY::CodeC* rules = model.GetCodelist()->FindCode(item->m_strCode);
        // Values are checked against the code list if it knows the code and there is a point to
        // read them from. Otherwise they are taken as fitting.
        const bool fits = rules == nullptr || item->m_point.IsNull() || TLY::AskJob([&] {
                              return model.ValidateCodeAttributeValues(ABL::GetPointCode(item->m_point), rules);
                          });
        if (!fits) {
            Tell(8440, M_ValuesUnfit, m_strItemId);
        }
        // The values are changed while they are listed: if B depends on A and A doesn't apply, A
        // is emptied, and the condition of B then sees no value. For this A has to come before B.
        for (auto& [attribute, value] : item->m_values) {
            if (fits && Applies(*item, rules, attribute)) {
                AddText(*dialog, attribute, value);
            } else {
                value = StringC();  // nor do those that depend on it apply
            }
        }
    }
    VERIFY(AddDialog(DLG_ItemDetails, dialog, true));
}

void OpenItemDetails(GUI::ControllerC& screen, int controllerId, PipelineModelC& model, const StringC& itemId,
                     const StringC& title)
{
    // The id is checked before the screen opens, so a mistyped joint gives a message and not an
    // almost empty dialog.
    if (!model.IsItemIdExist(itemId)) {
        Tell(8504, M_NoSuchItem, itemId);
        return;
    }
    screen.Open(controllerId, std::make_unique<ItemDetailsControllerC>(&model, itemId, title));
}

}  // namespace DCW
