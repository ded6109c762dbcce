#include "GUI_BitmapTextSelectDialog.h"

#include "GUI_Controller.h"
#include "GUI_GModel.h"
#include "GUI_ItemValue.h"
#include "GUI_Stage.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace GUI {

BitmapTextSelectDialogC::BitmapTextSelectDialogC(int modelItemId, const StringC& title)
    : DialogC(title), m_iModelItemId(modelItemId)
{
}

bool BitmapTextSelectDialogC::AddItem(int id, const StringC& text, const StringC& text2, const StringC& picture)
{
    if (std::ranges::find(m_items, id, &ItemT::m_iId) != m_items.end()) {
        return false;
    }
    m_items.push_back({id, text, text2, picture});
    CountRevision();
    return true;
}

bool BitmapTextSelectDialogC::SetSelectedId(int id)
{
    if (std::ranges::find(m_items, id, &ItemT::m_iId) == m_items.end()) {
        return false;
    }
    m_iSelected = id;
    CountRevision();
    StoreSelection();
    return true;
}

void BitmapTextSelectDialogC::OnDialogActivated()
{
    StoreSelection();
}

void BitmapTextSelectDialogC::StoreSelection()
{
    for (AppBaseC* owner : StageC::GetOwners(*this)) {
        const auto* controller = dynamic_cast<const ControllerC*>(owner);
        auto* model = controller != nullptr ? dynamic_cast<GModelC*>(controller->GetModel()) : nullptr;
        if (model != nullptr && model->HasItem(m_iModelItemId)) {
            WriteNumber(*model, m_iModelItemId, m_iSelected);
            return;
        }
    }
}

void BitmapTextSelectDialogC::Describe(nlohmann::json& items) const
{
    for (const ItemT& item : m_items) {
        items.push_back({{"id", item.m_iId},
                         {"title", item.m_strText.ToUtf8()},
                         {"text", item.m_strText2.ToUtf8()},
                         {"picture", item.m_strPicture.ToUtf8()},
                         {"selected", item.m_iId == m_iSelected},
                         {"goesOn", item.m_iId == m_iSelected}});
    }
}

}  // namespace GUI
