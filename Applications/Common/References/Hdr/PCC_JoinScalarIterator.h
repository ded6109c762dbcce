#pragma once

#include "PCC_PointCloud.h"

namespace PCC {

/// The values of one cloud, then those of another. Both should have values.
class JoinScalarIterator : public ScalarIteratorI {
public:
    JoinScalarIterator(std::unique_ptr<ScalarIteratorI> first, std::unique_ptr<ScalarIteratorI> second);

    void Reset() override;
    unsigned GetTotalCount() const override;
    bool Next() override;
    double GetValue() const override;

private:
    std::unique_ptr<ScalarIteratorI> m_pFirst;
    std::unique_ptr<ScalarIteratorI> m_pSecond;
    ScalarIteratorI* m_pCurrent;
};

}  // namespace PCC
