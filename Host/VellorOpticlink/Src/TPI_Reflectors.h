/*
 * Holds the table of known reflectors and looks one up by its type.
 */
#pragma once

#include "API_String.h"
#include "TPI_ReflectorConfig.h"

#include <algorithm>
#include <iterator>

namespace TPI {

struct ReflectorT {
    const wchar_t* m_szName;
    int m_iType;
    double m_dConstant;  ///< metres
};

// ReflectorConfigC walks the rows in this order. SensorC::SetDefaults relies on the RT_Round row
// being there.
inline constexpr ReflectorT REFLECTORS[] = {
    {L"NONE", ReflectorConfigC::RT_None, 0.0344},       {L"ROUND", ReflectorConfigC::RT_Round, 0.0},
    {L"ALLROUND", ReflectorConfigC::RT_360, 0.023},     {L"SMALL", ReflectorConfigC::RT_Mini, 0.018},
    {L"SMALLZERO", ReflectorConfigC::RT_MiniZero, 0.0}, {L"SMALLALLROUND", ReflectorConfigC::RT_Mini360, 0.03},
    {L"FOIL", ReflectorConfigC::RT_Foil, 0.0344},       {L"SCANTARGET", ReflectorConfigC::RT_HDS, 0.0344},
};

/// Null for an unknown one.
inline const ReflectorT* FindReflector(int type)
{
    // Takes the first match, so of two rows with the same type the later would not be found.
    const auto* found = std::ranges::find(REFLECTORS, type, &ReflectorT::m_iType);
    return found == std::end(REFLECTORS) ? nullptr : found;
}

}  // namespace TPI
