#pragma once

#include "API_Export.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbVariant.h"

#include <utility>
#include <vector>

namespace ABL {

using AttributeValuesT = std::vector<std::pair<ODM::DbCodeAttributeDescriptorRefC, ODM::DbVariantC>>;

/// The point's code; null without one.
VELLOR_EXPORT ODM::DbCodeInstanceRefC GetPointCode(const ODM::DbTechnicalPointRefC& point);

/// Gives the point this code with these values in place of the one it has. An empty name takes it away; one that the
/// job lacks is added to its code list. The values are remembered as the attributes' last. Inside the caller's
/// transaction.
VELLOR_EXPORT void StorePointCode(const ODM::DbTechnicalPointRefC& point, const StringC& code,
                                  const AttributeValuesT& values);

/// Asks before a code is made that the job lacks: most are typing errors. True also for the codes that it has and for
/// none.
VELLOR_EXPORT bool ConfirmNewCode(ODM::DbDatabaseC* job, const StringC& code);

/// A number as the user reads it. The job keeps lengths in metres, and other numbers as they were typed.
VELLOR_EXPORT double GetAttributeNumber(const ODM::DbVariantC& value);
/// "2.5", "3.0", "42"; "-----" for no value.
VELLOR_EXPORT StringC FormatAttributeValue(const ODM::DbVariantC& value);
/// What stands in a choice as a value of this type; null for a whole number beyond 32 bits.
VELLOR_EXPORT ODM::DbVariantC ParseAttributeValue(const StringC& text, int valueType);

}  // namespace ABL
