#pragma once

#include "ODM_DbCodeDescriptor.h"
#include "TLY_Codelist.h"

#include <vector>

namespace TLY {

/// An attribute of a code as the job defines it.
struct JobAttributeT {
    StringC m_strName;
    unsigned m_uStatus;
    TYPE_AttributeValueTypeT m_eType;
    std::vector<StringC> m_choices;

    bool HasChoice(const StringC& value) const;
};

/// In the job's order.
std::vector<JobAttributeT> ReadJobAttributes(const ODM::DbCodeDescriptorC& code);

}  // namespace TLY
