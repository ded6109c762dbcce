#pragma once

#include "ABL_PointCodeDialog.h"

namespace PLS {

/// The code of the point that was just stored, with number and time of its event.
class EventDialogC : public ABL::PointCodeDialogC {
public:
    EventDialogC(const ODM::DbTechnicalPointRefC& point, StringC& lastCode);

private:
    enum LineT { LN_Count = 102, LN_Time = 103 };
};

}  // namespace PLS
