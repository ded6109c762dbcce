/*
 * Wraps contexts and operations of the PROJ library: a context answers file lookups from its own
 * map, operations are created in it and run point by point, and failures come back as values.
 */
#include "CVT_ProjOperation.h"

#include <cmath>

namespace CVT {

ProjContextC::ProjContextC() : m_pContext(proj_context_create(), proj_context_destroy)
{
    proj_log_level(Get(), PJ_LOG_NONE);
    proj_context_set_enable_network(Get(), 0);
    // The library keeps this address for later lookups, so the object must not move while the
    // context lives.
    proj_context_set_file_finder(Get(), &ProjContextC::FindFile, this);
}

const char* ProjContextC::FindFile(PJ_CONTEXT*, const char* name, void* self)
{
    const auto& files = static_cast<const ProjContextC*>(self)->m_files;
    const auto file = files.find(name);
    return file != files.end() ? file->second.c_str() : nullptr;
}

std::optional<ProjOperationC> ProjOperationC::Create(const ProjContextC& context, const std::string& definition)
{
    ProjOperationC operation(proj_create(context.Get(), definition.c_str()));
    if (!operation.m_pOperation) {
        return std::nullopt;
    }
    return operation;
}

ProjResultT ProjOperationC::Run(PJ_DIRECTION direction, double first, double second, double third) const
{
    PJ* operation = m_pOperation.get();
    // The error number stays with the operation; without the reset an earlier failed point could
    // spoil this one.
    proj_errno_reset(operation);
    ProjResultT result;
    result.m_coordinates = proj_trans(operation, direction, proj_coord(first, second, third, HUGE_VAL));
    result.m_iError = proj_errno(operation);

    const auto& out = result.m_coordinates.xyz;
    // Infinite or NaN output counts as a failure even without an error number.
    if (result.m_iError == 0 && !(std::isfinite(out.x) && std::isfinite(out.y) && std::isfinite(out.z))) {
        result.m_iError = PROJ_ERR_COORD_TRANSFM;
    }
    return result;
}

PJ_FACTORS ProjOperationC::GetFactors(double longitude, double latitude) const
{
    proj_errno_reset(m_pOperation.get());
    return proj_factors(m_pOperation.get(), proj_coord(longitude, latitude, 0.0, 0.0));
}

}  // namespace CVT
