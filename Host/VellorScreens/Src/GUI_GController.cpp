#include "GUI_GController.h"

#include "GUI_BaseDialog.h"
#include "GUI_GModel.h"
#include "GUI_Stage.h"
#include "GUI_TabbedDialog.h"
#include "OBS_Observer.h"

namespace GUI {

GControllerC::GControllerC(int) {}

GControllerC::~GControllerC() = default;

void GControllerC::SetUserEventHandler(UserEventHandlerC* handler)
{
    m_pUserEventHandler.reset(handler);
}

GModelC* GControllerC::GetItems() const
{
    return dynamic_cast<GModelC*>(GetModel());
}

bool GControllerC::SetModel(ModelC* model)
{
    if (!ControllerC::SetModel(model)) {
        return false;
    }
    m_pItemsObserver = std::make_unique<OBS::ObserverC>([this](int itemId, int) { ShowItem(itemId); });
    if (GModelC* items = GetItems()) {
        m_pItemsObserver->Attach(items->GetItemsSubject());
        ShowItems();
    }
    return true;
}

void GControllerC::OnInitController()
{
    ShowItems();
}

void GControllerC::ShowItems()
{
    if (const GModelC* items = GetItems()) {
        for (const int itemId : items->GetItemIds()) {
            ShowItem(itemId);
        }
    }
}

void GControllerC::ShowItem(int itemId)
{
    const GModelC* items = GetItems();
    const auto show = [&](BaseDialogC* dialog) {
        if (dialog != nullptr && dialog->GetItems() == items) {  // pages may have a model of their own
            dialog->ShowItem(itemId);
        }
    };
    for (const auto& [id, dialog] : m_pChildren->m_dialogs) {
        show(dialog);
        const auto* tabbed = dynamic_cast<const TabbedDialogC*>(dialog);
        for (int index = 0; tabbed != nullptr && index < tabbed->GetPageCount(); ++index) {
            show(tabbed->GetPage(index));
        }
    }
}

}  // namespace GUI
