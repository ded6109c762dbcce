#pragma once

#include "GSV_GeospatialViewDialog.h"
#include "OBS_Observer.h"

#include <vector>

namespace OCL {

class OCLModelC;
struct RodC;
struct RodPointC;

/// Draws the rods into a map and follows them.
class DrawHelperC {
public:
    DrawHelperC(GSV::GeospatialViewCtrlC& map, OCLModelC& model);

private:
    void Erase();
    void Draw();
    void DrawPoint(const RodPointC& point, int symbol, const StringC& label = StringC());
    void DrawRod(const RodC& rod, int lineStyle);

    GSV::GeospatialViewCtrlC& m_map;
    OCLModelC& m_model;
    std::vector<int> m_items;
    OBS::ObserverC m_observer;
};

/// Page with the job, the rods and the hidden point.
class MapPageC : public GSV::GeospatialViewDialogC {
public:
    explicit MapPageC(OCLModelC& model);

    /// The tip with what is near it, in place of the whole job.
    void ShowHiddenPoint(const RodC& rod);

private:
    DrawHelperC m_drawing;
};

}  // namespace OCL
