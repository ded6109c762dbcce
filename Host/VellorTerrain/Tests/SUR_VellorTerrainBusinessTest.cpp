/*
 * Asks for business 30 twice and expects the same object, with a 3D calculation in it.
 */
#include "SUR_VellorTerrainBusiness.h"

#include <gtest/gtest.h>

TEST(VellorTerrainBusiness, IsOneForAll)
{
    const auto business = std::dynamic_pointer_cast<SUR::VellorTerrainBusinessC>(ABL::CreateBusiness(30));
    ASSERT_NE(business, nullptr);
    EXPECT_NE(business->GetC3D(), nullptr);
    EXPECT_EQ(ABL::CreateBusiness(30), business);
}
