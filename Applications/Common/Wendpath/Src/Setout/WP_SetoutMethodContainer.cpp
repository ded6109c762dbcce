/*
 * Owns the setout methods, finds them by index or type, and keeps the type of the active one,
 * where 0 means none. A switch deactivates the old method but does not call Activate on the new
 * one, which is left to the caller. Types are asked from the methods at each search, not stored
 * here.
 */
#include "WP_SetoutMethodContainer.h"

#include "API_Assert.h"
#include "WP_SetoutMethod.h"

namespace WP {

SetoutMethodContainerC::SetoutMethodContainerC() = default;

SetoutMethodContainerC::~SetoutMethodContainerC() = default;

SetoutMethodI* SetoutMethodContainerC::GetSetoutMethodByIndex(unsigned short index) const
{
    return index < m_methods.size() ? m_methods[index].get() : nullptr;
}

SetoutMethodI* SetoutMethodContainerC::GetSetoutMethodById(int setoutType) const
{
    const auto method =
        std::ranges::find_if(m_methods, [setoutType](const auto& m) { return m->GetSetoutType() == setoutType; });
    return method == m_methods.end() ? nullptr : method->get();
}

SetoutMethodI* SetoutMethodContainerC::GetActiveSetoutMethod() const
{
    return m_iActiveType == 0 ? nullptr : GetSetoutMethodById(m_iActiveType);
}

bool SetoutMethodContainerC::SetActiveSetoutMethod(int setoutType)
{
    if (setoutType == m_iActiveType) {
        return true;
    }
    if (m_iActiveType != 0) {
        if (SetoutMethodI* const method = GetActiveSetoutMethod(); VERIFY(method != nullptr)) {
            method->Deactivate();
        }
        // Cleared after Deactivate, since the active method is looked up by this type. An unknown
        // new type therefore leaves none active.
        m_iActiveType = 0;
    }
    if (setoutType != 0 && GetSetoutMethodById(setoutType) == nullptr) {
        return false;
    }
    m_iActiveType = setoutType;
    return true;
}

// Ownership passes on true; on false the caller still has the method.
bool SetoutMethodContainerC::AddSetoutMethod(SetoutMethodI* method)
{
    constexpr std::size_t maximum = 20;
    if (!VERIFY(method != nullptr) || !VERIFY(GetSetoutMethodById(method->GetSetoutType()) == nullptr) ||
        !VERIFY(m_methods.size() < maximum)) {
        return false;
    }
    m_methods.emplace_back(method);
    return true;
}

}  // namespace WP
