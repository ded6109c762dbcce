#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbGenericResultAccessor.h"
#include "ODM_DbTechnicalPoint.h"

namespace ODM {

/// Annotations of a point: index 0 to 3 is annotation 1 to 4, of any length.
class VELLOR_EXPORT DbTechnicalPointGenResultAccessorC : public DbGenericResultAccessorC {
public:
    enum ReturnCodeT { RARC_OK = 0, RARC_Failed = 1 };

    DbTechnicalPointGenResultAccessorC(const DbTechnicalPointC& point);

    int SetPointAnnotation(int index, const wchar_t* text);
    /// An annotation that was never written is empty.
    int GetPointAnnotation(int index, StringC& text) const;
};

}  // namespace ODM
