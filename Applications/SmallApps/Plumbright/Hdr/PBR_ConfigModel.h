#pragma once

#include "ABL_AppConfigModel.h"

namespace CPI {
class ArchiveC;
}

namespace PBR {

/// The settings of the application.
class AppConfigModel : public ABL::AppConfigModelC {
public:
    enum AffixTypeT { AT_None = 1, AT_Prefix = 2, AT_Suffix = 3 };
    static constexpr double MIN_INTERVAL = 1.0;       ///< seconds
    static constexpr double MAX_INTERVAL = 356400.0;  ///< 99 hours

    struct SettingsT {
        double m_dInterval = 300.0;  ///< seconds
        bool m_bToleranceCheck = false;
        double m_dTolerance = 0.005;  ///< metres
        bool m_bStoreToJob = true;
        bool m_bTwoFaces = false;
        bool m_bLog = false;
        StringC m_strLogFile = L"Plumbright.log";
        bool m_bSendMessage = false;
        unsigned short m_uPort = 1;
        short m_iAffixType = AT_Suffix;  ///< the prism on the line is another point than the one below
        StringC m_strAffix = L"PBR";

        template <class VisitT>
        bool Visit(VisitT visit)
        {
            return visit(m_dInterval) && visit(m_bToleranceCheck) && visit(m_dTolerance) && visit(m_bStoreToJob) &&
                   visit(m_bTwoFaces) && visit(m_bLog) && visit(m_strLogFile) && visit(m_bSendMessage) &&
                   visit(m_uPort) && visit(m_iAffixType) && visit(m_strAffix);
        }
    };

    AppConfigModel();

    void ResetToDefaults() { m_settings = SettingsT(); }
    void Read(CPI::ArchiveC& archive);  ///< the defaults for a damaged record
    void Write(CPI::ArchiveC& archive) const;

    SettingsT m_settings;
};

}  // namespace PBR
