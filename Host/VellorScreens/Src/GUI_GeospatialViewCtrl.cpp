#include "GUI_GeospatialViewCtrl.h"

#include <nlohmann/json.hpp>

namespace GUI {

void GeospatialViewCtrlC::Describe(nlohmann::json& state, int firstRow, int rows) const
{
    CtrlC::Describe(state, firstRow, rows);
    state["class"] = "GeospatialViewCtrl";
    state["revision"] = GetRevision();
}

bool GeospatialViewCtrlC::Operate(const std::string& call, const nlohmann::json& arguments, std::string& error)
{
    nlohmann::json whole = {call, GetId()};
    whole.insert(whole.end(), arguments.begin(), arguments.end());
    return Act(whole.dump(), error);
}

}  // namespace GUI
