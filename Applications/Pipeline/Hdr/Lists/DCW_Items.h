/*
 * Fits the general item screens to the pipeline: the items controller supplies the points
 * controller, which in turn supplies the screens for a single item and for the export, and has its
 * own say when a row is deleted.
 */
#pragma once

#include "TLY_Items.h"

namespace DCW {

class PipelineModelC;

/// The items of the pipeline: a list and a map. F1 closes it with EC_KEY_CONT.
class ItemsControllerC : public TLY::ItemsControllerC {
public:
    explicit ItemsControllerC(PipelineModelC* model);

protected:
    TLY::PointsControllerC* CreatePointsController() override;
};

class PointsControllerC : public TLY::PointsControllerC {
public:
    PointsControllerC(ItemsControllerC* items, PipelineModelC* model);

    void OnActiveControllerClosed(int id, int exitCode) override;

protected:
    std::unique_ptr<GUI::ControllerC> CreateItemController() override;
    std::unique_ptr<GUI::ControllerC> CreateExportController() override;
    // Being const, it can only answer for the row; removal itself belongs to DeleteItem.
    bool ConfirmDelete(const TLY::PointRowDataC& row) const override;
    bool DeleteItem(const TLY::PointRowDataC& row) override;

private:
    PipelineModelC& GetPipelineModel() const;
    bool IsBend(const TLY::PointRowDataC& row) const;
    StringC FindWelds(const TLY::PointRowDataC& row) const;
};

}  // namespace DCW
