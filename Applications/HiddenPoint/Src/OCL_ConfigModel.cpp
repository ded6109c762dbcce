#include "OCL_ConfigModel.h"

#include "CPI_Archive.h"

namespace OCL {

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

bool ConfigModelC::Read(CPI::ArchiveC& archive)
{
    ResetToDefaults();
    StringC mask;
    SettingsT read;
    if (!archive.Read(mask) || !read.Visit([&archive](auto& value) { return archive.Read(value); })) {
        return false;
    }
    SetDisplayMaskName(mask);
    m_settings = read;
    return true;
}

void ConfigModelC::Write(CPI::ArchiveC& archive) const
{
    archive.Write(GetDisplayMaskName());
    SettingsT(m_settings).Visit([&archive](const auto& value) { return archive.Write(value); });
}

std::optional<TextT> FindRodFault(const RodLengthsT& rod, int reflectors)
{
    const bool hasThree = reflectors == 3;
    if (!(rod.m_dTip > 0.0) || !(rod.m_dR2 > 0.0) || (hasThree && !(rod.m_dR3 > 0.0))) {
        return M_OCL_ERROR_5305;
    }
    if (rod.m_dR2 >= rod.m_dTip) {
        return M_OCL_ERROR_5310;
    }
    if (hasThree && rod.m_dR3 >= rod.m_dR2) {
        return M_OCL_ERROR_5304;
    }
    return std::nullopt;
}

}  // namespace OCL
