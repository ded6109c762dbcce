#pragma once

#include "API_Export.h"
#include "ODM_DbFilter.h"

#include <memory>
#include <vector>

namespace ODM {

/// Several filters, all of which must pass; for every kind of record.
class VELLOR_EXPORT DbTechnicalPointFilterListC : public DbFilterC {
public:
    explicit DbTechnicalPointFilterListC(int = 0) {}

    /// The filter stays its owner's.
    void Add(const DbFilterC* filter);
    void Add(std::unique_ptr<DbFilterC> filter);

    void Restrict(DbQueryC& query) const override;

private:
    std::vector<std::shared_ptr<const DbFilterC>> m_filters;
};

}  // namespace ODM
