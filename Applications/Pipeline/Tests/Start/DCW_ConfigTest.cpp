/*
 * Checks how the settings of the pipeline are stored, read back, edited and given up.
 * ConfigControllerC loads them into its model when it is created, and TakeOver or the confirmed
 * page stores them for the next controller. Where a page is closed before the check, a
 * ModelHandlerC holds on to its model, so that the result can still be read. Two tests follow the
 * fixed height point through confirmations and a change of job, and the last one asks whether the
 * pipeline may start.
 */
#include "DCW_Config.h"

#include "ABL_SystemState.h"
#include "CPI_ConfigSetArchive.h"
#include "DCW_ConfigModel.h"
#include "DCW_ExecuteTester.h"
#include "GUI_Application.h"
#include "GUI_ModelHandler.h"
#include "TST_Screen.h"

namespace DCW {
namespace {

using ConfigTestC = TST::ScreenTestC;
using SensorT = ABL::SystemStateC;

TEST_F(ConfigTestC, BothSensorsShareTheSettings)
{
    ConfigControllerC optic(SensorT::SK_Opt);
    ConfigModelDataC& settings = optic.GetModel()->m_settings;
    settings.m_dPUPLengthLimit = 0.3;
    settings.m_eCoverReference = CR_FixedPoint;
    settings.m_strFixedHeightPoint = L"BM7";
    settings.m_dWeldDepthLimit = 1.2;
    settings.m_ePUPIdSuffix = PIS_Letter;
    settings.m_bCheckWeldReferenceLineOffset = true;
    settings.m_dWeldReferenceLineOffsetLimit = 0.5;
    // The receiver's controller takes over the model of the total station and is gone after this
    // statement, so the one created next has to read what was stored. Values such as 0.3 and 1.2
    // differ from the defaults 0.2 and 1.5, so defaults can't pass for them.
    ConfigControllerC(SensorT::SK_Gnss).TakeOver(*optic.GetModel());

    const ConfigControllerC restarted(SensorT::SK_Gnss);
    const ConfigModelDataC& shared = restarted.GetModel()->m_settings;
    EXPECT_EQ(shared.m_dPUPLengthLimit, 0.3);
    EXPECT_EQ(shared.m_eCoverReference, CR_FixedPoint);
    EXPECT_EQ(shared.m_strFixedHeightPoint, StringC("BM7"));
    EXPECT_EQ(shared.m_dWeldDepthLimit, 1.2);
    EXPECT_EQ(shared.m_ePUPIdSuffix, PIS_Letter);
    EXPECT_TRUE(shared.m_bCheckWeldReferenceLineOffset);
    EXPECT_EQ(shared.m_dWeldReferenceLineOffsetLimit, 0.5);
}

TEST_F(ConfigTestC, WhatAnotherVersionStoredLandsInItsPlaceOrNowhere)
{
    // The second pass writes a text where a number belongs. Then nothing of the archive is used,
    // not even the false written before it: m_bPromptForPUP is true, and the limits are 0.2 and
    // 1.5.
    for (const bool isFitting : {true, false}) {
        constexpr short fixedPoint = CR_FixedPoint;
        constexpr short horizontal = MAT::DK_Horizontal;
        CPI::ConfigSetArchiveC archive(APP_ID, 1);
        archive.SetVersionNumber(1);  // which ended before the endings of pups
        archive.Write(false);
        isFitting ? archive.Write(0.3) : archive.Write(StringC("0.3 m"));
        // The fold writes its arguments from left to right. The archive is read by position, so
        // this order has to be that of the settings, and the enumerations go in as short.
        const auto write = [&archive](const auto&... values) { (archive.Write(values), ...); };
        write(false, 0.04, horizontal, true, fixedPoint, 6.0, StringC("BM7"), false, 1.2);
        ASSERT_TRUE(archive.Store());

        const ConfigControllerC config(SensorT::SK_Opt);
        const ConfigModelDataC& settings = config.GetModel()->m_settings;
        EXPECT_EQ(settings.m_bPromptForPUP, !isFitting);
        EXPECT_EQ(settings.m_dPUPLengthLimit, isFitting ? 0.3 : 0.2);
        EXPECT_EQ(settings.m_strFixedHeightPoint, StringC(isFitting ? "BM7" : ""));
        EXPECT_EQ(settings.m_dWeldDepthLimit, isFitting ? 1.2 : 1.5);
        // The archive ends before these two, so they have their defaults in both passes.
        EXPECT_EQ(settings.m_ePUPIdSuffix, PIS_Number);
        EXPECT_EQ(settings.m_dWeldReferenceLineOffsetLimit, 0.2);
    }
}

/// Also what stands on a page that was left before.
TEST_F(ConfigTestC, EscapeChangesNothing)
{
    // Escape has to come first: a confirmed 0.5 would be stored, and the next page would start
    // with it instead of 0.2.
    for (const bool isConfirmed : {false, true}) {
        GUI::ModelHandlerC inUse;  // as by the screens that measure
        inUse.SetModel(Run(new ConfigControllerC(SensorT::SK_Opt))->GetModel());
        // The 0.5 is typed on the first page, which is no longer in front when the key is pressed.
        Act(R"([["Enter", 147, "0.5"], ["Tab", 1]])");
        Act(isConfirmed ? R"([["Key", 0]])" : R"([["Escape"]])");
        EXPECT_EQ(static_cast<ConfigModelC*>(inUse.GetModel())->m_settings.m_dPUPLengthLimit, isConfirmed ? 0.5 : 0.2);
    }
}

TEST_F(ConfigTestC, TheFixedPointIsTheOneThatWasChosen)
{
    StorePoint("1");
    StorePoint("BM2");
    const struct {
        const char* m_szCalls;
        const char* m_szShown;
        const char* m_szKept;
    } cases[] = {{R"([["Key", 0]])", "", "BM7"},  // of another job
                 {R"([["Choose", 162, "BM2"], ["Key", 0]])", "", "BM2"},
                 {R"([["Key", 0]])", "BM2", "BM2"}};
    // The cases build on each other. The first confirms BM7, which this job doesn't have, so the
    // field is empty but the name is kept. The second replaces it with BM2, and the third finds
    // BM2 already there.
    for (const auto& c : cases) {
        auto* config = new ConfigControllerC(SensorT::SK_Opt);
        ConfigModelDataC& settings = config->GetModel()->m_settings;
        settings.m_eCoverReference = CR_FixedPoint;
        if (settings.m_strFixedHeightPoint.IsEmpty()) {
            settings.m_strFixedHeightPoint = L"BM7";
        }
        GUI::ModelHandlerC inUse;
        inUse.SetModel(Run(config)->GetModel());
        Act(R"([["Tab", 2]])");
        EXPECT_EQ(GetText(162), c.m_szShown);
        Act(c.m_szCalls);
        EXPECT_EQ(static_cast<ConfigModelC*>(inUse.GetModel())->m_settings.m_strFixedHeightPoint, StringC(c.m_szKept));
    }
}

/// They are opened once and outlive the job, which is closed with the choice of another one.
TEST_F(ConfigTestC, TheFixedPointIsOneOfTheJobInUse)
{
    class ApplicationC : public GUI::ApplicationC {
    public:
        // Brings back the plain controller, so the application goes on and the configuration can
        // be opened again.
        void OnActiveControllerClosed(int, int) override { SetActiveController(1, true); }
    };
    StorePoint("1");
    auto* application = new ApplicationC;
    auto* config = new ConfigControllerC(SensorT::SK_Opt);
    config->GetModel()->m_settings.m_eCoverReference = CR_FixedPoint;
    application->AddController(1, std::make_unique<GUI::ControllerC>(), true);
    // The application owns the controller from here on; the raw pointer is good as long as the
    // application runs.
    application->AddController(2, std::unique_ptr<GUI::ControllerC>(config));
    Start(application);
    const auto open = [application](const char* point) {
        EXPECT_TRUE(application->SetActiveController(2, true));
        Act(R"([["Tab", 2], ["Choose", 162, ")" + std::string(point) + R"("], ["Key", 0]])");
    };
    open("1");
    MakeJob("Works");
    ASSERT_TRUE(Activate("Works", ABL::AppSystemInfoC::JM_MeasJob));
    StorePoint("BM2");
    open("BM2");
    // Stored after the page was open in the same job: the list of points has to be read at each
    // opening, not just after a change of job.
    StorePoint("BM3");
    open("BM3");
    EXPECT_EQ(config->GetModel()->m_settings.m_strFixedHeightPoint, StringC("BM3"));
}

TEST_F(ConfigTestC, ThePipelineStartsOnce)
{
    const PipelineExecuteTesterC tester;
    EXPECT_TRUE(tester.CanExecute());
    auto* application = new GUI::SingleControllerAppC;
    application->SetController(new ConfigControllerC(SensorT::SK_Opt));
    Start(application, APP_ID);
    GUI::ScreenC::Instance()->AnswerNext(2);
    // The tester was created before the start, so its answer has to depend on what is running at
    // the moment of the call.
    EXPECT_FALSE(tester.CanExecute());
}

}  // namespace
}  // namespace DCW
