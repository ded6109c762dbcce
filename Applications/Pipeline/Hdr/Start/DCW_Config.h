#pragma once

#include "ABL_AppConfigController.h"

namespace DCW {

class ConfigModelC;

/// Made by each sensor with a model that has the stored settings.
class VELLOR_EXPORT ConfigControllerC : public ABL::AppConfigControllerC {
public:
    /// @param sensorKind of ABL::SystemStateC
    explicit ConfigControllerC(int sensorKind);

    ConfigModelC* GetModel() const;
    /// Most settings hold for the pipeline, whatever it is measured with: takes them over and stores them.
    void TakeOver(const ConfigModelC& other);

    void UpdateModel(unsigned id, CPI::ArchiveC* archive) override;
    bool UpdateModelMigrated(unsigned id, CPI::ArchiveC* archive, unsigned stored, unsigned current) override;
    void ReadModel(unsigned id, CPI::ArchiveC* archive) override;
    void OnInitController() override;
    void OnControllerClosed(int exitCode) override;
    void OnF1Pressed() override;
};

}  // namespace DCW
