#pragma once

#include "GUI_Application.h"
#include "GUI_ModelHandler.h"
#include "OBS_Observer.h"

namespace FDC {

class FeedcastModelC;

/// The measuring screen of the host with one more page, which sends the measurements on.
class FeedcastApplicationC : public GUI::ApplicationC, public GUI::ModelHandlerC {
public:
    enum ControllerIdT { CTL_OptMeasController = 1, CTL_Config = 2, CTL_PrismSearch = 3, CTL_PositTelescope = 4 };

    FeedcastApplicationC();

    void OnInitApplication() override;
    void OnActiveControllerClosed(int controllerId, int exitCode) override;

    void OpenSettings();
    bool IsPageInFront() const;
    // By remote; false while the last one still runs.
    bool StartPrismSearch(int searchKind);
    bool StartTelescopePositioning(double hz, double v);

private:
    void AddPage(FeedcastModelC* model);
    void Tell(int code, int value) const;
    void OnInstrumentChanged();

    OBS::ObserverC m_sensorObserver;
};

}  // namespace FDC
