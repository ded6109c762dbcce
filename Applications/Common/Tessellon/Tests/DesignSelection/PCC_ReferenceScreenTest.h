#pragma once

#include "ABL_RunApplication.h"
#include "GUI_Screen.h"
#include "GUI_SingleControllerApp.h"
#include "ODM_DbTechnicalPoint.h"
#include "OS_EventLoop.h"
#include "PCC_AppModel.h"
#include "PCC_JobTest.h"
#include "PCC_Reference.h"
#include "PCC_Tokens.h"
#include "SDI_Position.h"

/// Screens that make a reference, driven as a user does, on a job with a few points.
class ReferenceScreenTest : public JobTestC {
protected:
    ReferenceScreenTest()
    {
        StorePoint("A", {600000, 5200000, 100});
        StorePoint("B", {600010, 5200000, 100});
        StorePoint("C", {600000, 5200010, 105});
        m_pModel = new PCC::AppModel;
        m_modelHolder.SetModel(m_pModel);
        GUI::ScreenC::Instance()->SetAnswerAll(true);
    }
    ~ReferenceScreenTest() override
    {
        while (GUI::ApplicationC* application = GUI::ScreenC::Instance()->GetApplication()) {
            application->Close(EC_KEY_QUIT);
            OS::EventLoopC::Get().ProcessPending();
        }
        GUI::ScreenC::Instance()->TakeMessages();
        GUI::ScreenC::Instance()->SetAnswerAll(false);
    }

    static ODM::DbTechnicalPointRefC StorePoint(const StringC& id, const PCC::Point& place)
    {
        const bool hasHeight = !GMP::IsNAN(place.z);
        SDI::PositionC position;
        position.SetCoordinateClass(SDI::PositionC::CC_Control);
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, 1, hasHeight ? 2 : 0));
        position.SetCoordinates(place.ToSensorPoint());
        return ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Create(GetJob(), id), position);
    }

    template <class ControllerT>
    void Open()
    {
        auto* controller = new ControllerT;
        controller->SetModel(m_pModel);
        auto* application = new GUI::SingleControllerAppC(PCC::AT_AppId);
        application->SetController(controller);
        ASSERT_EQ(ABL::RunApplication(application, nullptr, PCC::AT_AppId, 0, 0), 1);
        OS::EventLoopC::Get().ProcessPending();
    }
    static bool IsOpen() { return GUI::ScreenC::Instance()->GetApplication() != nullptr; }

    static void Act(const std::string& calls)
    {
        std::string error;
        EXPECT_TRUE(GUI::ScreenC::Instance()->Act(calls, error)) << calls << ": " << error;
        OS::EventLoopC::Get().ProcessPending();
    }

    /// Numbers of the messages since the last call.
    static std::vector<unsigned> TakeMessages()
    {
        std::vector<unsigned> numbers;
        for (const auto& message : GUI::ScreenC::Instance()->TakeMessages()) {
            if (message.m_uNumber != 0) {
                numbers.push_back(message.m_uNumber);
            }
        }
        return numbers;
    }

    /// Deviation of a point from the reference; NOT_SET without one.
    double Measure(const PCC::Point& point) const
    {
        PCC::ReferenceI* reference = m_pModel->GetReference();
        return reference != nullptr ? reference->Project(point).Distance : PCC::NOT_SET;
    }

    PCC::AppModel* m_pModel;
    GUI::ModelHandlerC m_modelHolder;
};
