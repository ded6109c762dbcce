/*
 * Remembers the selected layer of a job as a reference in the generic result of its job record,
 * and loads it as id or name.
 */
#include "ODM_DbSelectedLayerAccessor.h"

#include "ODM_DbDatabase.h"
#include "ODM_DbGenericResult.h"

namespace ODM {
namespace {

constexpr char SELECTED_LAYER[] = "_SelectedLayer";

}  // namespace

bool DbSelectedLayerAccessorC::LoadSelectedLayerId(unsigned& uniqueId) const
{
    DbVariantC id;
    // The layer may have been deleted since, so its id must still be found among the job's layers;
    // else uniqueId stays untouched.
    if (m_pJob == nullptr || !m_pJob->GetJob()->GetGenericResult()->GetField(SELECTED_LAYER, id) ||
        DbLayerExtentC(m_pJob).Find(id.GetReferenceVal()).IsNull()) {
        return false;
    }
    uniqueId = id.GetReferenceVal();
    return true;
}

bool DbSelectedLayerAccessorC::LoadSelectedLayerName(StringC& name) const
{
    unsigned id = 0;
    if (!LoadSelectedLayerId(id)) {
        return false;
    }
    name = DbFeatureC(m_pJob, id).GetName();
    return true;
}

void DbSelectedLayerAccessorC::Store(const DbFeatureC& layer)
{
    if (m_pJob != nullptr) {
        m_pJob->GetJob()->GetGenericResult()->SetField(SELECTED_LAYER, DbVariantC(DbFeatureRefC(layer)));
    }
}

}  // namespace ODM
