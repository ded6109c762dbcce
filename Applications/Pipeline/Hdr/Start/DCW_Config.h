#pragma once

#include "TLY_Config.h"

namespace DCW {

class ConfigModelC;

/// Made by each sensor with a model that has the stored settings.
class VELLOR_EXPORT ConfigControllerC : public TLY::ConfigControllerC {
public:
    /// @param sensorKind of ABL::SystemStateC
    explicit ConfigControllerC(int sensorKind);

    ConfigModelC* GetModel() const;
    void TakeOver(const TLY::ConfigModelC& other) override;

    void ReadModel(unsigned id, CPI::ArchiveC* archive) override;
    void OnInitController() override;
    void OnF1Pressed() override;

protected:
    void SetFactoryDefaults() override;
    void ReadConfigValues(CPI::ArchiveC& archive, unsigned version) override;
};

}  // namespace DCW
