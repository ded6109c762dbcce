#pragma once

#include "GUI_Controller.h"

#include <vector>

namespace ABL {
class IdGeneratorC;
class SurveyModelC;
}  // namespace ABL
namespace GSV {
class GeospatialViewCtrlC;
}
namespace GUI {
class StandardDialogC;
class TabbedDialogC;
}  // namespace GUI

namespace TLY {

class InventoryModelC;

/// Measuring points for items, as far as the sensor doesn't matter: a page with the measurement, a map, and the screen
/// for the item of a point.
class VELLOR_EXPORT SurveyControllerC : public GUI::ControllerC {
public:
    enum ControllerIdT { CTL_MeasStart = 1, CTL_Item = 2, CTL_PointEdit = 3 };
    enum DialogIdT { DLG_Survey = 1 };

    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnSHF2Pressed() override;

protected:
    enum PageT { PG_Survey = 1, PG_Map = 2 };

    /// @param model null for one of its own, when the host makes the screen
    explicit SurveyControllerC(InventoryModelC* model);

    InventoryModelC& GetInventoryModel() const;
    GSV::GeospatialViewCtrlC& GetMap() const { return *m_pMap; }
    void ShowPages(ABL::SurveyModelC* surveyModel);  ///< and the map with the job

    void OpenItem();  ///< of the model's m_refItemTP or m_refBatchBaseTP
    /// Further items at the place of the point that was measured last.
    void OpenItemsAtSamePlace(const StringC& pointId, ABL::IdGeneratorC* generator);

    virtual std::vector<int> GetLines() const = 0;  ///< of the first page, kinds of ABL::CreateCtrl
    virtual ControllerC* CreateItemController() = 0;
    // What a derived application adds.
    virtual void AddCtrls(GUI::StandardDialogC& /*survey*/) {}
    virtual void AddPages(GUI::TabbedDialogC& /*pages*/) {}  ///< between survey and map

private:
    GSV::GeospatialViewCtrlC* m_pMap = nullptr;  ///< held by its page
};

}  // namespace TLY
