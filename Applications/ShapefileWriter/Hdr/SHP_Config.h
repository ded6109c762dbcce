#pragma once

#include "ABL_AppConfigController.h"

namespace SHP {

class ShpConfigModelC;

/// The settings: which objects, how they are written, which columns.
class ShpConfigControllerC : public ABL::AppConfigControllerC {
public:
    explicit ShpConfigControllerC(ShpConfigModelC* model);

    void UpdateModel(unsigned id, CPI::ArchiveC* archive) override;
    void ReadModel(unsigned id, CPI::ArchiveC* archive) override;
    void OnInitController() override;

private:
    ShpConfigModelC* GetConfigModel() const;
};

}  // namespace SHP
