#pragma once

#include "GRD_GsvCanvas.h"
#include "GRD_SteelTest.h"
#include "GRD_TaskCommand.h"
#include "GSV_GeospatialViewCtrl.h"
#include "ODM_DbApplication.h"

namespace GRD {

/// Runs the command of a task on columns that are where the test says, with a map but without a screen.
class CheckTest : public SteelTest {
protected:
    CheckTest() { m_canvas.SetGsvCtrl(&m_map); }

    /// A measured column, with its point in the design unless that is empty.
    ColumnPtrT Choose(const Point& measured, const Point& design = Point())
    {
        const std::string name = "M" + std::to_string(++m_iCount);
        const auto column =
            Column::Create(Column::MT_Single, StringC(name), AddPoint(GetJob(), name.c_str(), measured), measured);
        if (!design.IsEmpty()) {
            column->SetCenterDesign(AddPoint(GetDesign(), name.c_str(), design));
        }
        m_appModel.AddSelectedColumn(column);
        return column;
    }

    bool Run(TaskCmd& command)
    {
        command.SetModel(&m_appModel);
        command.SetGsvCanvas(&m_canvas);
        return command.CanExecute() && command.Execute();
    }

    /// In the order drawn.
    std::string GetColours(GSV::AppDataKindT kind = GSV::ADK_Arrow) const
    {
        std::string colours;
        const GSV::AppDataManagerC& drawing = *m_map.GetAppDataManager();
        for (const int id : drawing.GetItemIds()) {
            GSV::AppDataItemC item;
            if (drawing.GetItem(id, item) && item.kind == kind) {
                colours += (colours.empty() ? "" : " ") + item.colour;
            }
        }
        return colours;
    }

    /// What the map tells in words.
    static std::string GetPanel(GUI::GeospatialViewCtrlC& map)
    {
        const auto navigation = nlohmann::json::parse(map.GetJson())["navigation"];
        std::string text;
        for (const auto& line : navigation.value("panel", nlohmann::json::array())) {
            text += line["text"].get<std::string>() + "; ";
        }
        return text;
    }

    /// A value of the newest application record of this name; without one it is null.
    static ODM::DbVariantC GetStored(const char* record, const char* key)
    {
        ODM::DbVariantC value;
        for (auto each = ODM::DbApplicationExtentC(GetJob()).Query(); !each.IsAtEnd(); each.Next()) {
            if (each.Get()->GetName() == StringC(record)) {
                value = {};
                each.Get()->GetGenericResult()->GetField(key, value);
            }
        }
        return value;
    }

    AppModel& m_appModel = MakeModel();
    GSV::GeospatialViewCtrlC m_map;
    GsvCanvas m_canvas;

private:
    int m_iCount = 0;
};

}  // namespace GRD
