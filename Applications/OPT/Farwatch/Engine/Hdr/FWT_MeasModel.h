#pragma once

#include "FWT_Point.h"
#include "FWT_PositionSet.h"
#include "GMP_Vector.h"
#include "GUI_GModel.h"
#include "GUI_ModelHandler.h"

#include <bitset>
#include <memory>
#include <vector>

namespace SDI {
class PositionC;
}
namespace TBL {
class SurveyModelC;
}

namespace FWT {

/// A measuring run over a set: whose turn it is, and how far the target just measured has moved. Holds the survey
/// model, whose values the screens show as well.
class MeasModel : public GUI::GModelC, public GUI::ModelHandlerC {
public:
    enum eOptionsT {
        O_KeyStop = 0,    ///< F1 starts and stops
        O_KeyPause = 1,   ///< F2 pauses and goes on
        O_KeySkip = 2,    ///< F5 leaves the target out
        O_AutoStart = 3,  ///< measures as soon as the screen is there
    };
    enum ItemT {
        MI_PointId = 1,  ///< whose turn it is, or was last
        // How far the target measured last lies from its nominal place.
        MI_DeltaX,
        MI_DeltaY,
        MI_DeltaZ,
        MI_Dist3D,
        MI_DistAlong,
        MI_Offset,
        MI_MeasuredId,    ///< that target
        MI_MeasuredTime,  ///< and when it was
    };
    /// One target of the present pass.
    struct PositionData {
        double Hz;
        double Vt;
        PositionPtrT Pos;
    };

    MeasModel();

    /// Takes only a total station's survey model.
    bool SetModel(GUI::ModelC* model) override;
    TBL::SurveyModelC* GetSurveyModel() const;

    /// Refuses a set without positions.
    void SetPositionSet(const std::shared_ptr<PositionSet>& set);
    std::shared_ptr<PositionSet> GetPositionSet() const { return m_spSet; }
    const StringC& GetTitleBase() const { return m_strTitleBase; }
    void SetTitleBase(const StringC& title) { m_strTitleBase = title; }
    void SetOption(eOptionsT option) { Options.set(option); }
    void ResetOption(eOptionsT option) { Options.reset(option); }
    bool CheckOption(eOptionsT option) const { return Options.test(option); }

    /// A new pass over the set, in the order in which the telescope turns through its targets. Those that can't be
    /// aimed at come last, to be told as failed; without any other the pass is empty.
    void CreateIterator();
    const std::vector<PositionData>& GetPass() const { return m_data; }
    int GetIndex() const { return m_iIndex; }
    PositionData* GetCurrent();  ///< null in an empty pass
    bool Advance();              ///< false on the last target, no move
    void Restart() { m_iIndex = 0; }
    bool IsPassBegun() const { return m_bPassBegun; }
    void BeginPass() { m_bPassBegun = true; }

    // Before the present target.
    bool IsMeasuredInPass(const Position& position) const;
    bool IsAnyMeasuredInPass() const;

    /// Where the telescope looks for it.
    SDI::CoordinatePointC GetTarget(const Position& position) const;
    /// Where it looks when nothing is there: one that has moved too far was measured elsewhere.
    SDI::CoordinatePointC GetOtherTarget(const Position& position) const;
    /// Angles from the station in force to a place; false when it cannot be aimed at.
    bool ComputeAngles(const SDI::CoordinatePointC& target, double reflectorHeight, double& hz, double& v) const;

    void ResetCalcs();
    /// From where the target was expected, and into the items from its nominal place.
    void CalcPointDisplacement();
    void CalcAlignmentDisplacement();
    const GMP::VectorC& GetPointDisplacement() const { return m_pointDisplacement; }
    /// Further aside than the set lets it pass: it is told, and the telescope doesn't follow.
    bool IsBeyondLimit() const;
    /// Until the next round: a target that is warned of, else the one that has moved most. Those that weren't found
    /// come last: where they are now, nobody knows.
    void ShowRound();
    /// The target measured last, though a station setup has turned the telescope away since: its place, and angles and
    /// distances as long as they are those from the station in force.
    void ShowLastMeasured();
    /// After a restart the screens show what they showed before it.
    void TakeUpRun();

private:
    GMP::VectorC GetDisplacement(const Position& position, const Point& measured) const;
    bool IsBeyondLimit(const GMP::VectorC& displacement) const;
    void ShowMoved(const Position& position, const Point& measured, double time);
    void ShowMovedAlong(const Position& position, const Point& measured);

    std::shared_ptr<PositionSet> m_spSet;
    std::bitset<4> Options;
    StringC m_strTitleBase;
    std::vector<PositionData> m_data;
    int m_iIndex = 0;
    bool m_bPassBegun = false;
    GMP::VectorC m_pointDisplacement;
};

}  // namespace FWT
