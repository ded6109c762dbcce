#pragma once

#include "ABL_DMPointFilterSetting.h"
#include "API_Export.h"
#include "GSV_ObjectKey.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Controller.h"
#include "ODM_DbFeature.h"
#include "ODM_DbTechnicalPoint.h"

#include <vector>

namespace GLL {
class SelectionItemC;
}

namespace ABL {

/// Choice of a point of a job; also used without being shown. Starts on the first point. The user's choice raises event
/// 1; steps and selections by the program raise nothing. The job is read when it is configured, and when the user opens
/// the list: before the program selects a point stored since, Configure it again.
class VELLOR_EXPORT DataManagementPointCtrlC : public GUI::ComboLineCtrlC {
public:
    DataManagementPointCtrlC();
    explicit DataManagementPointCtrlC(ODM::DbDatabaseC* job, const DMSettingsC& settings = DMSettingsC());

    void Configure(ODM::DbDatabaseC* job, const DMSettingsC& settings);
    /// The place of the chosen point, whichever of its rows was chosen. Null and empty without one.
    ODM::DbTechnicalPointRefC GetSelectedPoint() const;
    StringC GetPointId() const;
    /// The record of the row itself, for whoever walks through the list or has selected a measurement or a peg.
    ODM::DbTechnicalPointRefC GetRow() const;
    /// False and no change when the list lacks it.
    bool SelectPoint(const StringC& id);
    bool SelectPoint(const ODM::DbTechnicalPointRefC& point);

    /// At the ends false and no step.
    bool Next();
    bool Previous();
    bool IsAtEnd() const;
    unsigned GetCount() const;
    /// Lists exactly these, in this order.
    void SetPoints(const std::vector<ODM::DbTechnicalPointRefC>& points);
    void SetFilter(const DMPointFilterSettingC& filter);

private:
    class BoxC;
    BoxC* m_pBox;  ///< held by the line
};

/// The same over all jobs of the control data set.
class VELLOR_EXPORT CdatPointSelectionCtrlC : public GUI::ComboLineCtrlC {
public:
    CdatPointSelectionCtrlC();

    /// The place of the chosen point, as above.
    ODM::DbTechnicalPointRefC GetSelectedPoint() const;
    StringC GetPointId() const;
    bool SelectPoint(const StringC& id);
    bool SelectPoint(const ODM::DbTechnicalPointRefC& point);

private:
    class BoxC;
    BoxC* m_pBox;  ///< held by the line
};

/// The point list of the control data set as a screen.
class VELLOR_EXPORT CdatPointSelectionListC : public GUI::ControllerC {
public:
    explicit CdatPointSelectionListC(const DMPointFilterSettingC& filter);

    /// The place of the chosen point.
    ODM::DbTechnicalPointRefC GetSelectedPoint() const { return m_selected; }

    void OnInitController() override;
    void OnF1Pressed() override;

private:
    DMPointFilterSettingC m_filter;
    ODM::DbTechnicalPointRefC m_selected;
};

/// Choice of an area of a job. The text is the feature's name.
class VELLOR_EXPORT DataManagementFeatureCtrlC : public GUI::ComboLineCtrlC {
public:
    explicit DataManagementFeatureCtrlC(ODM::DbDatabaseC* job, int = 0);

    /// Null when none is chosen, as in an empty list.
    ODM::DbFeatureRefC GetFeature() const;
    /// The tapped feature becomes current; false for another kind or one that is not in the list.
    bool TakeMapItem(const GLL::SelectionItemC& item);
    bool IsArea(const ODM::DbFeatureRefC& feature) const;

protected:
    DataManagementFeatureCtrlC(const GSV::JobVecT& jobs, unsigned types);

private:
    class BoxC;
    BoxC* m_pBox;  ///< held by the line
};

class VELLOR_EXPORT DataManagementLineCtrlC : public DataManagementFeatureCtrlC {
public:
    explicit DataManagementLineCtrlC(ODM::DbDatabaseC* job, int = 0);
    /// Lines of several jobs. Whoever looks for a name finds the first, so a later job's line of that name is left out.
    explicit DataManagementLineCtrlC(const GSV::JobVecT& jobs);
};

}  // namespace ABL
