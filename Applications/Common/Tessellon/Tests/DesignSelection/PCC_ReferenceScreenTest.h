/*
 * Gives each test a job with three points, one PCC::AppModel and a way to open a controller on it.
 * Tests call Open, send input through the base class and then read the outcome from the model with
 * Measure, or from the screen with IsOpen and TakeMessages. The model outlives the separate
 * screens, so what one screen stores in it is there for the next.
 */
#pragma once

#include "ODM_DbTechnicalPoint.h"
#include "PCC_AppModel.h"
#include "PCC_Reference.h"
#include "PCC_Tokens.h"
#include "SDI_Position.h"
#include "TST_Screen.h"

/// Screens that make a reference, driven as a user does, on a job with a few points.
class ReferenceScreenTest : public TST::ScreenTestC {
protected:
    ReferenceScreenTest()
    {
        StorePoint("A", {600000, 5200000, 100});
        StorePoint("B", {600010, 5200000, 100});
        // C lies 10 m north of A and 5 m higher, while A and B share one height. Three points in a
        // row would define no plane.
        StorePoint("C", {600000, 5200010, 105});
        m_pModel = new PCC::AppModel;
        m_modelHolder.SetModel(m_pModel);
        GUI::ScreenC::Instance()->SetAnswerAll(true);
    }
    ~ReferenceScreenTest() override { End(EC_KEY_QUIT); }  // while the model lives

    static ODM::DbTechnicalPointRefC StorePoint(const StringC& id, const PCC::Point& place)
    {
        // A height of NaN marks a point of a plan; its reference system then gets 0 instead of 2
        // as the last argument.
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
        // Model and controller are attached before Start brings the application to the screen.
        controller->SetModel(m_pModel);
        auto* application = new GUI::SingleControllerAppC(PCC::AT_AppId);
        application->SetController(controller);
        Start(application, PCC::AT_AppId);
    }
    static bool IsOpen() { return GUI::ScreenC::Instance()->GetApplication() != nullptr; }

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
