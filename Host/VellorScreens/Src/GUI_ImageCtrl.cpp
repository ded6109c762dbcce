#include "GUI_ImageCtrl.h"

#include <nlohmann/json.hpp>

namespace GUI {

ImageCtrlC::ImageCtrlC(const StringC& address) : m_strAddress(address) {}

void ImageCtrlC::Describe(nlohmann::json& state, int firstRow, int rows) const
{
    BaseCtrlC::Describe(state, firstRow, rows);
    state["class"] = "ImageCtrl";
    state["address"] = m_strAddress.ToUtf8();
}

}  // namespace GUI
