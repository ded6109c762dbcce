#pragma once

#include "OBS_Observer.h"
#include "WP_CatchPointStoryControl.h"
#include "WP_MapCommands.h"

#include <memory>

namespace WP {

class BaseMeasControllerC;
class RoadMapHandlerC;
class StakeViewHelperC;

/// Pages of the stake screen by their place, from which their tabs count.
enum PagePositionT { POS_FirstDlg = 1, POS_MeasOffsetDlg = 2, POS_MeasInfoDlg = 3, POS_TilebayDlg = 4 };
/// And by the ids that dialogs and children have.
enum StakeScreenIdT {
    DLG_Stake = 20,
    DLG_DisplayMask = 24,
    DLG_Tilebay = 72,
    CTL_ID_CONFIGURATION = 2001,
    CTL_ID_EXTRAS = 2002,
    CTL_ID_AVERAGING = 2010,
    CTL_ID_TILEBAY_SAVE_TEMPLATE = 2044,
    CTL_ID_TILEBAY_LOAD_TEMPLATE = 2045,
    CTL_ID_CATCH_POINT_STORY = 2046,
};

class BaseMeasControllerDataC {
public:
    BaseMeasControllerDataC(BaseMeasControllerC& controller, RoadMapHandlerC* mapHandler);
    ~BaseMeasControllerDataC();

    static constexpr int SILENT = -1;

    int m_iBeepInterval = SILENT;  ///< of the beep that runs
    std::unique_ptr<RoadMapHandlerC> m_pRoadMapHandler;
    std::unique_ptr<StakeViewHelperC> m_pStakeView;
    CatchPointStoryControlC m_cpsControl;
    StakeIndividualPointCommandHandlerC m_stakePoint;

    OBS::ObserverC m_roadConfigObserver;
    OBS::ObserverC m_generalPageObserver;
    OBS::ObserverC m_offsetsPageObserver;
    OBS::ObserverC m_hostCommandObserver;
    OBS::ObserverC m_quickCodeObserver;
    OBS::ObserverC m_setoutModelObserver;
    OBS::ObserverC m_measConfigObserver;
    OBS::ObserverC m_mapTypeObserver;
};

}  // namespace WP
