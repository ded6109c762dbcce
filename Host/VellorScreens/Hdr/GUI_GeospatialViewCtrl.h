#pragma once

#include "GUI_Ctrl.h"

namespace GUI {

/// The map as the screen knows it.
class VELLOR_EXPORT GeospatialViewCtrlC : public CtrlC {
public:
    virtual void OnShow() = 0;
    virtual void OnHide() = 0;
    virtual std::string GetSvg(int width, int height) = 0;
    virtual unsigned GetRevision() const = 0;
    virtual std::string GetJson(int firstItem = 0, int count = 1000) = 0;
    /// ["Tap", 7, 1050.0, 2080.0]: an operation of the map, the control id and the arguments.
    virtual bool Act(const std::string& call, std::string& error) = 0;

    bool AcceptsFocus() const override { return false; }
    void Describe(nlohmann::json& state, int firstRow, int rows) const override;
    bool Operate(const std::string& call, const nlohmann::json& arguments, std::string& error) override;
};

}  // namespace GUI
