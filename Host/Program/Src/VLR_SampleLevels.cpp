/*
 * Fills a job with two bench marks and an unfinished levelling line whose readings are computed
 * back from known heights. For each entry of a table the line class stores an instrument setup,
 * two sights of two faces each and the mean results, and adds to running totals. Setups take their
 * place from those totals and the closing record stores them, so stations go in by their order
 * along the line and the line is finished after the last.
 */
#include "VLR_SampleLevels.h"

#include "GMAT_Constants.h"
#include "GMAT_DateTime.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbApplication.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbInstrument.h"
#include "ODM_DbJob.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_OPTMeasData.h"
#include "SDI_OPTSetupData.h"
#include "SDI_Position.h"
#include "VLR_SampleSite.h"

#include <cmath>

namespace VLR {
namespace {

// Added in face 1 and taken off in face 2, so the two heights of a sight lie 0.8 mm apart and
// their mean is the height in the table.
constexpr double FACE_DIFFERENCE = 0.0004;  ///< between each face and the mean

struct SightT {
    const char* m_szId;
    double m_dElevation, m_dDistance;
};

struct StationT {
    const char* m_szId;
    double m_dElevation;
    SightT m_back, m_fore;
};

// As the simulated street gives it with the instrument between the points.
constexpr StationT stations[] = {
    {"S1", 101.950, {"BM1", 101.250, 35.014}, {"TP1", 102.431, 35.014}},
    {"S2", 102.850, {"TP1", 102.431, 40.012}, {"TP2", 103.118, 40.000}},
};

class LineC {
public:
    explicit LineC(ODM::DbDatabaseC* job)
        : m_pJob(job),
          m_line(ODM::DbApplicationC::Create(job, L"Heightrun", ODM::DbApplicationC::RK_TotalStation,
                                             ODM::DbApplicationC::AT_Heightrun)),
          m_instrument(ODM::DbInstrumentC::Create(job, L"Sample"))
    {
        m_line->SetFlags(1);  // has point results
        m_line->SetTimeStamp(GMAT::Now());
    }

    // S1 gives the distance 35.014 + 35.014 = 70.028, balance 0 and rise 102.431 - 101.250 =
    // 1.181. S2 adds 80.012, 40.000 - 40.012 = -0.012 and 0.687, so the totals end at 150.040,
    // -0.012 and 1.868, and BM1's 101.250 + 1.868 is TP2's 103.118.
    void Add(const StationT& station)
    {
        // Has to run before the totals grow, because AddSetup reads the distance up to the
        // previous station's foresight.
        const auto setup = AddSetup(station);
        const auto back = AddSight(station, station.m_back, ODM::DbApplicationC::BACKSIGHT, setup);
        AddSight(station, station.m_fore, ODM::DbApplicationC::FORESIGHT, setup);

        const double distance = station.m_back.m_dDistance + station.m_fore.m_dDistance;
        const double balance = station.m_fore.m_dDistance - station.m_back.m_dDistance;
        const double rise = station.m_fore.m_dElevation - station.m_back.m_dElevation;
        m_dDistance += distance;
        m_dBalance += balance;
        m_dRise += rise;
        // The station's own values and the totals including it go on the backsight's result; the
        // foresight's result gets none of them.
        ODM::DbGenericResultC& fields = *back->GetGenericResult();
        fields.SetField("_InstrElevation", station.m_dElevation);
        fields.SetField("_StnDistance", distance);
        fields.SetField("_StnDistBalance", balance);
        fields.SetField("_StnDeltaHeight", rise);
        fields.SetField("_TotalDistance", m_dDistance);
        fields.SetField("_DistanceBalance", m_dBalance);
    }

