/*
 * Keeps the settings of the application, moves them to and from an archive and checks the rod
 * lengths. Read and Write share RecordT, so both go through the values in the same order.
 */
#include "OCL_ConfigModel.h"

#include "CPI_Record.h"

namespace OCL {
namespace {

struct RecordT {
    StringC m_strDisplayMask;
    ConfigModelC::SettingsT m_settings;

    template <class VisitT>
    bool Visit(VisitT visit)
    {
        // The mask name comes before the settings; if its visit fails, the settings are not
        // visited. Changing the order changes the stored format.
        return visit(m_strDisplayMask) && m_settings.Visit(visit);
    }
};

}  // namespace

ConfigModelC::ConfigModelC()
{
    SetApplicationId(APP_ID);
    SetConfigurationId(0);
    SetVersion(2);
    SetTitle(StringC(APP_ID, EPHK_OCL_APP_NAME_LIST));
}

void ConfigModelC::ResetToDefaults()
{
    m_settings = SettingsT();
    SetDisplayMaskName(StringC());
}

void ConfigModelC::Read(CPI::ArchiveC& archive)
{
    RecordT stored;
    CPI::ReadRecord(archive, stored);
    SetDisplayMaskName(stored.m_strDisplayMask);
    m_settings = stored.m_settings;
}

void ConfigModelC::Write(CPI::ArchiveC& archive) const
{
    CPI::WriteRecord(archive, RecordT{GetDisplayMaskName(), m_settings});
}

std::optional<TextT> FindRodFault(const RodLengthsT& rod, int reflectors)
{
    const bool hasThree = reflectors == 3;
    // The negated comparisons catch NaN as well as zero and negative lengths.
    if (!(rod.m_dTip > 0.0) || !(rod.m_dR2 > 0.0) || (hasThree && !(rod.m_dR3 > 0.0))) {
        return M_OCL_ERROR_5305;
    }
    if (rod.m_dR2 >= rod.m_dTip) {
        return M_OCL_ERROR_5310;
    }
    // Seen from R1 the order must be R3, R2, tip. A tip at 2.0, R2 at 1.0 and R3 at 1.2 give 5304
    // with three reflectors, but no fault with two.
    if (hasThree && rod.m_dR3 >= rod.m_dR2) {
        return M_OCL_ERROR_5304;
    }
    return std::nullopt;
}

}  // namespace OCL
