#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbApplication.h"
#include "ODM_DbExtent.h"
#include "ODM_DbObject.h"

#include <functional>
#include <vector>

namespace SDI {
class GpsMeasDataC;
class PositionC;
}  // namespace SDI

namespace ODM {

class DbCodeInstanceExtentC;
class DbOPTMeasurementRefC;
class DbPointResultExtentC;
class DbTechnicalPointRefC;
class PointInfoC;

/// One stored position of a point: a control point, each measurement, an average.
class VELLOR_EXPORT DbTechnicalPointC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    enum StatusT {
        TS_LogDeleted = 1,  ///< hidden, and kept with all that refers to it
        TS_Levelled = 2,    ///< stored by levelling
        TS_OwnCode = 4,     ///< its code is not that of its point id
        TS_SingleId = 8,    ///< its id stands outside the running ones
    };
    enum FlagT { FL_Staked = 8 };  ///< a peg was set for it, where it is now
    /// What a record was stored for. A point id may have records of each kind. The first kind that is there says where
    /// the point is, and a new record never replaces, hides or moves one of another kind:
    ///
    ///                 what it is                                           averaged  serves as a design
    ///  1. PU_Known    typed, sent by an office, lent by another job        no        yes
    ///  2. PU_Station  where the total station was set up                   no        no
    ///  3. PU_Mean     of the next ones                                               as they do
    ///     PU_Point    measured to know where the point is                  yes       lent, or for want of known ones
    ///  4. PU_Peg      set out: has the result STAKEOUT                     no        no
    ///  5. PU_Office   measured for the office program                      no        no
    ///  6. PU_Series   rounds, plumb lines, levelling, sights for stations  no        no
    ///
    /// Typed anew, staked anew for the same point of the design, or measured anew for the office, it takes the place of
    /// the one before.
    enum PurposeT { PU_Known, PU_Station, PU_Mean, PU_Point, PU_Peg, PU_Office, PU_Series };

    static constexpr char STAKEOUT[] = "Stakeout";

    /// Time now, class that of the position.
    static DbTechnicalPointRefC Create(DbDatabaseC* job, const DbAbstractPointC& point, const SDI::PositionC& position,
                                       const DbApplicationC& application = DbApplicationC());
    /// A record with this point id, null when all are hidden: the first stored whose class is in the mask, 0 any. Where
    /// known ones are asked for, what was typed goes before. Where the point is, ABL::FindPlace says.
    static DbTechnicalPointRefC Find(DbDatabaseC* job, const StringC& pointId, unsigned classes = 0, int = 0);
    /// Ids of the points with this point id, or with one that begins so, whatever the case of its letters. Ascending.
    static std::vector<unsigned> FindAnyCase(DbDatabaseC* job, const StringC& pointId, bool onlyBeginning);

    /// Hands over every point that is not deleted, in one pass: for maps and exports of whole jobs.
    using VisitorT = std::function<void(unsigned id, const StringC& pointId, const SDI::PositionC& position)>;
    static void ForEach(DbDatabaseC* job, const VisitorT& visit);

    struct ListedT {
        unsigned m_uId;
        StringC m_strPointId;
        int m_iClass;
        double m_dTime;
        StringC m_strCode;         ///< empty without one
        StringC m_strAnnotation3;  ///< where item ids are kept
        PurposeT m_purpose;
    };
    /// The same for lists, with points of these classes alone, in the order of storing. Those of a run are left out, but
    /// for items.
    static void ForEachListed(DbDatabaseC* job, unsigned classes, const std::function<void(const ListedT&)>& visit);
    /// Mask of a class of SDI::PositionC; 0 for one that is unset.
    static unsigned GetClassMask(int coordinateClass);

    /// The point id.
    StringC GetName() const override;
    void SetName(const StringC& name) override;

    DbAbstractPointRefC GetAbstractPoint() const;
    void SetAbstractPoint(const DbAbstractPointC& point);
    DbApplicationRefC GetApplication() const;
    void SetApplication(const DbApplicationC& application);
    double GetTimeStamp() const;
    void SetTimeStamp(double time);
    SDI::PositionC GetPosition() const;
    /// Takes over the position's class, unless that is 0.
    void SetPosition(const SDI::PositionC& position);
    /// The class by which points are found.
    int GetCoordinateClass() const;
    void SetCoordinateClass(int coordinateClass);
    unsigned GetStatus() const;
    void SetStatus(unsigned set, unsigned clear);
    PurposeT GetPurpose() const;

    /// Those of its point id, unless it keeps its own.
    DbCodeInstanceExtentC GetCodeInstances() const;
    /// Whatever code its point id gets from now on, this point keeps the one that it has, or none.
    void KeepCode();
    DbPointResultExtentC GetPointResults() const;
    /// Null for one that was not measured with a total station.
    DbOPTMeasurementRefC GetMeasurement() const;

    bool HasGnssData() const;
    /// False, and the data unchanged, for a point without.
    bool GetGnssData(SDI::GpsMeasDataC& data) const;
    void SetGnssData(const SDI::GpsMeasDataC& data);
    /// Empty when none was given.
    PointInfoC GetPointInfo() const;
    void SetPointInfo(const PointInfoC& info);

    /// With its measurements and results; the point id and its code go with the last one.
    void Delete() override;
};

class VELLOR_EXPORT DbTechnicalPointRefC : public DbRefT<DbTechnicalPointC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbTechnicalPointIteratorC : public DbIteratorT<DbTechnicalPointRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbTechnicalPointExtentC
    : public DbExtentT<DbTechnicalPointRefC, DbTechnicalPointIteratorC, DK_TechnicalPoint> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
