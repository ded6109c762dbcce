#pragma once

#include "GMP_RefCountPtr.h"
#include "GUI_GModel.h"

namespace RCL {
class SectionNodeC;
class StringlineC;
}  // namespace RCL

namespace WP {

/// The lines that follow on a hinge, over the centreline to the other side of the road, each seen from the one before
/// it. Three items for each; made once, at the chainage measured last.
class NextLinesModelC : public GUI::GModelC {
public:
    // For the line k, from 0 on, plus 3 * k.
    static constexpr int nextLineId = 301;
    static constexpr int nextLineHgtDiffId = 302;  ///< text, with the word for cut or fill; empty without a height
    static constexpr int nextLineOffsetId = 303;   ///< without sign

    explicit NextLinesModelC(const GMP::RefCountPtrC<RCL::StringlineC>& hingeLine);

    int GetCount() const { return m_iCount; }

private:
    using NodeT = GMP::RefCountPtrC<RCL::SectionNodeC>;
    void Add(const NodeT& previous, const NodeT& node);

    int m_iCount = 0;
};

}  // namespace WP
