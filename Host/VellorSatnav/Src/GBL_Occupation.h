#pragma once

#include "SDI_Antenna.h"
#include "SDI_GpsMeasData.h"
#include "SDI_Position.h"

#include <span>
#include <vector>

namespace GBL {

/// The positions between start and stop of an occupation. Its mean has those alone that were taken where the pole stood
/// last, since surveyors start it early and walk on to their point, and none that is much worse than the best of them.
class OccupationC {
public:
    struct MeanT {
        SDI::PositionC
            m_position;            ///< as good as the worst in it: errors of positions that follow each other are alike
        SDI::GpsMeasDataC m_data;  ///< time of the first in it, and duration until now
    };

    OccupationC() = default;
    /// @param antenna with which it starts. One that is typed while positions come corrects all of them.
    explicit OccupationC(const SDI::AntennaC& antenna) : m_antenna(antenna) {}

    bool IsEmpty() const { return m_taken.empty(); }
    void Add(const SDI::PositionC& position, const SDI::GpsMeasDataC& data);

    /// The user won't have it stored like this. It waits for another point id while the pole stands there.
    void Refuse() { m_bRefused = !IsEmpty(); }
    /// He is asked once more, or will be.
    void Keep() { m_bRefused = false; }
    /// He has carried the pole on since he refused it: it is at this position now.
    bool IsGivenUp(const SDI::PositionC& position) const;

    /// For who measures a point: he stands on it for a while, and one position elsewhere is none of his.
    MeanT GetMean() const { return Average(m_taken[FindLastStand()], {2, 2.0}); }
    /// For who stakes: he goes by the position on the screen, which may be the first one at the peg.
    MeanT GetMeanAroundNewest() const { return Average(m_taken.back(), {1, 1.5}); }

private:
    struct TakenT {
        SDI::PositionC m_position;
        double m_dQuality;  ///< standard deviation in space
        double m_dPlanQuality;
        int m_iWeek;
        unsigned m_uMilliseconds;
        bool m_bPhase;
        double m_dTime;
    };

    /// What counts as a move of the pole by less than AT_REST.
    struct MoveT {
        std::size_t m_uPositions;  ///< taken after it
        double m_dDeviations;
    };

    static bool IsNear(const TakenT& a, const TakenT& b);
    bool IsStanding(std::size_t index) const;
    std::size_t FindLastStand() const;
    static SDI::PositionC GetMiddle(std::span<const TakenT> taken);
    static double GetMove(std::span<const TakenT> taken, std::size_t index);
    static std::size_t FindLastMove(std::span<const TakenT> taken, const MoveT& least);
    MeanT Average(const TakenT& place, const MoveT& least) const;

    std::vector<TakenT> m_taken;
    SDI::AntennaC m_antenna;
    SDI::GpsMeasDataC m_data;  ///< of the newest position, but with that antenna
    bool m_bRefused = false;
};

}  // namespace GBL
