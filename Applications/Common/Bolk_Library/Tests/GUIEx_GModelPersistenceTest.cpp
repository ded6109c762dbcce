/*
 * Tests storing chosen items of a model in a temporary archive and reading them back into a model.
 * Both tests save record 1 and load it under the same ids, first with the same item list and then
 * with lists that differ from what was saved.
 */
#include "GUIEx_GModelPersistence.h"

#include "GUI_GModel.h"
#include "TST_ExpectedReport.h"

#include <gtest/gtest.h>

namespace {

enum ItemT { MI_Thickness = 1, MI_Count, MI_Code, MI_Note, MI_IsMeasured, MI_Later };

struct ModelC : GUI::GModelC {
    ModelC()
    {
        AddItem(MI_Thickness, VT_Real);
        AddItem(MI_Count, VT_Long);
        AddItem(MI_Code, VT_WString);
        AddItem(MI_Note, VT_WString);
        AddItem(MI_IsMeasured, VT_Boolean);
        AddItem(MI_Later, VT_Long);
    }
};

}  // namespace

TEST(GModelPersistence, WhatWasEmptyIsEmptyAgain)
{
    GUIEx::GModelPersistence stored(15998, 1, GUIEx::GModelPersistence::AK_Temporary);
    stored.AddItems({MI_Thickness, MI_Count, MI_Code, MI_Note, MI_IsMeasured});
    ModelC written;
    // Zero and the empty text are set values. They must come back as such, unlike thickness, code
    // and the flag, which were never set.
    written.SetItemVal(MI_Count, 0);
    written.SetItemVal(MI_Note, "");
    ASSERT_TRUE(stored.Save(&written, 1));

    ModelC read;
    read.SetItemVal(MI_Thickness, 0.02);  // "no plate" must not bring back the last one
    read.SetItemVal(MI_Code, "COLUMN");
    read.SetItemVal(MI_IsMeasured, true);
    ASSERT_TRUE(stored.Load(&read, 1));
    for (const int id : written.GetItemIds()) {
        EXPECT_TRUE(read.IsItemEqual(id, written)) << id;
    }
    EXPECT_TRUE(read.IsItemEmpty(MI_Thickness) && read.IsItemEmpty(MI_Code) && !read.IsItemEmpty(MI_Note));
}

TEST(GModelPersistence, WhatTheRecordLacksKeepsItsValue)
{
    using PersistenceT = GUIEx::GModelPersistence;
    PersistenceT stored(15998, 1, PersistenceT::AK_Temporary);
    stored.AddItems({MI_Count});
    ModelC model;
    model.SetItemVal(MI_Count, 3);
    ASSERT_TRUE(stored.Save(&model, 1));

    // The record holds only MI_Count. MI_Later is set to 7 before each load and must still be 7
    // afterwards, whether the load succeeds or not.
    const auto load = [&model](std::initializer_list<int> items) {
        PersistenceT persistence(15998, 1, PersistenceT::AK_Temporary);
        persistence.AddItems(items);
        model.SetItemVal(MI_Later, 7);
        const bool isWhole = persistence.Load(&model, 1);
        int later = 0;
        EXPECT_TRUE(model.GetItemVal(MI_Later, later));
        EXPECT_EQ(later, 7);
        return isWhole;
    };
    EXPECT_TRUE(load({MI_Count, MI_Later}));  // came with an update
    // The second load asks first for a real where the record holds a long, so it fails and reports
    // "isRead". An item lacking at the end, as in the load before, is no failure.
    const TST::ExpectedReportC report("isRead");
    EXPECT_FALSE(load({MI_Thickness, MI_Later}));
}
