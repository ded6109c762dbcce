#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbTechnicalPoint.h"

namespace ABL {

struct ImageRecordT {
    double time = 0.0;
    int flag = 0;
    StringC application;
    ODM::DbTechnicalPointRefC point;
};

/// Gets each captured picture before its record is written. Owned by the camera service.
class VELLOR_EXPORT LinkImageHandlerI {
public:
    virtual ~LinkImageHandlerI() = default;
    virtual int GetHandlerState() = 0;
    virtual int PrepareImageRecord(ImageRecordT& record) = 0;

    int m_nLinkState = 0;
};

}  // namespace ABL
