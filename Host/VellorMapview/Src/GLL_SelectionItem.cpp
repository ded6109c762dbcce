/*
 * Looks up the database object behind a selection key and its name. A point key leads from the
 * technical point to the id of its abstract point; a key of another type is looked up as a
 * feature.
 */
#include "GLL_SelectionItem.h"

#include "ODM_DbAbstractPoint.h"
#include "ODM_DbFeature.h"

namespace GLL {

ODM::DbTechnicalPointRefC SelectionItemC::GetPointRef() const
{
    if (m_key.job == nullptr || m_key.type != GSV::OT_Point) {
        return {};
    }
    return ODM::DbTechnicalPointExtentC(m_key.job).Find(m_key.id);
}

StringC SelectionItemC::GetName() const
{
    if (m_key.job == nullptr) {
        return {};
    }
    if (m_key.type == GSV::OT_Point) {
        const auto point = GetPointRef();
        return point.IsNull() ? StringC() : point->GetAbstractPoint()->GetPointId();
    }
    const auto feature = ODM::DbFeatureExtentC(m_key.job).Find(m_key.id);
    return feature.IsNull() ? StringC() : feature->GetName();
}

}  // namespace GLL
