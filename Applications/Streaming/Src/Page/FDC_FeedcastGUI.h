#pragma once

#include "FDC_ClockSync.h"
#include "FDC_Interface.h"
#include "FDC_Model.h"
#include "FDC_StreamCondition.h"
#include "FDC_Texts.h"
#include "GUI_StandardDialog.h"
#include "TBL_MeasErrorHandler.h"

#include <functional>

namespace GUI {
class ComboLineCtrlC;
class ControllerC;
}  // namespace GUI

namespace FDC {

class FeedcastApplicationC;

/// While another device measures by remote, it is the one that hears of a failure; nobody has to answer a message here.
class MeasErrorHandlerC : public TBL::MeasErrorHandlerC {
public:
    int HandleMeasError(unsigned code, unsigned kind, int) override;
};

/// The page beside the measuring screen: starts and stops the stream and shows what has gone out.
class FeedcastDlgC : public GUI::StandardDialogC, public GUI::ModelHandlerC {
public:
    enum CtrlT { CT_Count = 2, CT_Time = 6 };
    static constexpr int PAGE_ID = 3;

    FeedcastDlgC(FeedcastModelC* model, GUI::ControllerC* measuring, FeedcastApplicationC* application);
    ~FeedcastDlgC() override;

    void OnInitDialog() override;
    void OnF3Pressed() override;
    void OnF6Pressed() override;
    void OnSHF3Pressed() override;

private:
    FeedcastModelC& GetFeedcastModel() const { return *static_cast<FeedcastModelC*>(GetModel()); }
    const FDCConfigC& GetConfig() const { return *GetFeedcastModel().GetConfig(); }
    bool StartStreaming();
    void StopStreaming();
    bool ConfirmStation() const;
    bool PrepareInstrument();
    void FollowMeasurements();
    void UpdateKeys();
    void OnLater();
    void TakeUpPointId();
    void KeepPointId(const StringC& id);
    void OnSynchronised(bool isDone);

    void OnTrackingMeasurement(int handle);
    void OnSurveyMeasurement();
    bool SendRecord(const SDI::OPTMeasDataC& measurement, const SDI::PositionC& position);
    void ShowProgress();
    std::optional<TextT> FindTrouble() const;

    void OnStreamNotification(int code, int value);
    void StartDistance(const RemoteMessageC& request);
    bool IsTelescopeBusy() const;
    bool MeasureByRemote();
    void OnDistanceFinished(int event);
    void TakeOver(std::optional<RemoteMessageC>& request, int refusal, const std::function<bool()>& start);
    void Answer(std::optional<RemoteMessageC>& request, int code);

    TBL::MeasurementC* m_pMeasurement;
    FeedcastApplicationC* m_pApplication;
    GUI::ComboLineCtrlC* m_pCount;  ///< held by the page, as the next one
    GUI::ComboLineCtrlC* m_pTime;
    bool m_bStreaming = false;
    bool m_bStarting = false;        ///< the user is being asked
    bool m_bLost = false;            ///< the last record went nowhere
    std::optional<TextT> m_trouble;  ///< as FindTrouble
    unsigned m_uTaken = 0;           ///< when a record last got through, by our clock
    unsigned m_uArrived = 0;         ///< the last distance, by our clock
    int m_iCount = 0;
    double m_dLastRecord = 0.0;  ///< when it was measured
    StringC m_strKeptId;         ///< for the start after a power cut
    unsigned m_uShown = 0;       ///< when the lines were last refreshed, by the instrument's clock
    StreamConditionC m_condition;
    MeasResultsC m_results;
    ClockSyncC m_sync;

    std::vector<RemoteMessageC> m_distanceRequests;
    bool m_bRemoteDistance = false;  ///< the first distance that was started by remote is on its way
    std::optional<RemoteMessageC> m_search;
    std::optional<RemoteMessageC> m_turn;
    bool m_bWasMeasuring = false;  ///< before the telescope was turned by remote
    bool m_bAutoStart = false;     ///< is due
    MeasErrorHandlerC m_errorHandler;
    GUI::TimerC m_laterTimer;  ///< for what has to wait until the screen is back
    GUI::TimerC m_watchTimer;  ///< while streaming: also silence is to be seen

    OBS::ObserverC m_tracking;
    OBS::ObserverC m_survey;
    OBS::ObserverC m_notifications;
    OBS::ObserverC m_distances;
    OBS::ObserverC m_states;
    OBS::ObserverC m_later;
    OBS::ObserverC m_watch;
};

}  // namespace FDC
