/*
 * Sets up a map control that shows the shared test job and gives derived tests short ways to store
 * points, build object keys and look at the result. Drawing runs the control's SVG output at a
 * fixed size; the helpers then read either that text or the control's JSON state.
 */
#pragma once

#include "GSV_GeospatialViewCtrl.h"
#include "TST_Job.h"

#include <nlohmann/json.hpp>

/// A map of 800 by 600 pixels on the measurement job.
class MapTestC : public TST::JobTestC {
protected:
    MapTestC() { m_pMap->SetJobs({GetJob()}); }

    static ODM::DbTechnicalPointRefC StoreAt(const StringC& id, double north, double east, double height = 100.0)
    {
        SDI::PositionC position;
        position.SetCoordinateClass(SDI::PositionC::CC_Measured);
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
        position.SetCoordinates({north, east, height});
        return ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Create(GetJob(), id), position);
    }

    static GSV::ObjectKeyC GetKey(const ODM::DbTechnicalPointRefC& point)
    {
        return {point.GetDatabase(), GSV::OT_Point, point.GetUniqueId()};
    }
    // An item belongs to no database, so its number together with the type makes the key.
    static GSV::ObjectKeyC GetKey(int item) { return {nullptr, GSV::OT_AppData, static_cast<unsigned>(item)}; }

    std::string Draw() { return m_pMap->GetSvg(800, 600); }
    nlohmann::json GetState() { return nlohmann::json::parse(m_pMap->GetJson()); }
    double GetScale()
    {
        // The state is read after a drawing, so the scale is that of the 800 by 600 window.
        Draw();
        return GetState()["window"]["scale"];
    }
    /// The path of all strokes of this colour.
    std::string GetPath(const std::string& colour)
    {
        const std::string svg = Draw();
        const auto stroke = svg.find("stroke=\"" + colour + "\"");
        if (stroke == std::string::npos) {
            return "";
        }
        // Skips the four characters of ` d="`; the path then runs to the next quote.
        const auto start = svg.find(" d=\"", stroke) + 4;
        return svg.substr(start, svg.find('"', start) - start);
    }

    std::unique_ptr<GSV::GeospatialViewCtrlC> m_pMap = std::make_unique<GSV::GeospatialViewCtrlC>();
    GSV::AppDataManagerC* m_pItems = m_pMap->GetAppDataManager();
};
