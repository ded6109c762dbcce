/*
 * Sets up the road library with a test configuration, a road model whose station the test chooses,
 * and a setout method that records the chainage it was asked for. A test calls Start for a setout
 * type, gives the wizard a road with UseRoad or UseSampleRoad, then calls Measure, which puts a
 * point into the setout model, calculates and returns that model. UseRoad passes its layer through
 * the test loader, whereas UseSampleRoad goes through the job's database. Configuration and models
 * sit in process-wide containers, which the fixture's destructor cleans up.
 */
#pragma once

#include "RCL_SampleDesign.h"
#include "TST_Screen.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_InfoPageConfig.h"
#include "WP_ModelManager.h"
#include "WP_ObjectWizardModel.h"
#include "WP_PanelInfo.h"
#include "WP_RoadConfigController.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadLayer.h"
#include "WP_RoadLoader.h"
#include "WP_RoadModel.h"
#include "WP_RoadSetoutMethod.h"
#include "WP_Setout2ndDtmData.h"
#include "WP_Setout2ndLineData.h"
#include "WP_SetoutBullseyeData.h"
#include "WP_SetoutCentrelineData.h"
#include "WP_SetoutCoordinateData.h"
#include "WP_SetoutErrorData.h"
#include "WP_SetoutInfoData.h"
#include "WP_SetoutManDtmData.h"
#include "WP_SetoutMethodContainer.h"
#include "WP_SetoutModel.h"
#include "WP_SetoutSlopeData.h"
#include "WP_SetoutStringlineData.h"
#include "WP_Tokens.h"

namespace WP {

class TestSetoutModelC : public SetoutModelC {
public:
    // Adds the same data blocks whatever the setout type, so one model serves each type that Start
    // is given.
    TestSetoutModelC()
    {
        AddSetoutData(new SetoutCentrelineDataC);
        AddSetoutData(new SetoutCoordinateDataC);
        AddSetoutData(new SetoutStringlineDataC);
        AddSetoutData(new SetoutSlopeDataC);
        AddSetoutData(new SetoutBullseyeDataC);
        AddSetoutData(new SetoutErrorDataC);
        AddSetoutData(new Setout2ndDtmDataC);
        AddSetoutData(new SetoutManDtmDataC);
        AddSetoutData(new Setout2ndLineDataC);
        AddSetoutData(new SetoutInfoDataC);
    }
    bool StorePointResult(const ODM::DbPointResultRefC&) override { return false; }
    bool StoreApplSettings() override { return false; }

protected:
    void StoreSetoutType(ACS::DbHeaderAccessorC&) const override {}
};

/// Nothing but what all setouts have.
class TestSetoutMethodC : public RoadSetoutMethodI {
public:
    explicit TestSetoutMethodC(int setoutType)
    {
        SetInfoPageConfig(new InfoPageConfigC(setoutType, NO_TOKEN));
        SetModel(new TestSetoutModelC);
    }
    // Notes the defined chainage found in the model before answering, so a test can check which
    // chainage the calculation had reached. The flag is ignored.
    int CalculateDefinedPoint(bool) override
    {
        m_definedPoint = GetSetoutModel()->GetChainage(MVI_DefSta);
        return m_iAnswer;
    }
    void CalculateSpecificResults() override {}

    int m_iAnswer = 0;  ///< at the defined chainage
    // Overwritten by each CalculateDefinedPoint, so it shows the last call only.
    RCL::ChainageC m_definedPoint;

    using SetoutMethodI::CutTriangle;
    using SetoutMethodI::IsPointWithinRoadLimits;
    using SetoutMethodI::SetRoadLimits;
    using SetoutMethodI::TrimOutsideLimitPart;
};

// Makes AddSetoutMethod public, because the fixture adds its methods after the configuration has
// been registered.
class TestSetoutMethodsC : public SetoutMethodContainerC {
public:
    using SetoutMethodContainerC::AddSetoutMethod;
};

/// Without layers in the job it offers the test's own.
class TestRoadLoaderC : public RoadLoaderC {
public:
    // Hands out the same layer on each call, and null until UseRoad or a test has set one.
    GMP::RefCountPtrC<RCL::LayerC> CreateAditionalLayer() override { return m_pLayer; }

