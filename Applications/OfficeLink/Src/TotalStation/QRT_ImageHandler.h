#pragma once

#include "ABL_LinkImageHandler.h"
#include "API_String.h"

namespace QRT {

/// Marks the pictures of this application as its own.
class AutoCaptureLinkImageHandler : public ABL::LinkImageHandlerI {
public:
    int GetHandlerState() override { return 0; }
    int PrepareImageRecord(ABL::ImageRecordT& record) override;
};

/// Of the job's newest picture; empty without one.
StringC GetLastImageFileName();

}  // namespace QRT
