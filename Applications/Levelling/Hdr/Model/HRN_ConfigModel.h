/*
 * Keeps the levelling settings together in one value struct, whose member initialisers are the
 * defaults. Getters and setters pass straight through to it, a reset replaces it whole, and a
 * single visiting method fixes the order in which the fields are stored.
 */
#pragma once

#include "ABL_AppConfigModel.h"

namespace CPI {
class ArchiveC;
}

namespace HRN {

/// The settings of levelling.
class ConfigModelC : public ABL::AppConfigModelC {
public:
    ConfigModelC();

    // Assigning a fresh struct also covers fields added later, provided they have an initialiser.
    void ResetToDefaults() { m_settings = ConfigSettingsC(); }
    void Read(CPI::ArchiveC& archive);  ///< the defaults for a damaged record
    void Write(CPI::ArchiveC& archive) const;

    /// The telescope turns to the other face by itself.
    bool GetAutoTurningFace() const { return m_settings.m_bAutoTurningFace; }
    void SetAutoTurningFace(bool turn) { m_settings.m_bAutoTurningFace = turn; }
    /// Kept without effect.
    bool GetDisplayPointIds() const { return m_settings.m_bDisplayPointIds; }
    void SetDisplayPointIds(bool display) { m_settings.m_bDisplayPointIds = display; }
    bool GetPromptForForesightCode() const { return m_settings.m_bPromptForForesightCode; }
    void SetPromptForForesightCode(bool prompt) { m_settings.m_bPromptForForesightCode = prompt; }
    bool GetPromptForIntermediateSightCode() const { return m_settings.m_bPromptForIntermediateSightCode; }
    void SetPromptForIntermediateSightCode(bool prompt) { m_settings.m_bPromptForIntermediateSightCode = prompt; }
    StringC GetStationIdPrefix() const { return m_settings.m_strStationIdPrefix; }
    void SetStationIdPrefix(const StringC& prefix) { m_settings.m_strStationIdPrefix = prefix; }
    /// The user is asked about sights whose faces differ by more than the limit, metres.
    bool GetCheckHeightDifference() const { return m_settings.m_bCheckHeightDifference; }
    // Switching the check off leaves the limit untouched, so it is still there when the check
    // returns.
    void SetCheckHeightDifference(bool check) { m_settings.m_bCheckHeightDifference = check; }
    double GetHeightDifferenceLimit() const { return m_settings.m_dHeightDifferenceLimit; }
    // Taken as given, in metres: 2 mm is passed as 0.002.
    void SetHeightDifferenceLimit(double limit) { m_settings.m_dHeightDifferenceLimit = limit; }

private:
    struct ConfigSettingsC {
        bool m_bAutoTurningFace = true;
        bool m_bDisplayPointIds = true;
        bool m_bPromptForForesightCode = false;
        bool m_bPromptForIntermediateSightCode = false;
        StringC m_strStationIdPrefix = L"STN";
        bool m_bCheckHeightDifference = true;
        double m_dHeightDifferenceLimit = 0.003;

        /// In the order of storing.
        template <class VisitT>
        bool Visit(VisitT visit)
        {
            // The order is the storage layout, so moving or inserting a field changes how existing
            // records are read. The chain stops at the first visit that returns false: if the
            // prefix fails, the four flags before it have been visited already and the two height
            // fields are never reached. Visit isn't const, so a const method such as Write can't
            // call it on m_settings directly, only on a copy.
            return visit(m_bAutoTurningFace) && visit(m_bDisplayPointIds) && visit(m_bPromptForForesightCode) &&
                   visit(m_bPromptForIntermediateSightCode) && visit(m_strStationIdPrefix) &&
                   visit(m_bCheckHeightDifference) && visit(m_dHeightDifferenceLimit);
        }
    };

    ConfigSettingsC m_settings;
};

}  // namespace HRN
