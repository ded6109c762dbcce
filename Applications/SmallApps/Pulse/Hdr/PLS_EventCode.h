#pragma once

#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbVariant.h"

#include <utility>
#include <vector>

namespace PLS {

using AttributeValuesT = std::vector<std::pair<ODM::DbCodeAttributeDescriptorRefC, ODM::DbVariantC>>;

/// The point's code; null without one.
ODM::DbCodeInstanceRefC GetCodeOf(const ODM::DbTechnicalPointRefC& point);

/// Gives the point this code with these values in place of the one it has. An empty name takes it away; one that the
/// job lacks is added to its code list. The values are remembered as the attributes' last. Inside the caller's
/// transaction.
void StoreCode(const ODM::DbTechnicalPointRefC& point, const StringC& code, const AttributeValuesT& values);

/// "2.5", "3.0", "42"; "-----" for no value.
StringC GetVariantString(const ODM::DbVariantC& value);
/// What stands in a choice as a value of this type.
ODM::DbVariantC ParseVariant(const StringC& text, int valueType);

}  // namespace PLS
