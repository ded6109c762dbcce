#pragma once

#include "GUI_Application.h"
#include "OBS_Observer.h"

#include <memory>

namespace RDT {

/// Opens all screens for roads: line, slope and layer to stake, line and layer to check, the data of the design.
class ApplicationC : public GUI::ApplicationC {
public:
    enum ItemT { IT_Line = 1, IT_Slope = 2, IT_Layer = 3, IT_Check = 4, IT_Data = 5, IT_Jobs = 6, IT_CheckLine = 7 };

    ApplicationC();
    ~ApplicationC() override;

    void OnRunApplication() override;
    void OnActiveControllerClosed(int id, int exitCode) override;

protected:
    std::unique_ptr<GUI::ControllerC> CreateController(int item) override;

private:
    void Open(int item);

    OBS::ObserverC m_choice;
};

}  // namespace RDT
