#pragma once

#include "ABL_LinkImageHandler.h"

namespace PWZ {

/// Marks the pictures that the instrument takes by itself while the prisms are measured.
class AutoCaptureLinkImageHandler : public ABL::LinkImageHandlerI {
public:
    int GetHandlerState() override { return 0; }
    int PrepareImageRecord(ABL::ImageRecordT& record) override;
};

}  // namespace PWZ
