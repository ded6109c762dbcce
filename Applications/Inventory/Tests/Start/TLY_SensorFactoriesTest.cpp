/*
 * Checks that the registry keeps one factory for each kind of sensor, the latest one registered,
 * until it is withdrawn or all are cleaned up.
 */
#include "TLY_SensorFactories.h"

#include <gtest/gtest.h>

TEST(SensorFactories, KnowThePlugInsThatAreLoaded)
{
    using FactoryT = int;
    FactoryT opt, newerOpt, gps;
    TLY::SensorFactoriesC<FactoryT> sensors;
    sensors.RegisterOptFactory(&opt);
    sensors.RegisterGpsFactory(&gps);
    sensors.RegisterOptFactory(&newerOpt);
    // The newer factory has replaced this one, so withdrawing it must not empty the place.
    sensors.Withdraw(&opt);
    EXPECT_EQ(sensors.GetOptFactory(), &newerOpt) << "has taken its place";
    sensors.Withdraw(&newerOpt);
    EXPECT_EQ(sensors.GetOptFactory(), nullptr);
    EXPECT_EQ(sensors.GetGpsFactory(), &gps);
    sensors.Cleanup();
    EXPECT_EQ(sensors.GetGpsFactory(), nullptr);
}
