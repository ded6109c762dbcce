#pragma once

#include "DCW_PipelineMap.h"
#include "GUI_Timer.h"
#include "ODM_DbPointResult.h"
#include "SDI_Position.h"

#include <memory>

namespace GUI {
class ComboLineCtrlC;
class CtrlC;
class StandardDialogC;
class TabbedDialogC;
}  // namespace GUI

namespace DCW {

class WeldListIteratorC;

/// What measuring the pipeline is, whatever it is measured with: each position on the reference line and under the
/// ground, the map, and bends of several points. A member of the sensor's screen.
class VELLOR_EXPORT SurveyC {
public:
    SurveyC(PipelineModelC& model, GUI::ControllerC& screen);
    ~SurveyC();

    // Once, when the screen is built.
    /// @param answer the sensor's line, which gives way to the depth of cover
    void AddCtrls(GUI::StandardDialogC& survey, int answer);
    void AddPages(GUI::TabbedDialogC& pages);  ///< one with the place on the reference line, when there is one
    void SetMap(GSV::GeospatialViewCtrlC& map);

    /// The screen asks for the position with each tick: values follow it also where the instrument tells nothing.
    OBS::SubjectC* GetRefreshSubject() { return m_timer.GetSubject(); }
    /// @param position empty for none
    /// @param pointId of what is measured there
    void UpdatePosition(const SDI::PositionC& position, const StringC& pointId);
    void ShowInGrey(bool on);  ///< as the host's lines beside them
    void JudgeCover(bool on);  ///< off while the receiver is carried over the ground

    /// Before a store: without the height of the ground the user decides.
    bool ConfirmCover() const;
    /// Writes what is known of the point, in its transaction. False when the job fails, which is told.
    bool StorePointResult(const ODM::DbPointResultRefC& pointResult);
    void OnPointStored(const ODM::DbTechnicalPointRefC& point);  ///< it is committed

    /// Where a point was measured several times its mean counts, and so does what is computed for the mean's place.
    void StoreMeanResult(const ODM::DbTechnicalPointRefC& measured);

    void OnItemClosed(bool isStored);

    void StartBend();            ///< that of the model
    bool FinishBend();           ///< the next item is the bend itself, at its last point; false without a point
    bool AbortBendItemSurvey();  ///< of the bend that is being measured; its points go. False when the user goes on

private:
    double GetDesignHeight(const ReferenceLineC::PlaceT& place) const;
    void RefreshResultControls();
    void FindGround(const StringC& pointId);
    void CreateDbApplSettings(const ODM::DbApplicationRefC& application) const;
    void EndBend();
    void ShowTask();  ///< a bend, or the pipeline

    PipelineModelC& m_model;
    GUI::ControllerC& m_screen;
    std::unique_ptr<WeldListIteratorC> m_pWelds;
    ReferenceLineC m_line;
    PipelineMapC m_map;
    std::optional<GMP::Point3DC> m_position;  ///< in the job's grid
    bool m_bBeyondLineTold = false;
    bool m_bNoHeightTold = false;  ///< since there is a position
    bool m_bSettingsStored = false;
    GUI::TimerC m_timer;

    // The screen's; from the chainage on null without a reference line.
    GUI::StandardDialogC* m_pSurveyPage = nullptr;
    GUI::CtrlC* m_pSensorAnswer = nullptr;
    GUI::ComboLineCtrlC* m_pDepthOfCover = nullptr;
    GUI::ComboLineCtrlC* m_pChainage = nullptr;
    GUI::ComboLineCtrlC* m_pOffset = nullptr;
    GUI::ComboLineCtrlC* m_pHeightDifference = nullptr;
    GUI::ComboLineCtrlC* m_pDesignHeight = nullptr;  ///< only when the user types it
    OBS::ObserverC m_heightObserver;
    OBS::ObserverC m_jobObserver;
};

/// "STA0+012.50 R0.12 F0.05": what a stored point tells in its first annotation. Empty without a chainage.
VELLOR_EXPORT StringC CreateAnnotation1(const LineResultsT& results);

}  // namespace DCW
