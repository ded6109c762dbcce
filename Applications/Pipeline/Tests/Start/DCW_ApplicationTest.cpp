/*
 * Starts the pipeline application several times in a row and compares what the next run knows with
 * what the run before left behind. The fixture registers an optical factory, and StartDuctwork
 * builds a new application and hands out its model, so a value found there has outlasted the run
 * that set it. The scripts given to Act press keys and fill fields of the page in front. Answers
 * to messages are queued before the step that raises them.
 */
#include "DCW_Application.h"

#include "ABL_SystemState.h"
#include "DCW_Config.h"
#include "DCW_ControllerFactory.h"
#include "DCW_Model.h"
#include "DCW_Texts.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "ODM_DbFeature.h"
#include "TST_Screen.h"
#include "TST_Utm32.h"
#include "VLR_SampleCodes.h"

namespace DCW {
namespace {

// The configuration page is the real one, while the survey screen is a plain GUI::ControllerC, so
// a run gets past the start pages without an instrument.
class TotalStationC : public ControllerFactoryI {
public:
    ConfigControllerC* CreateConfigController() override { return new ConfigControllerC(ABL::SystemStateC::SK_Opt); }
    GUI::ControllerC* CreateSurveyController(PipelineModelC*, ConfigModelC*) override { return new GUI::ControllerC; }
};

class ApplicationTestC : public TST::ScreenTestC {
protected:
    ApplicationTestC()
    {
        m_world.Connect(ABL::SystemStateC::SK_Gnss, false);  // it would ask for a coordinate system
        ControllerFactoryContainerC::Instance()->RegisterOptFactory(&m_sensor);
    }
    ~ApplicationTestC() override
    {
        // The application ends while the factory is still registered. The container is a singleton
        // that outlives the fixture, so the address of m_sensor has to be withdrawn before the
        // member is destroyed.
        End();
        ControllerFactoryContainerC::Instance()->RegisterOptFactory(nullptr);
    }

    static PipelineModelC& StartDuctwork()
    {
        // The reference belongs to the run just started, so it has to be fetched anew after the
        // next start.
        return static_cast<PipelineModelC&>(*Start(new PipelineApplC, APP_ID)->GetModel());
    }

