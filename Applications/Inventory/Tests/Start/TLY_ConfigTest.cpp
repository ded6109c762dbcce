/*
 * Checks how settings are loaded, stored and passed from the controller of one sensor to that of
 * the other. A small controller with a single depth serves as the example. A change announced by
 * one model goes through a merger to the other controller, which takes the value over and stores
 * it at once. The last test runs the same controller to see that the inventory can't be started
 * twice.
 */
#include "TLY_Config.h"

#include "ABL_SystemState.h"
#include "CPI_Archive.h"
#include "TLY_ExecuteTester.h"
#include "TST_Screen.h"

namespace {

using ABL::SystemStateC;

struct DepthModelC : TLY::ConfigModelC {
    double m_dDepth = 0.0;
};

/// Settings as an application built on the inventory has them. Their first version stored nothing.
class DepthSettingsC : public TLY::ConfigControllerC {
public:
    explicit DepthSettingsC(int sensorKind, unsigned version = 2)
        : ConfigControllerC(new DepthModelC, 15999, sensorKind, version, L"Depth")
    {
        // Loading relies on the methods overridden below, which a call from the base constructor
        // would not reach yet.
        LoadConfigData();
    }

    // The cast is unchecked. It holds because the constructor makes a DepthModelC and SetModel
    // refuses a model of another kind.
    double& Depth() const { return static_cast<DepthModelC*>(GetModel())->m_dDepth; }

    void TakeOver(const TLY::ConfigModelC& other) override
    {
        Depth() = static_cast<const DepthModelC&>(other).m_dDepth;
        GetModel()->NotifyChange(1);
        EXPECT_TRUE(StoreConfigData());
    }
    // Despite its name it writes: the value goes from the model into the archive.
    void ReadModel(unsigned, CPI::ArchiveC* archive) override { archive->Write(Depth()); }

protected:
    void SetFactoryDefaults() override { Depth() = 1.5; }
    void ReadConfigValues(CPI::ArchiveC& archive, unsigned version) override
    {
        // Version 1 has no depth to read, so the value from before the call remains.
        if (version >= 2) {
            archive.Read(Depth());
        }
    }
};

class SensorSettings : public TST::ScreenTestC {};

TEST_F(SensorSettings, ChangedForOneSensorHoldForTheOther)
{
    const DepthSettingsC opt(SystemStateC::SK_Opt);
    auto gps = std::make_unique<DepthSettingsC>(SystemStateC::SK_Gnss);
    // It listens to the model of gps and so has to be made before gps is moved away. The two
    // mergers form a ring, in which a change must not run round.
    const TLY::ConfigMergerC back(gps->GetModel(), std::make_unique<DepthSettingsC>(SystemStateC::SK_Opt));
    // Moving the pointer leaves the controller where it is, so this reference stays valid.
    const DepthSettingsC& other = *gps;
    const TLY::ConfigMergerC merger(opt.GetModel(), std::move(gps));
    EXPECT_EQ(other.Depth(), 1.5);

    opt.Depth() = 0.8;
    opt.GetModel()->EnableNotification(false);
    opt.GetModel()->NotifyChange(1);
    EXPECT_EQ(other.Depth(), 1.5) << "only shown, not changed";
    opt.GetModel()->EnableNotification(true);
    opt.GetModel()->NotifyChange(1);
    EXPECT_EQ(other.Depth(), 0.8);
    EXPECT_EQ(DepthSettingsC(SystemStateC::SK_Gnss).Depth(), 0.8) << "stored";
    // TakeOver announces a change too. If back passed it on, 0.8 would be stored here as well.
    EXPECT_EQ(DepthSettingsC(SystemStateC::SK_Opt).Depth(), 1.5) << "and not sent back";
}

TEST_F(SensorSettings, OfAnOlderVersionKeepDefaultsForWhatIsNew)
{
    DepthSettingsC old(SystemStateC::SK_Opt, 1);
    old.Depth() = 0.8;
    ASSERT_TRUE(old.StoreConfigData());
    // Read as the same version, the depth keeps the initial 0.0 of the model. For version 3 the
    // stored data is older, so the factory default of 1.5 applies.
    EXPECT_EQ(DepthSettingsC(SystemStateC::SK_Opt, 1).Depth(), 0.0);
    EXPECT_EQ(DepthSettingsC(SystemStateC::SK_Opt, 3).Depth(), 1.5);
}

TEST_F(SensorSettings, StayWithAModelOfTheirOwnKind)
{
    DepthSettingsC settings(SystemStateC::SK_Opt);
    TLY::ConfigModelC* model = settings.GetModel();
    ABL::AppConfigModelC foreign;
    EXPECT_FALSE(settings.SetModel(&foreign));
    EXPECT_EQ(settings.GetModel(), model);
}

TEST_F(SensorSettings, InventoryStartsOnce)
{
    TLY::InventoryExecuteTesterC tester;
    tester.SetSilent(true);
    EXPECT_TRUE(tester.CanExecute());
    auto* application = new GUI::SingleControllerAppC;
    application->SetController(new DepthSettingsC(SystemStateC::SK_Opt));
    Start(application, TLY::TEXTS);
    // Starting is refused only while the application runs; after End it is possible again.
    EXPECT_FALSE(tester.CanExecute());
    End();
    EXPECT_TRUE(tester.CanExecute());
}

}  // namespace
