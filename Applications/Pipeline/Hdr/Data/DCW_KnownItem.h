#pragma once

#include "API_Export.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbVariant.h"

#include <optional>
#include <utility>
#include <vector>

namespace DCW {

class PipelineModelC;

/// An item with what is known of it.
struct KnownItemT {
    ODM::DbTechnicalPointRefC m_point;  ///< null for one of the inventory data file
    StringC m_strItemId;                ///< as it is spelled there
    StringC m_strCode;
    std::vector<std::pair<StringC, StringC>> m_values;  ///< by attribute, in the code's order; empty for none

    StringC GetValue(const StringC& attribute) const;
};

/// In the job or, when no point has it, in the inventory data file. Throws ODM::DbErrorC.
VELLOR_EXPORT std::optional<KnownItemT> FindKnownItem(const PipelineModelC& model, const StringC& itemId);
/// An item without a code has an empty one. Throws ODM::DbErrorC.
VELLOR_EXPORT KnownItemT ReadItemOfPoint(const ODM::DbTechnicalPointRefC& point);
/// What questions call the item of a point: by its id, or by that of the point when it has none.
StringC GetCallName(const ODM::DbTechnicalPointRefC& point);

/// Metres; nothing for what is no piece of pipe, and for one whose length isn't known. Throws ODM::DbErrorC.
VELLOR_EXPORT std::optional<double> GetJointLength(const PipelineModelC& model, const KnownItemT& joint);
/// Whether the office has given another length for this joint, or none: it was cut, or measured. Throws ODM::DbErrorC.
bool HasOwnLength(const PipelineModelC& model, const KnownItemT& joint);
/// The item with the length of this joint. Where it was bent and the job's bend has no length, that is the office's.
VELLOR_EXPORT std::optional<KnownItemT> FindJointWithLength(const PipelineModelC& model, const StringC& itemId);

/// A length as attributes have it.
inline ODM::DbVariantC ToAttribute(double metres)
{
    return {metres, ODM::DbVariantC::VU_Length};
}
/// The length of an attribute, metres. Choices, and what was stored before lengths had a unit, are in the user's.
VELLOR_EXPORT double ToMetres(const ODM::DbVariantC& attribute);

}  // namespace DCW
