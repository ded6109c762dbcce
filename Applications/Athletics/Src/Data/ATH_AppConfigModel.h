#pragma once

#include "ABL_AppConfigModel.h"
#include "ATH_Geometry.h"
#include "ATH_Texts.h"

#include <array>
#include <vector>

namespace CPI {
class ArchiveC;
}

namespace ATH {

class ConfigControllerC;

constexpr int APP_ID = 15008;

/// The numbers are stored and sent.
enum AthleticEventT {
    AE_Discus = 1,
    AE_Hammer = 2,
    AE_ShotPut = 3,
    AE_Javelin = 4,
    AE_HorizontalJumps = 5,
    AE_PoleVault = 6,
};
constexpr bool IsThrow(int event)
{
    return event >= AE_Discus && event <= AE_Javelin;
}

struct EventInfoT {
    const char* m_szLogName;  ///< how files know the event
    TextT m_eTitle;
    TextT m_eRankingTitle;
    float m_fRadius;  ///< of the circle or arc by the rules
};
/// The first for an unknown number.
const EventInfoT& GetEventInfo(int event);

/// Centres of the throwing circles and of the javelin arc.
class ThrowConfigModelC {
public:
    void SetCentre(int event, const GMP::Point3DC& centre);
    GMP::Point3DC GetCentre(int event) const;  ///< empty when not defined
    bool IsCentreDefined(int event) const;

    template <class VisitT>
    bool Visit(VisitT visit);

private:
    std::array<GMP::Point3DC, AE_Javelin> m_centres;
};

/// The take-off line.
struct HzJumpConfigModelC {
    bool m_bDefined = false;
    GMP::Point3DC m_from;
    GMP::Point3DC m_to;

    template <class VisitT>
    bool Visit(VisitT visit);
};

/// The ground, and on it the bases of the stands that carry the crossbar.
struct PoleConfigModelC {
    bool m_bDefined = false;  ///< the ground
    GroundT m_ground;
    GMP::Point3DC m_base1;
    GMP::Point3DC m_base2;

    bool HasBases() const { return !m_base1.IsEmpty() && !m_base2.IsEmpty(); }

    template <class VisitT>
    bool Visit(VisitT visit);
};

/// What was set up in the stadium, in the coordinates of one job.
struct SetupsT {
    StringC m_strJob;
    ThrowConfigModelC m_throws;
    HzJumpConfigModelC m_jumps;
    PoleConfigModelC m_pole;

    template <class VisitT>
    bool Visit(VisitT visit);
};

/// The settings, and what was set up for each job.
class AppConfigModelC : public ABL::AppConfigModelC {
public:
    enum MessageFormatT { MF_Mark = 0, MF_Record = 1 };

    struct EventSettingsT {
        float m_fRadius = 0.0F;
        char m_nDecimals = 2;
    };

    static AppConfigModelC* Instance();

    const EventSettingsT& GetEventSettings(int event) const;
    /// Values that are not above 0 change nothing.
    void SetEventSettings(int event, float radius, int decimals);

    StringC GetLogFilePath() const;

    void SetDefaults();
    SetupsT& GetSetups();  ///< of the measurement job; another one has other coordinates
    void ResetSetups() { m_setups.clear(); }
    bool SaveToArchive(CPI::ArchiveC* archive);
    bool LoadFromArchive(CPI::ArchiveC* archive);  ///< the defaults for a missing or damaged one

    /// Null while no application runs.
    ConfigControllerC* GetConfigController() const { return m_pConfigController; }
    void SetConfigController(ConfigControllerC* controller) { m_pConfigController = controller; }
    void Save();  ///< brings everything to the medium

    StringC m_strLogFile;
    bool m_bWriteLog = true;
    int m_iLastEvent = AE_PoleVault;
    bool m_bOutput = true;
    unsigned short m_uPort = 0;
    short m_nMessageFormat = MF_Mark;

private:
    AppConfigModelC();

    /// Each stored value once, in the order of the archive.
    template <class VisitT>
    bool Visit(VisitT visit);

    std::array<EventSettingsT, AE_PoleVault> m_events;
    std::vector<SetupsT> m_setups;
    ConfigControllerC* m_pConfigController = nullptr;
};

}  // namespace ATH
