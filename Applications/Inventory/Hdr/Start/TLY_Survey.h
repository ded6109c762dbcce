#pragma once

#include "GUI_Controller.h"
#include "ODM_DbPointResult.h"
#include "TLY_ItemAtHand.h"

#include <optional>
#include <vector>

namespace ABL {
class AppConfigModelC;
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
namespace TBL {
class MeasResultsC;
}

namespace TLY {

class InventoryModelC;

/// Measures points for items: a page with the measurement, a map, and for each point that is stored the screen for its
/// item. It knows no sensor; SensorSurveyC joins it with one.
class VELLOR_EXPORT SurveyControllerC : public GUI::ControllerC {
public:
    enum ControllerIdT { CTL_MeasStart = 1, CTL_Item = 2, CTL_PointEdit = 3 };
    enum DialogIdT { DLG_Survey = 1 };

    void OnInitController() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnSHF2Pressed() override;
    void OnSHF4Pressed() override;  ///< further items at the place of the point that was measured last
    void OnSHF5Pressed() override;

protected:
    /// @param model null for one of its own, when the host makes the screen
    /// @param config the sensor's; may be null
    /// @param kind of records in the job, ODM::DbApplicationC::KindT
    SurveyControllerC(InventoryModelC* model, const ABL::AppConfigModelC* config, int kind);

    InventoryModelC& GetInventoryModel() const;
    GSV::GeospatialViewCtrlC& GetMap() const { return *m_pMap; }

    bool StoreMeasured();                       ///< the point, whose item is next; false when nothing was stored
    void OpenItem();                            ///< of the model's m_refItemTP or m_refBatchBaseTP
    virtual void ShowCommonKeys(bool isReady);  ///< those that do not depend on the sensor

    // The sensor.
    virtual ABL::SurveyModelC* GetSurveyModel() const = 0;
    virtual TBL::MeasResultsC* GetMeasResults() const = 0;
    virtual ABL::IdGeneratorC* GetIdGenerator() const = 0;
    virtual std::vector<int> GetLines() const = 0;  ///< of the first page, kinds of ABL::CreateCtrl
    virtual int GetAnswer() const = 0;              ///< that of them whose value the surveyor waits for
    virtual bool IsReady() const = 0;               ///< nothing is being measured
    virtual void StopMeasuring() = 0;               ///< what was not finished is lost
    virtual void RefreshDisplay() = 0;
    virtual bool IsOnHold() = 0;
    virtual bool PrepareStore() = 0;
    virtual void AfterStore() = 0;

    // What a derived application has of its own.
    virtual StringC GetRecordName() const { return L"Inventory"; }
    virtual std::unique_ptr<GUI::ControllerC> CreateItemController();
    virtual void AddCtrls(GUI::StandardDialogC& /*survey*/) {}
    virtual void AddPages(GUI::TabbedDialogC& /*pages*/) {}  ///< between survey and map
    virtual bool ConfirmStore() { return true; }
    virtual bool AddToPoint(const ODM::DbPointResultRefC& /*result*/) { return true; }  ///< false: nothing is stored
    virtual void OnPointStored(const ODM::DbTechnicalPointRefC& /*point*/) {}
    virtual void CheckPointAveraging();

private:
    void ShowPages();
    bool StorePoint();

    enum PageT { PG_Survey = 1, PG_Map = 2 };

    unsigned m_uVersion;
    int m_iKind;
    std::optional<ItemStateC> m_itemBefore;      ///< while others are made at its place
    GSV::GeospatialViewCtrlC* m_pMap = nullptr;  ///< held by its page
};

}  // namespace TLY