    GMP::RefCountPtrC<RCL::LayerC> m_pLayer;
};

class TestRoadConfigC : public ConfigI {
public:
    RoadLoaderC* GetRoadLoader() override { return &m_loader; }
    unsigned GetApplicationId() const override { return ODM::DbApplicationC::AT_Wendpath; }
    SetoutMethodContainerC* GetSetoutMethodContainer() override { return &m_methods; }
    // Every kind other than MK_RoadConfig maps to MODEL_ObjectWizard; SetoutTestC registers its
    // settings and wizard under these same two ids.
    unsigned GetModelId(ModelKindT kind) const override
    {
        return kind == MK_RoadConfig ? MODEL_RoadConfig : MODEL_ObjectWizard;
    }
    GUI::ControllerC* CreateConfigurationController(int) override { return new RoadConfigControllerC; }
    bool HasSetoutType(int) const override { return true; }
    // Null until a test fills m_pPages. The configuration stays the owner, so the pointer must not
    // be deleted by whoever receives it.
    PanelInfoViewEditC* GetLayerTerms() override { return m_pPages.get(); }

    std::unique_ptr<PanelInfoViewEditC> m_pPages;
    TestRoadLoaderC m_loader;
    TestSetoutMethodsC m_methods;
};

class TestRoadModelC : public RoadModelC {
public:
    // Makes the observer that leads to OnMeasurementReceived of this object. The empty
    // AttachMeasurementObserver below connects it to no source, so measurements do not arrive by
    // that way.
    TestRoadModelC()
    {
        m_pMeasurementObserver =
            std::make_unique<OBS::ObserverC>(methodToParam(&TestRoadModelC::OnMeasurementReceived), this);
    }
    using RoadModelC::InitTimeSinceLastShot;

    void AttachMeasurementObserver() override {}
    // The point is overwritten even when the answer is false, so callers must go by the return
    // value. Setting m_station to an empty point plays a missing station.
    bool GetStationPoint(GMP::Point3DC& point) const override
    {
        point = m_station;
        return !point.IsEmpty();
    }
    double GetTargetHeight() const override { return 0.0; }
    double GetVerticalOffset() const override { return 0.0; }
    void SetContinuous(bool on) { m_bContinuous = on; }
    void SetPerformance(double factor)
    {
        m_dPerformance = factor;
        m_bPerformanceActive = true;
    }

    GMP::Point3DC m_station;
};

/// The paths are straight from point to point, with gaps between them. Chainage 1000 at the start.
inline GMP::RefCountPtrC<RoadStringlineC> MakeRoadLine(unsigned id,
                                                       const std::vector<std::vector<GMP::Point3DC>>& paths)
{
    RCL::StringlineSourceC source;
    source.uniqueId = id;
    source.startChainage = 1000.0;
    source.polyline = GMP::RefCountPtrC<GMP::PolycurveC>(new GMP::Polyline3DC);
    // Each path becomes a PathC of its own, which keeps the gap. {{A, B, C}, {D, E}} gives a path
    // with AB and BC and a second one with DE.
    for (const auto& path : paths) {
        GMP::PathC part;
        for (std::size_t i = 1; i < path.size(); ++i) {
            part.AddSegment(GMP::LineC(path[i - 1], path[i]));
        }
        // Added even when it has no segment, as happens for a path with fewer than two points.
        source.polyline->AddPath(part);
    }
    GMP::RefCountPtrC<RoadStringlineC> line(new RoadStringlineC);
    line->Define(source);
    return line;
}

/// The road library as an application runs it, with a setout on a design of the test's.
class SetoutTestC : public TST::ScreenTestC {
protected:
    using ScreenTestC::Start;

