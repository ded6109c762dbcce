#pragma once

#include "API_String.h"
#include "GMP_RefCountPtr.h"

namespace RCL {
class LayerC;
}

namespace WP {

/// Titles of the road screens. An application with other words derives from it.
class PanelInfoC {
public:
    virtual ~PanelInfoC() = default;

    /// By the number of the screen, and for many of them by what is staked or checked. Valid until the next call.
    virtual const StringC& GetTitle(int panelId);

private:
    StringC m_strTitle;
};

/// Texts and pages of the screens that show and edit road data.
class PanelInfoViewEditC {
public:
    virtual ~PanelInfoViewEditC() = default;

    virtual StringC GetNumStringlineStr() const;
    virtual unsigned GetNumStringlines(const GMP::RefCountPtrC<RCL::LayerC>& layer) const;
    virtual StringC GetChainagePromptStr(const GMP::RefCountPtrC<RCL::LayerC>& layer) const;
    virtual StringC GetChainagePageStr(const GMP::RefCountPtrC<RCL::LayerC>& layer) const;
    virtual bool IsLayerPageVisible() const { return true; }
    virtual bool IsLinesPageVisible() const { return true; }
};

/// Empty unless the active application brings titles of its own.
StringC GetDialogTitleStr(int dialogId);

}  // namespace WP
