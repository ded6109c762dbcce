#pragma once

#include "ABL_AppConfigModel.h"
#include "OBS_Subject.h"
#include "OCL_Rod.h"
#include "OCL_Texts.h"

namespace CPI {
class ArchiveC;
}

namespace OCL {

constexpr int APP_ID = 15042;

/// The settings of the application.
class ConfigModelC : public ABL::AppConfigModelC {
public:
    enum NotificationT { NF_Changed = 5000 };

    struct SettingsT {
        bool m_bUserPage = false;
        double m_dTolerance = 0.02;
        bool m_bDeleteReflectors = true;  ///< once the hidden point is stored
        unsigned short m_uReflectors = 2;
        bool m_bAutoPosition = false;
        RodLengthsT m_rod;
        bool m_bAuxiliaryRod = false;

        /// In the order of storing.
        template <class VisitT>
        bool Visit(VisitT visit)
        {
            return visit(m_bUserPage) && visit(m_dTolerance) && visit(m_bDeleteReflectors) && visit(m_uReflectors) &&
                   visit(m_bAutoPosition) && visit(m_rod.m_dTip) && visit(m_rod.m_dR2) && visit(m_rod.m_dR3) &&
                   visit(m_bAuxiliaryRod);
        }
    };

    ConfigModelC();

    void ResetToDefaults();
    void Read(CPI::ArchiveC& archive);  ///< the defaults for a damaged record
    void Write(CPI::ArchiveC& archive) const;

    OBS::SubjectC* GetSubject() { return &m_subject; }

    SettingsT m_settings;

private:
    OBS::SubjectC m_subject;
};

/// What is wrong with the lengths of the rod, as the text that says so.
std::optional<TextT> FindRodFault(const RodLengthsT& rod, int reflectors);

}  // namespace OCL
