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
    using VectorListIterator::VectorListIterator;

    /// By its place in the list; the last one when there are fewer.
    void Select(std::size_t index);
};

}  // namespace PCC
