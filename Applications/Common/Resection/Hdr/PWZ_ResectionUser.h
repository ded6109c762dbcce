#pragma once

namespace PWZ {

/// In what the applications that set up a station by resection differ.
struct ResectionUserT {
    int m_iApplicationId;        ///< whose version the record of a setup carries
    const char* m_szRecordName;  ///< of the application record
    const char* m_szLogChannel = nullptr;
    const char* m_szStationIdFormat;  ///< for an id that is taken, from the id and the number of the try
    int m_iLastStationIdTry;          ///< later ones are reported
    bool m_bKeepsHeightInForce;       ///< when the computed one is not applied; otherwise the station has none
    int m_iLeastHelmertHeights;       ///< targets for the height of a Helmert transformation
    int m_iLeastForScale = 2;         ///< targets; two fit with a scale of their own, even if one was moved
    /// A computation that failed proposes the setup in force.
    bool m_bSelectsWithoutSolution = false;
    /// The number of targets in the record is that of the last solution, mostly the height, not that of the position.
    bool m_bStoresLastCount = false;
    bool m_bRenamesStation = false;       ///< the surveyor may, on the results screen
    int m_iSecondsToRead = 65535;         ///< a warning, before it closes: nobody may be there
    bool m_bMarksHeightOutliers = false;  ///< in the list of targets, beside those of position and orientation
};

}  // namespace PWZ