    TotalStationC m_sensor;
};

/// The roles of the codes are confirmed on a screen of their own, the rest with "Continue".
TEST_F(ApplicationTestC, WhatWasConfirmedOutlastsTheProgram)
{
    VLR::AddInventoryCodes(GetJob());
    {
        TLY::CodeMappingC& roles = *StartDuctwork().GetCodeMapping();
        // The comma is part of the name: it must come back whole, not as two entries.
        roles.SetCodelistName(CMI_JOINT, L"PIPE, STEEL");
        roles.SetCodelistName(CMI_WELD, L"");
        roles.SetCodelistName(CMI_INTERSECTION_VERTICAL_SEPARATION, L"Clearance");
        // The tick in "#2" is left with Escape, so the next run has m_bUseItemId false, though the
        // roles set above are kept.
        Act(R"([["Toggle", "#2"], ["Tab", 1], ["Escape"]])");
    }
    {
        PipelineModelC& model = StartDuctwork();
        EXPECT_EQ(model.GetRoleName(CMI_JOINT), StringC("PIPE, STEEL"));
        EXPECT_FALSE(model.HasRole(CMI_WELD));
        EXPECT_EQ(model.GetRoleName(CMI_INTERSECTION_VERTICAL_SEPARATION), StringC("Clearance"));
        EXPECT_FALSE(model.m_bUseItemId);
        model.GetCodeMapping()->Reset();
        model.m_eDesignHeightSource = DHS_StartPoint;
        model.m_bExportChainage = true;
        // The same tick, now confirmed with key 0 before the pages are left, so the third run has
        // it.
        Act(R"([["Toggle", "#2"], ["Key", 0], ["Escape"], ["Escape"]])");
    }
    const PipelineModelC& model = StartDuctwork();
    EXPECT_TRUE(model.m_bUseItemId);
    EXPECT_EQ(model.m_eDesignHeightSource, DHS_StartPoint);
    EXPECT_TRUE(model.m_bExportChainage);
}

/// A marker is measured with another application in between.
TEST_F(ApplicationTestC, ATypedDesignHeightStaysWithItsLine)
{
    VLR::AddInventoryCodes(GetJob());
    MakeJob("Design");
    ASSERT_TRUE(Activate("Design", ABL::AppSystemInfoC::JM_DataJob));
    const GMP::RefCountPtrC<GMP::Polyline2DC> line(new GMP::Polyline2DC);
    // The line has no heights of its own, so the design height can't be taken from it.
    line->AddSegment(GMP::LineC({1000.0, 990.0, GMP::UNDEFINED}, {1100.0, 990.0, GMP::UNDEFINED}));
    ODM::DbFeatureC::Create(GetJob(ABL::AppSystemInfoC::JM_DataJob), "Pipeline", line);
    const auto measure = [] {
        PipelineModelC& model = StartDuctwork();
        Act(R"([["Tab", 1], ["Choose", 117, "Pipeline"], ["Key", 0], ["Key", 0]])");
        return &model;
    };
    measure()->m_userDesignHeight = 98.0;
    Act(R"([["Escape"], ["Escape"], ["Escape"]])");
    EXPECT_EQ(measure()->m_userDesignHeight, 98.0);
}

TEST_F(ApplicationTestC, AnUnfitControlJobLeadsToTheChoiceOfJobs)
{
    MakeJob("Design");
    ASSERT_TRUE(Activate("Design", ABL::AppSystemInfoC::JM_DataJob));
    TST::SetUtm32(GetJob(), "UTM");
    const auto system = ODM::DbTransformationSetC::Create(GetJob(ABL::AppSystemInfoC::JM_DataJob), "UTM");
    system->SetKind(1);
    GetJob(ABL::AppSystemInfoC::JM_DataJob)->GetJob()->SetCoordinateSystem(*system);
    // The two jobs have systems that were set up differently under one name. The message comes
    // during the start, so its answer has to wait in the queue beforehand.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Start(new PipelineApplC, APP_ID);
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8524});
    EXPECT_EQ(GetTitle(), "Jobs");
    Act(R"([["Choose", "#1", 0], ["Key", 0]])");
    EXPECT_NE(GetTitle(), "Jobs");
}

/// The user has said "Use this file from now on", and then goes home. What he ticked on the way he never confirmed.
TEST_F(ApplicationTestC, AMergedFileIsInUseAtOnce)
{
    PipelineModelC& model = StartDuctwork();
    model.m_mergedFile = TLY::DataFileT{ABL::AppSystemInfoC::GetDefaultDevice(), L"Merged"};
    Act(R"([["Toggle", "#2"], ["Tab", 1], ["Escape"]])");
    const PipelineModelC& next = StartDuctwork();
    EXPECT_EQ(next.m_strLastInventoryDataFile, StringC("Merged"));
    EXPECT_FALSE(next.m_bUseItemId);
}

// The filter belongs to the measurement job. The unfit control job is there to bring up the page
// "Jobs" at the second start, where another measurement job can be chosen.
TEST_F(ApplicationTestC, TheCodeFilterHoldsForOneJob)
{
    VLR::AddInventoryCodes(GetJob());
    MakeJob("Works");
    MakeJob("Design");
    PipelineModelC& before = StartDuctwork();
    before.m_strFilterCode = L"WELD";
    Act(R"([["Key", 0], ["Escape"], ["Escape"]])");
    ASSERT_TRUE(Activate("Design", ABL::AppSystemInfoC::JM_DataJob));
    TST::SetUtm32(GetJob(), "UTM");
    const auto system = ODM::DbTransformationSetC::Create(GetJob(ABL::AppSystemInfoC::JM_DataJob), "UTM");
    system->SetKind(1);
    GetJob(ABL::AppSystemInfoC::JM_DataJob)->GetJob()->SetCoordinateSystem(*system);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    const PipelineModelC& model = StartDuctwork();
    // The job is still the same, so the filter is, too. The reference follows the running model,
    // which is why the checks after the choice of "Works" see the filter emptied.
    EXPECT_EQ(model.m_strFilterCode, StringC("WELD"));
    Act(R"([["Choose", "#0", "Works"], ["Choose", "#1", 0], ["Key", 0]])");
    EXPECT_EQ(model.m_oMeasJobHelper.GetJobName(), StringC("Works"));
    EXPECT_EQ(model.m_strFilterCode, StringC());
}

}  // namespace
}  // namespace DCW
