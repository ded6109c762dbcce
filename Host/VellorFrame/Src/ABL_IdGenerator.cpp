/*
 * Proposes point ids for one kind of id and keeps the sequence going as points are stored. The
 * current id, the one last used and the one set aside for an individual id are in the model, not
 * here, so the generator must have a model to work on. Start makes its kind the model's, and
 * Advance then moves on when needed.
 */
#include "ABL_IdGenerator.h"

#include "ABL_PointIdModel.h"
#include "ABL_PointIds.h"
#include "API_Assert.h"

namespace ABL {

IdGeneratorC::IdGeneratorC(int kind, PointIdModelC* model, int applicationType)
    : m_iKind(kind), m_iApplicationType(applicationType), m_pModel(model)
{
}

void IdGeneratorC::Start()
{
    if (!VERIFY(m_pModel != nullptr)) {
        return;
    }
    // An id that is there before the model has a kind is taken as one of this kind, and SetIdKind
    // then finds the kind already set.
    if (m_pModel->GetIdKind() == 0 && !m_pModel->GetPointId().IsEmpty()) {
        m_pModel->m_iIdKind = m_iKind;
    }
    m_pModel->SetIdKind(m_iKind, m_iApplicationType);

    // Asked before each store, too: what the surveyor typed stays, also the id of a point that he measures again.
    if (m_pModel->GetPointId().IsEmpty() || m_pModel->m_bStored) {
        Advance();
    }
}

StringC IdGeneratorC::GetNext(const StringC& id) const
{
    // Only counts up; whether the id is free in the job is not asked.
    return CountUp(id);
}

void IdGeneratorC::Advance()
{
    if (!VERIFY(m_pModel != nullptr)) {
        return;
    }
    const StringC id = m_pModel->GetPointId();
    if (id.IsEmpty()) {
        m_pModel->ProposePointId(FindFirstId(m_iKind, m_iApplicationType));
        return;
    }
    // Taken and cleared in one step, so that a used id counts for one advance only.
    const StringC used = std::exchange(m_pModel->m_strUsedId, StringC());
    const bool isStored = IsInMeasJob(id);
    if (m_pModel->m_bIndividual) {
        // Once the individual id is stored, the running sequence resumes.
        if (isStored) {
            ToggleIndividual();
        }
    } else if (isStored || (!used.IsEmpty() && used != id)) {
        // The search starts after the id really used: if 105 is shown but 107 was used, it goes on
        // after 107. If no free id follows, the present one stays.
        const StringC next = FindFreeIdAfter(used.IsEmpty() ? id : used);
        if (!next.IsEmpty()) {
            m_pModel->ProposePointId(next);
        }
    }
}

void IdGeneratorC::AdvanceToFreeId()
{
    Advance();
    // Advance may leave a taken id when none free follows it, so the search then starts anew.
    if (m_pModel != nullptr && IsInMeasJob(m_pModel->GetPointId())) {
        m_pModel->ProposePointId(FindFirstId(m_iKind, m_iApplicationType));
    }
}

void IdGeneratorC::SetUsed(const StringC& id)
{
    if (!VERIFY(m_pModel != nullptr)) {
        return;
    }
    // For the model's present kind the id is only noted and the next Advance goes on from it. For
    // another kind the following free id is put aside under that kind.
    if (m_iKind == m_pModel->GetIdKind()) {
        m_pModel->m_strUsedId = id;
    } else {
        m_pModel->m_nextIds[m_iKind] = FindFreeIdAfter(id);
    }
}

bool IdGeneratorC::ToggleIndividual()
{
    if (m_pModel == nullptr || m_pModel->GetPointId().IsEmpty()) {
        return false;
    }
    if (!m_pModel->m_bIndividual) {
        m_pModel->m_bIndividual = true;
        m_pModel->m_strRunningId = m_pModel->GetPointId();
        m_pModel->SetPointId(m_pModel->GetPointId());
        return true;
    }
    m_pModel->m_bIndividual = false;
    const StringC running = m_pModel->m_strRunningId;
    // The id set aside may have been stored meanwhile: then the next free one is proposed,
    // otherwise the id itself.
    const StringC next = IsInMeasJob(running) ? FindFreeIdAfter(running) : running;
    m_pModel->ProposePointId(next.IsEmpty() ? running : next);
    return true;
}

}  // namespace ABL
