#pragma once

#include "GUI_Controller.h"
#include "GUI_UserEventHandler.h"

#include <memory>

namespace OBS {
class ObserverC;
}

namespace GUI {

class GModelC;

/// A controller whose controls show the items of its GModelC: the control id is the item id. They follow every change
/// of an item; while IsReturning() they keep what the user left in them.
class VELLOR_EXPORT GControllerC : public ControllerC {
public:
    explicit GControllerC(int = 0);
    ~GControllerC() override;

    /// Owned. With one, what the user changed is written into the item before anybody hears of it; without one nothing
    /// is written.
    void SetUserEventHandler(UserEventHandlerC* handler);

    bool SetModel(ModelC* model) override;
    void OnInitController() override;

private:
    friend class BaseDialogC;
    friend class StageC;

    GModelC* GetItems() const;
    void ShowItems();
    void ShowItem(int itemId);

    std::unique_ptr<UserEventHandlerC> m_pUserEventHandler;
    std::unique_ptr<OBS::ObserverC> m_pItemsObserver;
};

}  // namespace GUI
