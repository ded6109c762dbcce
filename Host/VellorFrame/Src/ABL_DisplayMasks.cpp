/*
 * Holds the display masks of each sensor in memory, reads them from a system archive on first use
 * and writes them all back after a change. Access goes through FindMask, which checks the numbers
 * and points into the one shared table. A mask is in use when it has lines, whatever its name.
 */
#include "ABL_DisplayMasks.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CPI_SystemArchive.h"

namespace ABL {
namespace {

constexpr int GNSS_SENSOR = 1;
constexpr int SENSOR_COUNT = 2;

struct MaskT {
    StringC m_strName;
    std::vector<int> m_lines;
};

using MasksT = std::array<std::array<MaskT, DisplayMasksC::MASK_COUNT>, SENSOR_COUNT>;

MasksT MakeDefaults()
{
    // Masks not set here stay empty and so are not in use.
    MasksT masks;
    // Antenna height and coordinate quality; reflector (none for a wall), its height, angles and distances.
    masks[0][0] = {StringC(0, HT_Measure), {SMC_TYP_PointId, SMC_TYP_PointCode, 240, 154}};
    masks[1][0] = {StringC(0, HT_Measure), {SMC_TYP_PointId, SMC_TYP_PointCode, 388, 321, 311, 329, 323, 310, 309}};
    return masks;
}

// The archive: for each sensor and mask the name, the number of lines and their kinds.

CPI::SystemArchiveC OpenArchive()
{
    return CPI::SystemArchiveC(0, 2);
}

// Gives all defaults when the archive cannot be loaded or ends before a mask's name and count.
// Masks read until then are dropped, so defaults and kept masks never mix.
MasksT Load()
{
    MasksT masks;
    CPI::SystemArchiveC archive = OpenArchive();
    if (!archive.Load()) {
        return MakeDefaults();
    }
    for (auto& ofSensor : masks) {
        for (MaskT& mask : ofSensor) {
            int count = 0;
            if (!archive.Read(mask.m_strName) || !archive.Read(count)) {
                return MakeDefaults();
            }
            // The count has to be read first, as nothing else marks where the lines end. If the
            // archive ends among them, those already read stay.
            for (int line = 0; count > 0 && archive.Read(line); --count) {
                mask.m_lines.push_back(line);
            }
        }
    }
    return masks;
}

bool Store(const MasksT& masks)
{
    CPI::SystemArchiveC archive = OpenArchive();
    // The order of writing must match that of reading in Load.
    for (const auto& ofSensor : masks) {
        for (const MaskT& mask : ofSensor) {
            archive.Write(mask.m_strName);
            archive.Write(static_cast<int>(mask.m_lines.size()));
            for (const int line : mask.m_lines) {
                archive.Write(line);
            }
        }
    }
    return archive.Store();
}

MasksT& Masks()
{
    // Loaded by the first call only; later changes are made in this table and seen by all who ask
    // afterwards.
    static MasksT masks = Load();
    return masks;
}

/// Null for a mask or sensor that there is not.
MaskT* FindMask(int mask, int key)
{
    // Keys count from 1 and rows from 0: key 2 gives row 1, while 0 and 3 give null.
    const bool exists =
        mask >= 0 && mask < DisplayMasksC::MASK_COUNT && key >= GNSS_SENSOR && key < GNSS_SENSOR + SENSOR_COUNT;
    return exists ? &Masks()[key - GNSS_SENSOR][mask] : nullptr;
}

}  // namespace

bool DisplayMasksC::IsInUse(int mask, int, int key)
{
    // The second parameter has no influence.
    return !GetLines(mask, key).empty();
}

StringC DisplayMasksC::GetName(int mask, int key)
{
    const MaskT* found = FindMask(mask, key);
    return found != nullptr ? found->m_strName : StringC();
}

int DisplayMasksC::Find(const StringC& name, int key)
{
    for (int mask = 0; mask < MASK_COUNT; ++mask) {
        // A mask without lines is passed over even if it still has the name, so that name is free
        // for another.
        if (IsInUse(mask, 0, key) && GetName(mask, key) == name) {
            return mask;
        }
    }
    return -1;
}

void DisplayMasksC::SetLines(int mask, int key, const StringC& name, const std::vector<int>& kinds)
{
    MaskT* found = FindMask(mask, key);
    if (!VERIFY(found != nullptr)) {
        return;
    }
    *found = {name, kinds};
    if (!Store(Masks())) {
        API::Log(nullptr, 6, "The display masks are not stored: they hold until the program ends");
    }
    // Told last, so that observers who ask for the lines get the new ones. This happens after a
    // failed store too, as the change holds in memory.
    AppSystemInfoC::Instance()->GetSubject()->Notify(AppSystemInfoC::EV_DisplayChanged, 0);
}

std::vector<int> DisplayMasksC::GetLines(int mask, int key)
{
    const MaskT* found = FindMask(mask, key);
    return found != nullptr ? found->m_lines : std::vector<int>();
}

}  // namespace ABL
