#pragma once

#include "GUI_DeclarativeCtrl.h"
#include "STO_StakeoutController.h"
#include "STO_StakeoutModel.h"
#include "TST_Screen.h"

#include <cmath>
#include <nlohmann/json.hpp>

/// A design job with three pegs, and what a surveyor sees of the way to them.
class StakeoutTestC : public TST::ScreenTestC {
protected:
    StakeoutTestC()
    {
        MakeJob("Design");
        Activate("Design", ABL::AppSystemInfoC::JM_DataJob);
        AddPeg(L"P1", 1020, 1030, 101);
        AddPeg(L"P2", 1040, 1030, 101);
        AddPeg(L"P3", 1022, 1031, GMP::UNDEFINED);
    }

    static ODM::DbDatabaseC* GetDesign() { return GetJob(ABL::AppSystemInfoC::JM_DataJob); }

    static void AddPeg(const StringC& id, double east, double north, double height)
    {
        SDI::PositionC position;
        position.SetCoordinateClass(SDI::PositionC::CC_Control);
        position.SetCRS({SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric});
        position.SetCoordinates({north, east, height});
        ODM::DbTechnicalPointC::Create(GetDesign(), ODM::DbAbstractPointC::Create(GetDesign(), id), position);
    }

    static ODM::DbTechnicalPointRefC FindPeg(const StringC& id)
    {
        return ODM::DbTechnicalPointC::Find(GetDesign(), id);
    }

    /// What the guide shows.
    static nlohmann::json GetGuide()
    {
        const auto screen = nlohmann::json::parse(GUI::ScreenC::Instance()->GetJson());
        for (const auto& ctrl : screen["ctrls"]) {
            if (ctrl["class"] == "DeclarativeCtrl") {
                return ctrl["properties"];
            }
        }
        return {};
    }

    static std::string GetInfo() { return nlohmann::json::parse(GUI::ScreenC::Instance()->GetJson())["info"]; }
};

/// Knows nothing but the arrow and the two numbers. Far from the peg he turns and walks where the arrow points, beside
/// it he steps ahead and sideways; his steps are never quite as long as he means them.
class WalkerC {
public:
    WalkerC(double east, double north) : m_dEast(east), m_dNorth(north) {}

    void Follow(const nlohmann::json& guide)
    {
        constexpr double nearby = 1.0;
        constexpr double longest = 3.0;
        constexpr double clumsy = 0.93;
        const double along = guide["along"];
        const double across = guide["across"];
        const double distance = std::hypot(along, across);
        if (distance >= nearby) {
            m_dFacing += std::atan2(across, along);
            const double step = std::min(distance, longest) * clumsy;
            Step(step, 0.0);
        } else {
            Step(along * clumsy, across * clumsy);
        }
    }

    void Step(double ahead, double right)
    {
        m_dEast += ahead * std::sin(m_dFacing) + right * std::cos(m_dFacing);
        m_dNorth += ahead * std::cos(m_dFacing) - right * std::sin(m_dFacing);
    }

    double m_dEast, m_dNorth;
    double m_dFacing = 0.0;  ///< north at first
};
