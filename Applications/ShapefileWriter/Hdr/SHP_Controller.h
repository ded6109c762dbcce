/*
 * Fits the general export controller to shapefiles: its overrides supply the controller of the
 * settings, the converter, the check of the output and the text of the summary.
 */
#pragma once

#include "EXP_BaseController.h"

namespace SHP {

class ShpConfigModelC;

class ShpControllerC : public EXP::BaseControllerC {
public:
    ShpControllerC();

    void OnControllerActivated() override;

protected:
    std::unique_ptr<ABL::AppConfigControllerC> CreateConfigController() override;
    std::unique_ptr<EXP::BaseConverterC> CreateConverter(const EXP::BaseConfigC& config) override;
    bool CheckOutput(const EXP::BaseConfigC& config) override;
    StringC GetSummary(const EXP::BaseDataInfoC& info) const override;

private:
    ShpConfigModelC* GetSettings() const;
};

}  // namespace SHP
