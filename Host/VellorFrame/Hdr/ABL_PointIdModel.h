#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "GUI_Model.h"
#include "OBS_Subject.h"
#include "ODM_DbTechnicalPoint.h"

#include <map>

namespace ABL {

class IdGeneratorC;

/// The id under which the next point is stored.
class VELLOR_EXPORT PointIdModelC : public GUI::ModelC {
public:
    enum IdKindT {
        IK_Other = 1,
        IK_Measured = 4,
    };

    PointIdModelC() = default;
    PointIdModelC(const PointIdModelC&) = delete;
    PointIdModelC& operator=(const PointIdModelC&) = delete;

    /// Of any length: only typed ones have a limit. After a store it is the stored id until the generator goes on.
    StringC GetPointId() const { return m_strPointId; }
    void SetPointId(const StringC& id, bool notify = true);

    /// Asked for when the point is stored and the job is held: an id that nobody has typed must still be free, or two
    /// places that two programs measured would count as one point.
    void RenewProposedId();

    /// Each kind counts for itself. Changes the id to that kind's next one.
    /// @param applicationType as in IdGeneratorC
    void SetIdKind(int kind, int applicationType = 0);
    int GetIdKind() const { return m_iIdKind; }
    /// Goes on where the model of another screen has stopped.
    void GoOnFrom(const PointIdModelC& former);
    /// The present id stands outside the running ones.
    bool IsIndividualId() const { return m_bIndividual; }

    /// The point just stored; null at first.
    ODM::DbTechnicalPointRefC GetStoredPoint() const { return m_storedPoint; }
    void SetStoredPoint(const ODM::DbTechnicalPointRefC& point);

    /// Id, annotation or code changed.
    OBS::SubjectC* GetSubject() { return &m_subject; }

private:
    friend class IdGeneratorC;

    void ProposePointId(const StringC& id);

    StringC m_strPointId;
    int m_iIdKind = 0;                 ///< none until somebody counts
    std::map<int, StringC> m_nextIds;  ///< of the kinds that do not count at present
    StringC m_strUsedId;               ///< the next id goes on from it; empty = from the present one
    bool m_bProposed = false;          ///< the present id was free and comes from the program
    bool m_bIndividual = false;
    StringC m_strRunningId;  ///< comes back after an individual one
    ODM::DbTechnicalPointRefC m_storedPoint;
    bool m_bStored = false;  ///< under the present id, since that was set
    OBS::SubjectC m_subject;
};

}  // namespace ABL
