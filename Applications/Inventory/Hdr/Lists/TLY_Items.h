#pragma once

#include "GUI_TabbedController.h"
#include "GUI_TableDialog.h"
#include "OBS_Observer.h"

#include <functional>

namespace GUI {
class TextCtrlC;
}

namespace TLY {

class InventoryModelC;
class ItemsControllerC;
class ItemsGsvControllerC;
class PointListCtrlC;
class PointListIteratorC;
class PointRowDataC;

/// All that this deletes, or nothing when it answers false, which the user is told.
bool DeleteListedItem(const PointRowDataC& row, const std::function<bool()>& deletePoints);

/// The points of the job with their items.
class VELLOR_EXPORT PointsDialogC : public GUI::TableDialogC {
public:
    explicit PointsDialogC(InventoryModelC& model);
    ~PointsDialogC() override;

    PointListCtrlC* GetListCtrl() const { return m_pListCtrl; }
    void ShowFilter();  ///< below the list, as long as it holds

private:
    GUI::ModelHandlerC m_modelHolder;  ///< the model's pointer to the list is cleared at its end
    std::unique_ptr<PointListIteratorC> m_pPoints;
    PointListCtrlC* m_pListCtrl;  ///< the dialog's, as the next one
    GUI::TextCtrlC* m_pFilter;
};

/// The page of the points: edits, deletes, finds, filters and exports their items.
class VELLOR_EXPORT PointsControllerC : public GUI::ControllerC {
public:
    PointsControllerC(ItemsControllerC* items, InventoryModelC* model);

    virtual void Refresh(bool reload);

    bool CanRun(WhereToRunFlagT where) override { return where == WTR_TabbedDialog; }
    void OnControllerActivated() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnSHF4Pressed() override;
    void OnSHF5Pressed() override;

protected:
    enum ControllerIdT { CTL_Item = 1, CTL_FindItem = 2, CTL_CodeFilter = 3, CTL_Export = 4 };
    enum DialogIdT { DLG_Points = 2 };

    InventoryModelC& GetInventoryModel() const;
    PointsDialogC* GetPointsDialog() const;

    // Screens of a derived application, and what goes with an item there.
    virtual std::unique_ptr<GUI::ControllerC> CreateItemController();  ///< for the model's m_refItemTP
    virtual std::unique_ptr<GUI::ControllerC> CreateExportController();
    virtual bool ConfirmDelete(const PointRowDataC& row) const;
    virtual bool DeleteItem(const PointRowDataC& row);  ///< in a transaction; false when something has to stay

    ItemsControllerC* m_pItemsController;  ///< whose page it is

private:
    void EnableKeys();
};

/// The items of the job: a list and a map. F1 closes it with EC_KEY_CONT.
class VELLOR_EXPORT ItemsControllerC : public GUI::TabbedControllerC {
public:
    explicit ItemsControllerC(InventoryModelC* model);

    void RefreshMap();

    void OnInitController() override;
    void OnTabChange(int entered, int left) override;
    void OnF1Pressed() override;

protected:
    enum PageT { PG_Points = 0, PG_Map = 1 };

    InventoryModelC& GetInventoryModel() const;
    virtual PointsControllerC* CreatePointsController();

    PointsControllerC* m_pPointsController = nullptr;  ///< both pages are this controller's
    ItemsGsvControllerC* m_pMapController = nullptr;
    OBS::ObserverC m_applicationObserver;
};

}  // namespace TLY
