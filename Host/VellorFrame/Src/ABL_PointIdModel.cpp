/*
 * Holds the current point id and remembers whether it was proposed or stored, and for each kind of
 * id where counting goes on. Setters pass through SetPointId, which notifies observers on request.
 */
#include "ABL_PointIdModel.h"

#include "ABL_PointIds.h"

namespace ABL {

void PointIdModelC::SetPointId(const StringC& id, bool notify)
{
    const StringC former = std::exchange(m_strPointId, id);
    // Setting the same id again keeps it a proposal; another one ends that.
    m_bProposed = m_bProposed && m_strPointId == former;
    m_bStored = false;
    if (notify) {
        m_subject.Notify(0, 0);
    }
}

void PointIdModelC::ProposePointId(const StringC& id)
{
    SetPointId(id);
    // Must follow SetPointId, which drops the mark when the id changes.
    m_bProposed = true;
}

void PointIdModelC::RenewProposedId()
{
    if (m_bProposed && !m_bStored && IsInMeasJob(m_strPointId)) {
        if (const StringC next = FindFreeIdAfter(m_strPointId); !next.IsEmpty()) {
            ProposePointId(next);
        }
    }
}

void PointIdModelC::SetStoredPoint(const ODM::DbTechnicalPointRefC& point)
{
    m_storedPoint = point;
    m_bStored = !point.IsNull();
}

void PointIdModelC::SetIdKind(int kind, int applicationType)
{
    if (kind == m_iIdKind) {
        return;
    }
    if (m_iIdKind != 0) {
        // An individual id is no place to count on from, so the running one is kept instead.
        m_nextIds[m_iIdKind] = m_bIndividual ? m_strRunningId : m_strPointId;
    }
    m_bIndividual = false;
    m_iIdKind = kind;
    m_strUsedId = StringC();

    const StringC next = std::exchange(m_nextIds[kind], StringC());
    // A kept id may have been used meanwhile; then the search starts anew.
    ProposePointId(next.IsEmpty() || IsInMeasJob(next) ? FindFirstId(kind, applicationType) : next);
}

void PointIdModelC::GoOnFrom(const PointIdModelC& former)
{
    m_iIdKind = former.m_iIdKind;
    m_nextIds = former.m_nextIds;
    m_strUsedId = former.m_strUsedId;
    m_bIndividual = former.m_bIndividual;
    m_strRunningId = former.m_strRunningId;
    SetPointId(former.m_strPointId);
    m_bProposed = former.m_bProposed;
}

}  // namespace ABL
