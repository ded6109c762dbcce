#pragma once

#include "ABL_JobHelperRef.h"
#include "GUI_GController.h"
#include "OBS_Observer.h"

namespace GSV {
class GeospatialViewCtrlC;
}

namespace PCC {

/// Base of the controllers with a map page. The map belongs to the page.
class GsvController : public GUI::GControllerC {
public:
    explicit GsvController(const ABL::JobHelperRefC& job);
    ~GsvController() override;

    /// Follows this map; null lets go of it.
    void SetGsv(GSV::GeospatialViewCtrlC* gsv);
    /// One that nobody has set is made here, and is the caller's to place.
    GSV::GeospatialViewCtrlC* GetGsv();

    void AddContextMenuItem(const StringC& text, int commandId);  ///< at the end
    void AddSeparator();

    virtual void InitGsv();  ///< gives the map the job
    virtual void InitContextMenu() {}

    // The two numbers are the map's.
    virtual void OnGsvShowEvent(int a, int b);
    virtual void OnGsvHideEvent(int a, int b);
    virtual void OnGsvSelectionEvent(int a, int b);
    virtual void OnGsvCtrlEvent(int a, int b);

protected:
    GSV::GeospatialViewCtrlC* m_pGsv = nullptr;
    ABL::JobHelperRefC m_JobHelperRef;

private:
    OBS::ObserverC m_selectionObserver{[this](int a, int b) { OnGsvSelectionEvent(a, b); }};
    OBS::ObserverC m_showObserver{[this](int a, int b) { OnGsvShowEvent(a, b); }};
    OBS::ObserverC m_hideObserver{[this](int a, int b) { OnGsvHideEvent(a, b); }};
    OBS::ObserverC m_ctrlObserver{[this](int a, int b) { OnGsvCtrlEvent(a, b); }};
};

}  // namespace PCC
