/*
 * Each living SensorUseC stands in a shared list, where the kind of the newest one overrides the
 * system's sensor kind, which counts again once the list is empty.
 */
#include "ABL_SensorUse.h"

#include "ABL_SystemState.h"

#include <vector>

namespace ABL {
namespace {

std::vector<const SensorUseC*>& Uses()
{
    static auto& uses = *new std::vector<const SensorUseC*>;
    return uses;
}

}  // namespace

SensorUseC::SensorUseC(int kind) : m_iKind(kind)
{
    Uses().push_back(this);
}

SensorUseC::~SensorUseC()
{
    std::erase(Uses(), this);
}

int SensorUseC::GetKind()
{
    return Uses().empty() ? ABL_SystemState()->GetSensorKind() : Uses().back()->m_iKind;
}

}  // namespace ABL
