#pragma once

#include "GUI_BaseCtrl.h"

namespace GUI {

/// A picture by its address; a missing file leaves it empty.
class VELLOR_EXPORT ImageCtrlC : public BaseCtrlC {
public:
    explicit ImageCtrlC(const StringC& address = StringC());

    bool AcceptsFocus() const override { return false; }
    void Describe(nlohmann::json& state, int firstRow, int rows) const override;

private:
    StringC m_strAddress;
};

}  // namespace GUI
