#pragma once

#include "ABL_JobHelperRef.h"
#include "OBS_Observer.h"
#include "OBS_Subject.h"
#include "WP_RoadGsvMapping.h"
#include "WP_RoadMapHandler.h"
#include "WP_TargetDataProvider.h"

#include <array>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace WP {

/// A line that the handler draws itself, with an arrow for its direction. Map items count from 1.
struct RoadLineInfoT {
    ElementIdentityC m_id;
    int m_iItem = 0;
    int m_iArrow = 0;
};

struct BasicLineInfoT {
    int m_iStyle;
    std::string m_colour = "black";
    int m_iItem = 0;
};

struct RoadMapHandlerC::DataT {
    explicit DataT(RoadMapHandlerC& handler, MapStyleT style);

    MapStyleT m_eStyle;
    GSV::GeospatialViewCtrlC* m_pGsvCtrl = nullptr;
    SectionsT* m_pSections = nullptr;
    ABL::JobHelperRefC m_roadJob;
    std::shared_ptr<TargetDataProviderC> m_pTarget;

    OBS::ObserverC m_valueObserver;
    OBS::ObserverC m_roadConfigObserver;
    OBS::ObserverC m_setoutModelObserver;
    OBS::ObserverC m_selectionObserver;
    OBS::ObserverC m_mapShownObserver;
    OBS::SubjectC m_mapTypeSubject;

    GSV::GeospatialViewTypeT m_eLastView = GSV::VT_None;
    std::array<bool, 8> m_fitOnShow;  ///< by view
    bool m_bSectionFitted = false;
    bool m_bConfigured = false;

    bool m_bReversed = false;
    bool m_bShowExcludedInSection = true;
    bool m_bShowExcludedInPlan = false;
    bool m_bShowExcludedCentreline = true;

    // What is chosen.
    ElementIdentityC m_selectedLine;
    int m_iSelectedLayer = -1;

    // Plan.
    RoadLineInfoT m_centreline;
    RoadLineInfoT m_workingLine;
    RoadLineInfoT m_additionalLine;
    int m_iCorridorLine = 0;
    RoleLinesT m_roleLines;                ///< as the map shows them selected
    std::map<unsigned, int> m_roleArrows;  ///< by the id of the line
    std::optional<RoleLinesT> m_lastRoles;

    // The way to the point.
    BasicLineInfoT m_workingNormal{GSV::LS_Dotted};
    BasicLineInfoT m_centrelineExtension{GSV::LS_Dashed};
    BasicLineInfoT m_additionalNormal{GSV::LS_Dotted};
    BasicLineInfoT m_additionalExtension{GSV::LS_Dashed};
    GMP::Point3DC m_followed;  ///< in the middle of the plan, where nothing is staked
    int m_iPegInPlan = 0;
    int m_iPegInCamera = 0;
    int m_iPegInSection = 0;

    // Cross section. Free nodes and edges have no ids: the first one always takes the first item.
    Road2GsvMappingC m_sectionItems;
    std::unordered_map<int, unsigned> m_layerOfEdge;
    std::vector<int> m_freeNodes;
    std::vector<int> m_freeEdges;
    std::size_t m_uFreeNodes = 0;  ///< drawn so far
    std::size_t m_uFreeEdges = 0;
};

}  // namespace WP
