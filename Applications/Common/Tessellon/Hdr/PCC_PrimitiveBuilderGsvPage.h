#pragma once

#include "PCC_GsvController.h"

namespace ODM {
class DbDatabaseC;
}

namespace PCC {

class PrimitiveBuilderModel;

/// The map of a builder: a tapped job point goes into the selected input, and the next input is selected.
class PrimitiveBuilderGsvPage : public GsvController {
public:
    using GsvController::GsvController;

    void CreateMapDialog();  ///< once the page has its model
    void FollowSelectedItem();
    void HighlightPoint(ODM::DbDatabaseC* database, unsigned uniqueId);
    void HandleMapSelection();

    void InitGsv() override;
    void InitContextMenu() override;
    void OnGsvShowEvent(int a, int b) override;
    void OnGsvSelectionEvent(int id, int type) override;
    virtual void OnSelectedItemChanged(int code, int id);
    virtual void OnSelectedPointChanged(int code, int id);

private:
    PrimitiveBuilderModel* GetBuilderModel() const;

    OBS::ObserverC m_selectedItemObserver{[this](int id, int code) { OnSelectedItemChanged(code, id); }};
    OBS::ObserverC m_pointObserver{[this](int id, int code) { OnSelectedPointChanged(code, id); }};
};

}  // namespace PCC
