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

/// Of an archive that is open already, as settings screens get it. False, and all values have their defaults, for a
/// damaged one.
template <class ValuesT>
bool ReadRecord(ArchiveC& archive, ValuesT& values)
{
    ValuesT stored;
    const bool isRead = stored.Visit([&archive](auto& value) { return archive.ReadIfThere(value); });
    values = isRead ? std::move(stored) : ValuesT();
    return isRead;
}

template <class ValuesT>
bool WriteRecord(ArchiveC& archive, ValuesT values)
{
    return values.Visit([&archive](const auto& value) { return archive.Write(value); });
}

/// When nothing is stored, or another version, it answers false and all values have their defaults.
template <class ArchiveT = ConfigSetArchiveC, class ValuesT>
bool LoadRecord(int application, int record, unsigned version, ValuesT& values)
{
    ArchiveT archive(application, record);
    unsigned storedVersion = 0;
    if (archive.Load() && archive.GetVersionNumber(&storedVersion) && storedVersion == version) {
        return ReadRecord(archive, values);
    }
    values = ValuesT();
    return false;
}

/// False: the old record is still there.
template <class ArchiveT = ConfigSetArchiveC, class ValuesT>
bool StoreRecord(int application, int record, unsigned version, const ValuesT& values)
{
    ArchiveT archive(application, record);
    archive.SetVersionNumber(version);
    return WriteRecord(archive, values) && archive.Store();
}

}  // namespace CPI
