#pragma once

#include "ATH_AppConfigModel.h"
#include "OBS_Subject.h"

#include <cstdio>

namespace ATH {

/// The attempt that is being measured, the one before, and all attempts of one event.
class AppModelC : public GUI::ModelC {
public:
    enum StateT {
        AS_Started = 0,   ///< a distance is being measured
        AS_NoMark = 1,    ///< measured, but the set-up for a mark is missing
        AS_Measured = 2,  ///< with a mark
        AS_Valid = 3,     ///< declared
        AS_Foul = 4,      ///< declared
        AS_Sent = 5,      ///< and stored
    };
    enum SetupKindT {
        SK_FoulLine = 1,
        SK_Centre = 2,
        SK_CentreCheck = 3,
        SK_Circle = 4,
        SK_Ground = 5,
        SK_Bases = 6,
    };

    struct MarkData {
        StringC m_strAthleteId;
        double m_dTime = -1.0;     ///< date-time
        double m_dMark = NO_MARK;  ///< a foul's is not above 0

        bool IsEmpty() const { return m_strAthleteId.IsEmpty() || !(m_dTime > 0.0); }
        bool IsValid() const { return m_dMark > 0.0; }
        bool operator==(const MarkData&) const = default;
    };
    using MarksT = std::vector<MarkData>;

    explicit AppModelC(int event = 0) : m_iEvent(event) {}

    static AppConfigModelC& GetConfigModel() { return *AppConfigModelC::Instance(); }
    static SetupsT& GetSetups() { return GetConfigModel().GetSetups(); }
    /// Between the ground, on which marks count, and the grid in which points are measured.
    static double GetPlanScale();

    int GetEventNumber() const { return m_iEvent; }
    StringC GetEventName() const { return GetEventInfo(m_iEvent).m_szLogName; }
    int GetDecimals() const { return GetConfigModel().GetEventSettings(m_iEvent).m_nDecimals; }

    /// What was measured and not declared is gone. The list of marks stays, and the last attempt can still be put right.
    void Reset();

    int GetState() const { return m_iState; }
    /// Tells the observers. A declared attempt gets the sign of the decision, and a time when it has none.
    void SetState(int state);
    OBS::SubjectC* GetSubject() { return &m_subject; }  ///< (state, 0)

    const MarkData& GetEvent() const { return m_Event; }
    const MarkData& GetSavedEvent() const { return m_EventSaved; }
    const StringC& GetSavedFile() const { return m_strSavedIn; }  ///< the results file that was chosen then
    void SetAthleteId(const StringC& id) { m_Event.m_strAthleteId = id; }
    void SetTimeAndMark(double time, double mark);
    void ClearEvent();  ///< and where it was measured
    /// The attempt becomes the one before.
    void StoreEvent();
    void RestoreSavedEvent();

    MarksT& GetMarks() { return m_marks; }

    double GetCurrentMark() const { return m_dCurrentMark; }
    /// Kept as exact as the log, or a mark that is read back could be cut to another number than was sent.
    void SetCurrentMark(double mark);
    double GetMarkTruncated(int decimals) const { return TruncateDecimals(m_dCurrentMark, decimals); }
    /// A mark as people read it, the same number on every screen and on the scoreboard: cut, never rounded up. Empty
    /// without a mark above 0.
    StringC ShowMark(double mark, int decimals) const;
    StringC ShowMark(double mark) const { return ShowMark(mark, GetDecimals()); }
    /// Measured last; X is the easting.
    const GMP::Point3DC& GetCurrentPosition() const { return m_currentPosition; }
    void SetCurrentPosition(const GMP::Point3DC& position) { m_currentPosition = position; }

    /// The points of a set-up, in the order measured.
    PointsT m_points;

    /// The mark of a landing point, which both become current; none when the set-up is missing.
    virtual double ComputeMark(const GMP::Point3DC& landing);

    /// To the device behind the interface output: a scoreboard, or the office of the competition. True when it has the
    /// message, or when output is switched off.
    /// @param mark metres, ignored for a foul
    bool SendResult(const StringC& athleteId, bool isValid, double mark) const;

    // The competition log is the only record of the attempts beyond this run. False when it could not be written.
    /// Once for each declaration, however often it is sent.
    bool WriteMarkToLog();
    /// The present attempt, as it was declared last.
    bool IsLogged() const { return !m_Event.IsEmpty() && m_logged == m_Event; }
    virtual bool WriteSetupToLog(int kind) const;
    /// The attempts of this event, newest first.
    void ReadLog();
    /// The same when another file was chosen since.
    void FollowLog();

protected:
    virtual StringC FormatMark() const;  ///< the attempt as a block of the log
    bool AppendToLog(const StringC& block) const;

    static StringC GetNowText();
    static StringC FormatTime(double time);

private:
    StringC FormatSentence(const StringC& athleteId, bool isValid, double mark) const;
    void AddMark(const MarkData& mark);

    int m_iEvent;
    int m_iState = AS_Started;
    double m_dCurrentMark = NO_MARK;
    GMP::Point3DC m_currentPosition;
    GMP::Point3DC m_savedPosition;
    MarkData m_Event;
    MarkData m_EventSaved;
    StringC m_strSavedIn;
    MarkData m_logged;  ///< the declaration written last
    MarksT m_marks;
    StringC m_strLogRead;  ///< path of the file that the marks are from
    OBS::SubjectC m_subject;
};

/// Valid marks first, the best in front, of equal ones the earlier.
bool CompareByDistance(const AppModelC::MarkData& a, const AppModelC::MarkData& b);
bool CompareByAthlete(const AppModelC::MarkData& a, const AppModelC::MarkData& b);

struct RankingT {
    AppModelC::MarksT m_marks;  ///< the best valid one of each athlete, the best in front
    std::vector<int> m_places;  ///< of these
};
/// Marks count as they are read, cut to these decimals. Between equal ones the athletes' next best decide, but not for
/// bars, where a height that was left out costs nothing; who is equal throughout shares the place.
RankingT MakeRanking(const AppModelC::MarksT& marks, int decimals, bool areBars);

}  // namespace ATH
