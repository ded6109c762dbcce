#pragma once

#include "FWT_PositionSetEditor.h"

namespace FWT {

/// The editor of a set that is measured again and again.
class MonitoringSetEditorTabbedController : public PositionSetEditorTabbedController {
public:
    void OnInitController() override;

protected:
    bool CheckSet() override;
};

}  // namespace FWT
