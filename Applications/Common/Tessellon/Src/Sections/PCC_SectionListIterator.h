#pragma once

#include "GUIEx_VectorListIterator.h"
#include "PCC_Section.h"

namespace PCC {

/// The chainage as users read it.
class SectionName {
public:
    explicit SectionName(const std::shared_ptr<Section>& section);
    operator StringC() const { return m_strName; }

private:
    StringC m_strName;
};

class SectionListIterator : public GUIEx::VectorListIterator<std::shared_ptr<Section>, SectionName> {
public:
    using VectorListIterator::Search;
    using VectorListIterator::VectorListIterator;

    /// The first section from this chainage on; false, and no change, when there is none.
    bool SearchChainage(double chainage);
};

}  // namespace PCC