    SetoutTestC()
    {
        // The ASSERT macros of GoogleTest cannot be used in a constructor, so a step that fails
        // here is reported and the remaining ones still run.
        EXPECT_TRUE(Activate("Site", ABL::AppSystemInfoC::JM_RoadJob));
        EXPECT_TRUE(ConfigContainerC::Instance()->AddConfig(m_pConfig));
        EXPECT_TRUE(ModelManagerC::Instance()->AddModel(m_pSettings, MODEL_RoadConfig));
        EXPECT_TRUE(ModelManagerC::Instance()->AddModel(m_pWizard, MODEL_ObjectWizard));
        // Made only now, so that the configuration and the other two models are already registered
        // when its constructor runs.
        m_pRoadModel = new TestRoadModelC;
        EXPECT_TRUE(ModelManagerC::Instance()->AddModel(m_pRoadModel, MODEL_Road));
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        GUI::ScreenC::Instance()->TakeMessages();
    }
    // Switches the automatic answer off on the shared screen, then removes the models before the
    // configuration they were registered after.
    ~SetoutTestC() override
    {
        GUI::ScreenC::Instance()->SetAnswerAll(false);
        ModelManagerC::Cleanup();
        ConfigContainerC::Cleanup();
    }

    // The method has to be in the container before it can be made active by its type. The returned
    // reference is meant for setting m_iAnswer and for Measure; the container holds the object.
    TestSetoutMethodC& Start(int setoutType)
    {
        auto* const method = new TestSetoutMethodC(setoutType);
        EXPECT_TRUE(m_pConfig->m_methods.AddSetoutMethod(method));
        EXPECT_TRUE(m_pConfig->m_methods.SetActiveSetoutMethod(setoutType));
        return *method;
    }

    // One line serves as both centreline and chainage line, and it is added to the layer before
    // its id is named for either role.
    void UseRoad(const GMP::RefCountPtrC<RoadStringlineC>& centreline)
    {
        const GMP::RefCountPtrC<RoadLayerC> layer(new RoadLayerC);
        EXPECT_TRUE(layer->AddStringline(centreline));
        EXPECT_TRUE(layer->SetCentrelineId(centreline->GetUniqueId()));
        layer->SetChainageStringlineId({centreline->GetUniqueId(), SD_RoadJob, nullptr});
        // The loader must have the layer before the wizard reloads, since CreateAditionalLayer
        // hands out what is stored here.
        m_pConfig->m_loader.m_pLayer = layer;
        m_pWizard->ReloadLayer();
        // A failed ASSERT leaves only UseRoad; the calling test goes on.
        ASSERT_EQ(m_pWizard->GetLayerCount(), 1U);
    }
    // The line gets id 1, which a test can use to look it up.
    void UseRoad(const std::vector<std::vector<GMP::Point3DC>>& paths) { UseRoad(MakeRoadLine(1, paths)); }

    // Writes the sample design into the road job first and then lets the wizard read it from
    // there; the loader's m_pLayer is not set.
    void UseSampleRoad()
    {
        RCL::CreateSampleRoad(GetJob(ABL::AppSystemInfoC::JM_RoadJob));
        ASSERT_TRUE(m_pWizard->GetLayerFromDb());
    }

    // Returns the method's own model and not a copy, so a second Measure on the same method
    // changes what the first reference shows. Read the results before measuring again.
    static SetoutModelC& Measure(TestSetoutMethodC& method, const GMP::Point3DC& point)
    {
        method.GetSetoutModel()->SetPt3D(MVI_ActPnt, point);
        method.CalculateAll();
        return *method.GetSetoutModel();
    }

    // Held by the road library.
    TestRoadConfigC* m_pConfig = new TestRoadConfigC;
    RoadConfigModelC* m_pSettings = new RoadConfigModelC;
    ObjectWizardModelC* m_pWizard = new ObjectWizardModelC;
    // Null until the constructor body has registered the other models.
    TestRoadModelC* m_pRoadModel = nullptr;
};

}  // namespace WP
