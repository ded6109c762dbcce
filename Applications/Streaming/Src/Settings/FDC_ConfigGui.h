#pragma once

#include "ABL_AppConfigController.h"
#include "FDC_ConfigModel.h"

namespace FDC {

/// The clock of the connected total station drifts, and the drift can be measured.
bool HasClockDrift();

/// The settings on two pages: when records are sent, and where to. Controls have the ids of the items that they show.
class FDCConfigControllerC : public ABL::AppConfigControllerC {
public:
    /// Lines without an item of their own.
    enum CtrlT { CT_HostOutput = 112, CT_NewFile = 126, CT_ExistingFile = 127 };

    explicit FDCConfigControllerC(FDCConfigModelC* model);

    void OnControllerActivated() override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF1Pressed() override;
    void DropChanges() override;

private:
    FDCConfigModelC* GetConfigModel() const;
    unsigned GetNumber(int itemId) const;
    void Show(std::initializer_list<int> ctrlIds, bool show) const;
    void BuildPortList();
    void LayOutCondition();
    void LayOutInterface();
    void ShowHints() const;
    void SetUpFileControls();
    void CompleteFileName();
    bool PrepareFile();

    std::vector<StringC> m_ports;  ///< by the id of their entry
};

}  // namespace FDC