    void Finish(const ODM::DbTechnicalPointRefC& start)
    {
        ODM::DbGenericResultC& fields = *m_line->GetGenericResult();
        fields.SetTypeName("HeightrunApplSettings");
        fields.SetField(ODM::DbApplicationC::LINE_NAME, L"Street");
        fields.SetField("_Description", L"From BM1 towards BM2");
        fields.SetField("_Operator", L"");
        fields.SetField("_Status", L"Open");
        fields.SetField("_MeasCompleted", true);
        fields.SetField("_TotalDistance", m_dDistance);
        fields.SetField("_DistanceBalance", m_dBalance);
        fields.SetField("_TotalHeight", m_dRise);
        fields.SetField(ODM::DbApplicationC::LINE_START, start);
    }

private:
    // The position comes by value: the marks set here stay out of the caller's copy, which
    // AddSetup goes on to store in the setup data.
    ODM::DbTechnicalPointRefC AddPoint(const char* id, SDI::PositionC position, int pointClass, int subClass)
    {
        position.SetCoordinateSourcePos(SDI::PositionC::CSRC_Application);
        position.SetCoordinateClass(pointClass);
        position.SetInstrumentGroup(SDI::PositionC::IG_OPT);
        position.SetCoordinateSubClass(subClass);
        position.SetCoordinateSourceHgt(SDI::PositionC::CSRC_Application);
        // A name is made once and can carry many points: BM1 is there from AddPoints, and TP1 is
        // sighted from S1 and again from S2.
        auto name = ODM::DbAbstractPointC::Find(m_pJob, StringC(id));
        if (name.IsNull()) {
            name = ODM::DbAbstractPointC::Create(m_pJob, StringC(id));
        }
        const auto point = ODM::DbTechnicalPointC::Create(m_pJob, name, position, m_line);
        point->SetStatus(ODM::DbTechnicalPointC::TS_Levelled, 0);
        return point;
    }

    ODM::DbTechnicalPointRefC AddHeight(const char* id, double height)
    {
        SDI::PositionC position;
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Vertical, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
        // Levelling yields no place in plan, so only the height is given and the reference system
        // is a vertical one.
        position.SetCoordinates({GMP::UNDEFINED, GMP::UNDEFINED, height});
        return AddPoint(id, position, SDI::PositionC::CC_Measured, SDI::PositionC::CSC_Level);
    }

    /// Stations stand in a row, as far from the start as the line is long.
    ODM::DbOPTInstrumentSetupRefC AddSetup(const StationT& station)
    {
        SDI::PositionC position;
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
        // S1 stands at 0 + 35.014 and S2 at 70.028 + 40.012 = 110.040 along the second coordinate.
        position.SetCoordinates({0.0, m_dDistance + station.m_back.m_dDistance, station.m_dElevation});
        const auto point =
            AddPoint(station.m_szId, position, SDI::PositionC::CC_Adjusted, SDI::PositionC::CSC_PositionAndHeight);
        SDI::OPTSetupDataC data;
        data.SetStationId(StringC(station.m_szId));
        data.SetStationPosition(position);
        data.SetTime(GMAT::Now());
        return ODM::DbOPTInstrumentSetupC::Create(point, data, m_instrument);
    }

    ODM::DbOPTMeasurementRefC AddFace(const StationT& station, const SightT& sight, int face,
                                      const ODM::DbOPTInstrumentSetupRefC& setup)
    {
        // For S1 back to BM1 in face 1 the rise is 101.2504 - 101.950 = -0.6996 and the zenith
        // angle atan2(35.014, -0.6996), about 1.5908, just over a right angle as the point lies
        // lower. Face 2 reads the full circle less its own zenith angle.
        const double error = face == SDI::OPTMeasDataC::FK_Face1 ? FACE_DIFFERENCE : -FACE_DIFFERENCE;
        const double rise = sight.m_dElevation + error - station.m_dElevation;
        const double zenith = std::atan2(sight.m_dDistance, rise);
        SDI::OPTMeasDataC data;
        data.SetFaceKind(face);
        data.SetV(face == SDI::OPTMeasDataC::FK_Face1 ? zenith : 2.0 * GMAT::PI - zenith);
        // Compares addresses, not values: the sight has to be the station's own member, since a
        // copy of the backsight would be turned to the foresight's direction.
        data.SetHz(&sight == &station.m_back ? 0.0 : GMAT::PI);
        data.SetSlopeDistance(std::hypot(sight.m_dDistance, rise));
        data.SetValidity(SDI::OPTMeasDataC::VF_Hz | SDI::OPTMeasDataC::VF_V | SDI::OPTMeasDataC::VF_SlopeDistance |
                         SDI::OPTMeasDataC::VF_HorizontalDistance);
        data.SetReflectorHeight(0.0F, SDI::OPTMeasDataC::DS_UserSpecified);
        data.SetTime(GMAT::Now());
        const auto measurement =
            ODM::DbOPTMeasurementC::Create(AddHeight(sight.m_szId, sight.m_dElevation + error), data);
        measurement->SetApplication(m_line);
        measurement->SetSetup(setup);
        return measurement;
    }

