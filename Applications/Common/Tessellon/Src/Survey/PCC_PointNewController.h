#pragma once

#include "ABL_DMPointNewController.h"
#include "GUI_ModelHandler.h"
#include "ODM_DbApplication.h"
#include "PCC_Point.h"

namespace PCC {

class AppModel;

/// Makes a job point of what is picked in the results, and a point of the survey cloud of that.
class PointNewController : public ABL::DMPointNewControllerC {
public:
    explicit PointNewController(AppModel* model);

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void AddRecords(const ODM::DbTechnicalPointRefC& stored) override;

private:
    AppModel* GetAppModel() const;
    bool GetPickedPoint(Point& point) const;
    void JoinComparison();

    GUI::ModelHandlerC m_AppModelHandler;
    ODM::DbApplicationRefC m_resultsContainer;
    Point m_filledIn;  ///< the picked point
    Point m_stored;
};

}  // namespace PCC
