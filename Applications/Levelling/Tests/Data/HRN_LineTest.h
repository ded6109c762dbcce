/*
 * Builds finished levelling lines straight through the database classes, without running the
 * application or measuring, for tests that read lines. The constructor creates the instrument that
 * the setups share; MakeLine writes the totals, MakePoint and MakeSight add stored points and
 * sights, and MakeLineOfOneStation joins them into a small line whose heights fit together.
 * FindPoint goes the other way and reads the sights back with HRN::ReadSights.
 */
#pragma once

#include "GMAT_Constants.h"
#include "GMAT_DateTime.h"
#include "HRN_Model.h"
#include "HRN_Records.h"
#include "HRN_Sights.h"
#include "HRN_Texts.h"
#include "ODM_DbInstrument.h"
#include "SDI_OPTCalibration.h"
#include "SDI_OPTMeasData.h"
#include "SDI_OPTSetupData.h"
#include "TST_Screen.h"

/// Levelling lines as the survey leaves them in the job.
class LineTest : public TST::ScreenTestC {
protected:
    LineTest()
    {
        m_instrument = ODM::DbInstrumentC::Create(GetJob(), "TS <12>");
        m_instrument->SetSerialNumber("1234567");
        ODM::DbOPTCalibrationC::Create(m_instrument, SDI::OPTCalibrationC());
    }

    static ODM::DbApplicationRefC MakeLine(const char* id, double totalDistance)
    {
        const auto line = ODM::DbApplicationC::Create(GetJob(), id, 1, HRN::APPLICATION_ID);
        line->SetCreationTime(GMAT::ComposeDateTime(2026, 5, 4, 8, 30, 0));
        HRN::ACS::DbApplSettingsAccessorC settings;
        settings.Attach(*line);
        settings.SetLineId(id);
        settings.SetDescription("Canal, north bank");
        settings.SetTotalDistance(totalDistance);
        settings.SetDistanceBalance(0.5);
        settings.SetTotalHeight(-0.25);
        return line;
    }

    /// @param easting undefined for a point with a height alone
    static ODM::DbTechnicalPointRefC MakePoint(const ODM::DbApplicationRefC& line, const char* id, double height,
                                               int coordinateClass, double easting = GMP::UNDEFINED)
    {
        using SDI::CrsC;
        // A NaN easting chooses a point with a height alone: the vertical system and two undefined
        // coordinates. A station gets 0.0 and its easting in the grid.
        const bool isStation = !GMP::IsNAN(easting);
        SDI::PositionC position;
        position.SetCoordinateClass(coordinateClass);
        position.SetCRS(CrsC(isStation ? CrsC::CS_Grid : CrsC::CS_Vertical, CrsC::GD_Local, CrsC::HK_Orthometric));
        position.SetCoordinates({isStation ? 0.0 : GMP::UNDEFINED, easting, height});
        // Points of one id share one abstract point, so it is created the first time and found
        // from then on. A sight alone makes two technical points under its id.
        auto name = ODM::DbAbstractPointC::Find(GetJob(), id);
        if (name.IsNull()) {
            name = ODM::DbAbstractPointC::Create(GetJob(), id);
        }
        const auto point = ODM::DbTechnicalPointC::Create(GetJob(), name, position, line);
        point->SetStatus(2, 0);
        point->SetTimeStamp(GMAT::ComposeDateTime(2026, 5, 4, 8, 31, 0));
        return point;
    }

    /// The sight's own record comes behind that of its face, as in the survey.
    ODM::DbPointResultRefC MakeSight(const ODM::DbApplicationRefC& line, const char* role, const char* id,
                                     double height, double heightDifference, const ODM::DbOPTInstrumentSetupRefC& setup)
    {
        SDI::OPTMeasDataC data;
        data.SetSlopeDistance(40.0);
        data.SetV(GMAT::PI / 2.0);
        data.SetReflectorHeight(1.5F, 3);
        const auto measurement =
            ODM::DbOPTMeasurementC::Create(MakePoint(line, id, height, SDI::PositionC::CC_Measured), data);
        measurement->SetSetup(*setup);
        const auto result =
            ODM::DbPointResultC::Create(GetJob(), role, line, MakePoint(line, id, height, SDI::PositionC::CC_Measured));
        HRN::ACS::DbPointResultAccessorC values;
        values.Attach(*result);
        values.SetHeightDiffAvg(heightDifference);
        // The result refers to its face by the measurement's id, so the measurement has to be
        // there first.
        values.SetF1MeasId(0, measurement->GetUniqueId());
        return result;
    }

    /// That to which the surveyor gives code and annotations.
    static ODM::DbTechnicalPointRefC FindPoint(const ODM::DbApplicationRefC& line, const char* id)
    {
        // Where several sights have this id, the last one wins; without one the reference stays
        // empty.
        ODM::DbTechnicalPointRefC found;
        for (const HRN::SightT& sight : HRN::ReadSights(line)) {
            if (sight.m_point->GetName() == StringC(id)) {
                found = sight.m_point;
            }
        }
        return found;
    }

    /// Backsight to a point of 100 m, an intermediate sight and a foresight.
    ODM::DbApplicationRefC MakeLineOfOneStation(const char* id, const char* station = "STN1")
    {
        // The numbers fit together: the instrument stands at 100 + 1.5 = 101.5, Gully lies at
        // 101.5 - 0.625 = 100.875, TP1 at 101.5 - 1.75 = 99.75, and 99.75 - 100 gives the total of
        // -0.25. Who changes one has to change the others.
        const auto line = MakeLine(id, 80.5);
        HRN::ACS::DbApplSettingsAccessorC settings;
        settings.Attach(*line);
        settings.SetFirstBacksight(MakePoint(line, "BM1", 100.0, SDI::PositionC::CC_Control));
        const auto setup = ODM::DbOPTInstrumentSetupC::Create(
            MakePoint(line, station, 101.5, SDI::PositionC::CC_Adjusted, 40.0), SDI::OPTSetupDataC(), m_instrument);
        const auto backsight = MakeSight(line, "Backsight", "BM1", 100.0, 1.5, setup);
        // The values of the whole station are kept in the result of its backsight.
        HRN::ACS::DbPointResultAccessorC values;
        values.Attach(*backsight);
        values.SetInstrElevation(101.5);
        values.SetStnDistance(80.5);
        values.SetStnDistBalance(0.5);
        values.SetStnDeltaHeight(-0.25);
        MakeSight(line, "Intermediate", "Gully", 100.875, 0.625, setup);
        MakeSight(line, "Foresight", "TP1", 99.75, 1.75, setup);
        return line;
    }

    ODM::DbInstrumentRefC m_instrument;
};
