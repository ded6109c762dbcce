/*
 * Supplies the fixture for the drawing tests: a map, a canvas attached to it, and helpers that
 * read the map's items back. GetItems walks the ids of one view and turns each item into text, so
 * that a test can compare whole drawings as strings. ExpectCircle works on the coordinates
 * themselves, because Describe gives just a count for long curves.
 */
#pragma once

#include "GSV_GeospatialViewCtrl.h"
#include "PCC_Canvas.h"

#include <gtest/gtest.h>
#include <cmath>
#include <sstream>

using ItemsT = std::vector<std::string>;

/// A canvas on a map, with the layer "Proj" selected.
class CanvasTestC : public testing::Test {
protected:
    CanvasTestC()
    {
        m_canvas.Attach(&m_map);
        m_canvas.AddLayer(PCC::CanvasLayer(m_map.GetAppDataManager(), "Proj", false));
        m_canvas.SelectLayer("Proj");
    }

    static GSV::AppDataItemC GetItem(const GSV::AppDataManagerC& items, int id)
    {
        GSV::AppDataItemC item;
        // Not an ASSERT, which cannot be used in a function that returns a value; after a failure
        // the item is returned as it is.
        EXPECT_TRUE(items.GetItem(id, item)) << id;
        return item;
    }

    /// As "line 0 #f7931e: 1 2 3, 4 5 6", with east, north and height; a curve of many points as "polyline 0 #f7931e:
    /// 91 points".
    static std::string Describe(const GSV::AppDataItemC& item)
    {
        // Indexed by item.kind, so the names have to stay in the order of its values.
        static const char* const kinds[] = {"point", "line", "polyline", "arrow"};
        // Adding 0.0 turns a negative zero into zero, so that -0.0001 prints as 0 and not as -0.
        const auto round = [](double value) { return std::round(value * 1000) / 1000 + 0.0; };

        std::ostringstream text;
        // The default of six digits would print 5200000 as 5.2e+06.
        text.precision(12);
        if (item.symbol >= 0) {
            text << "symbol " << item.symbol;
        } else {
            text << kinds[item.kind] << ' ' << (item.kind == GSV::ADK_Point ? item.size : item.lineStyle) << ' '
                 << item.colour;
        }
        if (!item.label.IsEmpty()) {
            text << ' ' << item.label;
        }
        if (item.points.size() > 10) {
            text << ": " << item.points.size() << " points";
            return text.str();
        }
        const char* separator = ": ";
        for (const auto& point : item.points) {
            text << separator << round(point.GetEasting()) << ' ' << round(point.GetNorthing()) << ' '
                 << round(point.GetHeight());
            separator = ", ";
        }
        return text.str();
    }

    ItemsT GetItems(int view = GSV::VT_Plan) const
    {
        ItemsT items;
        const auto* manager = m_map.GetAppDataManager(view);
        for (const int id : manager->GetItemIds()) {
            items.push_back(Describe(GetItem(*manager, id)));
        }
        return items;
    }

    /// Each point of a curve lies this far from the centre, in a plane through it.
    void ExpectCircle(std::size_t item, const PCC::Point& centre, const PCC::Point& normal, double radius) const
    {
        const auto* manager = m_map.GetAppDataManager();
        const auto ids = manager->GetItemIds();
        ASSERT_LT(item, ids.size());
        const auto circle = GetItem(*manager, ids[item]);
        EXPECT_EQ(circle.kind, GSV::ADK_Polyline);
        // 90 chords of 4 degrees, with the first point repeated at the end.
        EXPECT_EQ(circle.points.size(), 91U);
        for (const auto& point : circle.points) {
            const PCC::Point toPoint = PCC::Point::FromSensorPoint(point).Subtract(centre);
            ASSERT_NEAR(std::hypot(toPoint.x, toPoint.y, toPoint.z), radius, 1e-9);
            ASSERT_NEAR(PCC::DotProduct(toPoint, normal), 0, 1e-9);
        }
    }

    // Declared before the canvas, which is given its address, so that it is destroyed after the
    // canvas.
    GSV::GeospatialViewCtrlC m_map;
    PCC::Canvas m_canvas;
};
