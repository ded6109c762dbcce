/*
 * Gives road tests a fixture that runs without screens, together with a configuration holding two
 * setout methods that return prepared answers. The fixture activates the road job, then registers
 * the configuration and the three models in process-wide containers, which its destructor empties
 * again. A test prepares the answer on the active method, adjusts the road model through its
 * setters and compares the message numbers that come back. MakeRoadLine supplies centrelines built
 * from plain points.
 */
#pragma once

#include "ABL_FrameTest.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_InfoPageConfig.h"
#include "WP_ModelManager.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadLayer.h"
#include "WP_RoadLoader.h"
#include "WP_RoadModel.h"
#include "WP_SetoutCentrelineData.h"
#include "WP_SetoutCoordinateData.h"
#include "WP_SetoutErrorData.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutMethodContainer.h"
#include "WP_SetoutModel.h"

#include <initializer_list>
#include <vector>

namespace WP {

/// A setout whose computation only gives the prepared answer.
class TestMethodC : public SetoutMethodI {
public:
    explicit TestMethodC(int setoutType)
    {
        SetInfoPageConfig(new InfoPageConfigC(setoutType, NO_TOKEN));
        SetModel(new ModelC);
    }
    // Computes no point and ignores the flag; the caller gets whatever the test last put into
    // m_iAnswer.
    int CalculateDefinedPoint(bool) override { return m_iAnswer; }
    void CalculateSpecificResults() override {}
    void OnRoadModelChanged(int, int) override {}

    int m_iAnswer = 0;

private:
    class ModelC : public SetoutModelC {
    public:
        ModelC()
        {
            AddSetoutData(new SetoutCentrelineDataC);
            AddSetoutData(new SetoutCoordinateDataC);
            AddSetoutData(new SetoutErrorDataC);
        }
        // Both store calls answer false and write nothing, so a test leaves no results or settings
        // behind through this model.
        bool StorePointResult(const ODM::DbPointResultRefC&) override { return false; }
        bool StoreApplSettings() override { return false; }

    protected:
        void StoreSetoutType(ACS::DbHeaderAccessorC&) const override {}
    };
};

class TestConfigC : public ConfigI {
public:
    RoadLoaderC* GetRoadLoader() override { return &m_loader; }
    unsigned GetApplicationId() const override { return 10040; }
    SetoutMethodContainerC* GetSetoutMethodContainer() override { return &m_methods; }
    // Every kind other than MK_RoadConfig ends up at MODEL_ObjectWizard. Both ids must stay those
    // under which RoadTestC registers m_pSettings and m_pWizard.
    unsigned GetModelId(ModelKindT kind) const override
    {
        return kind == MK_RoadConfig ? MODEL_RoadConfig : MODEL_ObjectWizard;
    }
    GUI::ControllerC* CreateConfigurationController(int) override { return nullptr; }
    bool HasSetoutType(int) const override { return true; }

private:
    struct MethodsC : SetoutMethodContainerC {
        // Both methods are added before one is made active by its type. GetMethod therefore
        // returns the SO_StakeStringline one until a test switches.
        MethodsC()
        {
            AddSetoutMethod(new TestMethodC(SO_StakeStringline));
            AddSetoutMethod(new TestMethodC(SO_StakeIndividualStringline));
            SetActiveSetoutMethod(SO_StakeStringline);
        }
    };

    RoadLoaderC m_loader;
    MethodsC m_methods;
};

class TestRoadModelC : public RoadModelC {
public:
    // There is no station: the answer is false and the point is left untouched.
    bool GetStationPoint(GMP::Point3DC&) const override { return false; }
    double GetTargetHeight() const override { return 0.0; }
    double GetVerticalOffset() const override { return 0.0; }
    void SetContinuous() { m_bContinuous = true; }
    // Sets the factor and its flag together, since the factor alone would leave
    // m_bPerformanceActive as it was.
    void SetPerformance(double factor)
    {
        m_dPerformance = factor;
        m_bPerformanceActive = true;
    }
};

/// A road application without screens; the road job is the only one.
class RoadTestC : public FrameTestC {
protected:
    RoadTestC()
    {
        Activate("Site", ABL::AppSystemInfoC::JM_RoadJob);
        ConfigContainerC::Instance()->AddConfig(new TestConfigC);
        ModelManagerC::Instance()->AddModel(m_pSettings, MODEL_RoadConfig);
        ModelManagerC::Instance()->AddModel(m_pWizard, MODEL_ObjectWizard);
        ModelManagerC::Instance()->AddModel(m_pRoadModel, MODEL_Road);
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        // Drops what the setup itself raised, so that a test's first TakeMessageNumbers reports
        // the test's own messages.
        GUI::ScreenC::Instance()->TakeMessages();
    }
    // The screen is shared, so the automatic answer has to be switched off or the next test would
    // inherit it. Models go before the configuration, the reverse of how they were added.
    ~RoadTestC() override
    {
        GUI::ScreenC::Instance()->SetAnswerAll(false);
        ModelManagerC::Cleanup();
        ConfigContainerC::Cleanup();
    }

    // Needs an active method. One of another class makes the reference cast throw std::bad_cast.
    static TestMethodC& GetMethod()
    {
        return dynamic_cast<TestMethodC&>(*ConfigContainerC::Instance()->GetActiveSetoutMethod());
    }
    static std::vector<unsigned> TakeMessageNumbers()
    {
        std::vector<unsigned> numbers;
        for (const auto& message : GUI::ScreenC::Instance()->TakeMessages()) {
            numbers.push_back(message.m_uNumber);
        }
        return numbers;
    }

    // Theirs belong to the model manager.
    RoadConfigModelC* m_pSettings = new RoadConfigModelC;
    // Member initialisers run before the constructor body, so these models exist before the job is
    // activated and the configuration is added.
    ObjectWizardModelC* m_pWizard = new ObjectWizardModelC;
    TestRoadModelC* m_pRoadModel = new TestRoadModelC;
};

/// Straights from point to point, with gaps between the parts; chainage 1000 at the start.
inline GMP::RefCountPtrC<RoadStringlineC> MakeRoadLine(unsigned id,
                                                       std::initializer_list<std::vector<GMP::Point3DC>> parts)
{
    RCL::StringlineSourceC source;
    source.uniqueId = id;
    source.startChainage = 1000.0;
    source.polyline = new GMP::Polyline3DC;
    for (const auto& points : parts) {
        // Starts at 1 because each segment needs a predecessor. Parts {A, B, C} and {D, E} give
        // AB, BC and DE, with nothing from C to D; a part with fewer than two points adds nothing.
        for (std::size_t i = 1; i < points.size(); ++i) {
            source.polyline->AddSegment(GMP::LineC(points[i - 1], points[i]));
        }
    }
    GMP::RefCountPtrC<RoadStringlineC> line(new RoadStringlineC);
    line->Define(source);
    return line;
}

}  // namespace WP