    ODM::DbPointResultRefC AddSight(const StationT& station, const SightT& sight, const char* role,
                                    const ODM::DbOPTInstrumentSetupRefC& setup)
    {
        // Positive when the point lies below the instrument: 0.700 for S1 to BM1, -0.481 for S1 to
        // TP1.
        const double heightDifference = station.m_dElevation - sight.m_dElevation;
        const auto face1 = AddFace(station, sight, SDI::OPTMeasDataC::FK_Face1, setup);
        const auto face2 = AddFace(station, sight, SDI::OPTMeasDataC::FK_Face2, setup);
        ODM::DbGenericResultC& measured = *face1->GetGenericResult();
        measured.SetTypeName("DbMeasurementResultsAccessorC");
        measured.SetField("_HeightDiffAvg", heightDifference);
        measured.SetField("_HzDistanceAvg", sight.m_dDistance);
        measured.SetField("_StatisticsUsed", true);
        // The face 1 record holds the averages and names face 2 by its id, and the result below
        // names face 1, so both faces have to be stored first.
        measured.SetField("_F2MeasId", face2->GetUniqueId());
        measured.SetField("_SetNumber", short(0));

        const auto result =
            ODM::DbPointResultC::Create(m_pJob, role, m_line, AddHeight(sight.m_szId, sight.m_dElevation));
        ODM::DbGenericResultC& fields = *result->GetGenericResult();
        fields.SetTypeName("DbPointResultAccessorC");
        fields.SetField("_NumberOfSets", short(0));
        fields.SetField("#ptResultRole", StringC(role));
        fields.SetField("#ptResultTP", face1->GetTechnicalPoint());
        fields.SetField("_HeightDiffAvg", heightDifference);
        fields.SetField("_HzDistanceAvg", sight.m_dDistance);
        fields.SetField("_F1MeasId0", face1->GetUniqueId());
        return result;
    }

    // Not owned; the job has to outlive the line.
    ODM::DbDatabaseC* m_pJob;
    ODM::DbApplicationRefC m_line;
    ODM::DbInstrumentRefC m_instrument;
    double m_dDistance = 0.0, m_dBalance = 0.0, m_dRise = 0.0;
};

}  // namespace

// The marks go in before the line, which begins at BM1. TP2 is reached after about 150 of the 250
// m between the marks, with 104.492 - 103.118 = 1.374 m still to climb.
void FillLevels(ODM::DbDatabaseC* job)
{
    job->GetJob()->SetComment(L"A levelling line to go on with");
    constexpr SitePointT marks[] = {{"BM1", 1000.0, 1040.0, 101.250, "BENCH MARK"},
                                    {"BM2", 1000.0, 1290.0, 104.492, "BENCH MARK"}};
    AddSiteGrid(job);
    AddPoints(job, marks);
    LineC line(job);
    for (const StationT& station : stations) {
        line.Add(station);
    }
    line.Finish(ODM::DbTechnicalPointC::Find(job, L"BM1"));
}

}  // namespace VLR
