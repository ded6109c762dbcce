#pragma once

#include "API_Export.h"

#include <memory>
#include <vector>

namespace GUI {

class CtrlC;
class CtrlListC;

/// 0 column, 1 side by side, 3 framed group, 5 one control fills the page. Owns what it holds.
class VELLOR_EXPORT LayoutC {
public:
    explicit LayoutC(int kind);
    LayoutC(const LayoutC&) = delete;
    LayoutC& operator=(const LayoutC&) = delete;
    ~LayoutC();

    void Add(CtrlC* ctrl);
    void Add(LayoutC* layout);
    bool Replace(CtrlC* old, CtrlC* ctrl);  ///< the old one is the caller's again

    int GetKind() const { return m_iKind; }

private:
    friend class CtrlListC;
    friend class StageC;
    class HolderC;
    struct PartT {
        CtrlC* m_pCtrl;
        LayoutC* m_pLayout;
    };

    bool Remove(CtrlC* ctrl);
    void Attach(CtrlListC* dialog);
    void Collect(std::vector<CtrlC*>& ctrls) const;

    int m_iKind;
    std::vector<PartT> m_parts;
    std::unique_ptr<HolderC> m_pHolder;
};

}  // namespace GUI
