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
    void OnGsvSelectionEvent(int id, int type) override;

private:
    PrimitiveBuilderModel* GetBuilderModel() const;
    void FollowItem();
    void AddArcCommand(bool useRadius, int id, int token);

    OBS::ObserverC m_modelObserver{[this](int, int) { FollowItem(); }};
};

}  // namespace PCC
