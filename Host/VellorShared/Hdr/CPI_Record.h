#pragma once

#include "CPI_ConfigSetArchive.h"

#include <utility>

namespace CPI {

// Settings name each value once, in the order of the record, and both ways go through that list:
//
//     struct ValuesT {
//         bool m_bOn = true;
//         double m_dLimit = 0.5;
//
//         template <class VisitT>
//         bool Visit(VisitT visit)
//         {
//             return visit(m_bOn) && visit(m_dLimit);
//         }
//     };
//
// A value that comes later stands at the end, and has its default until the record is stored anew: the version stays,
// or everybody's settings would be gone with the update.

/// When nothing is stored, or another version, it answers false and all values have their defaults.
template <class ArchiveT = ConfigSetArchiveC, class ValuesT>
bool LoadRecord(int application, int record, unsigned version, ValuesT& values)
{
    ArchiveT archive(application, record);
    unsigned storedVersion = 0;
    ValuesT stored;
    const bool isRead = archive.Load() && archive.GetVersionNumber(&storedVersion) && storedVersion == version &&
                        stored.Visit([&archive](auto& value) { return archive.IsAtEnd() || archive.Read(value); });
    values = isRead ? std::move(stored) : ValuesT();
    return isRead;
}

/// False: the old record is still there.
template <class ArchiveT = ConfigSetArchiveC, class ValuesT>
bool StoreRecord(int application, int record, unsigned version, ValuesT values)
{
    ArchiveT archive(application, record);
    archive.SetVersionNumber(version);
    return values.Visit([&archive](const auto& value) { return archive.Write(value); }) && archive.Store();
}

}  // namespace CPI
