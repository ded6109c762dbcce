#pragma once

#include "API_String.h"
#include "GUI_ModelHandler.h"
#include "UTL_Command.h"

#include <functional>
#include <string>

namespace GUIEx {
class GModelJvqPersistence;
}
namespace MAT {
class StakeCalculatorC;
}

namespace GRD {

class AppModel;
class GsvCanvas;
class Point;

/// A check of columns against their design. Computes into the result items of its model, an AppModel, draws the result,
/// judges and stores it. The screens collect the data and call it.
class TaskCmd : public UTL::CommandI, public GUI::ModelHandlerC {
public:
    /// Borrowed: whoever lends a canvas takes it back before it goes.
    void SetGsvCanvas(GsvCanvas* canvas) { m_pGsvCanvas = canvas; }
    GsvCanvas* GetGsvCanvas() const { return m_pGsvCanvas; }

    // Execute computes and draws, when CanExecute says that all is there; false when there is no result.

    /// What is missing though the user has chosen all, and what he can do.
    StringC GetObstacle() const;
    /// What stands on the map without a result.
    virtual void Draw() {}
    /// True when the result is within its tolerance or the user wants it all the same.
    virtual bool ValidateBeforeStore() const = 0;
    /// The sign of the deviation doesn't matter.
    virtual bool IsInTolerance(double value, double deviation) const;
    /// In metres; for some tasks it grows with the value, a length or height.
    virtual double GetToleranceFor(double value) const = 0;

    // False: nothing was stored, and the user knows.
    /// Beside the measured point that is being stored, in its transaction.
    /// @param surveyModel a TBL::SurveyModelC
    virtual bool StoreResults(GUI::ModelC* surveyModel);
    /// As a record of its own.
    virtual bool StoreResults();

    /// Empties the guidance panel of the map.
    void ResetGsvNavi() const;

protected:
    AppModel* GetAppModel() const;  ///< null, and reported, without one

    /// For what is drawn.
    const char* GetColour(double value, double deviation) const;
    /// The guidance panel of the map; null, and reported, without a map.
    MAT::StakeCalculatorC* GetPanel() const;
    /// The model's deviations east and north, beside a height.
    void ShowOnPanel(double height, double tolerance) const;

    /// Otherwise the user learns why there is nothing to store.
    bool HasResult() const;
    // The model's deviations are within their tolerances, or the user wants them all the same. Without deviations there
    // is nothing to store.
    bool ValidateDeviation(int detailToken) const;
    bool ValidateEastAndNorth(double valueEast, double valueNorth, int headingToken, int detailToken) const;
    /// Asks whether a result out of tolerance is to be stored.
    static bool AskStoreAnyway(int headingToken, const StringC& detail);
    /// Easting, northing and height, where there is one, as three values.
    static void AddPlace(GUIEx::GModelJvqPersistence& values, const std::string& key, const Point& place);
    /// Writes the values that `add` names into a new application record.
    bool StoreRecord(const char* name, const std::function<void(GUIEx::GModelJvqPersistence& values)>& add);
    /// Writes the values as a result of the point that is being stored.
    bool StorePointResult(GUI::ModelC* surveyModel, const char* role, GUIEx::GModelJvqPersistence& values);

private:
    GsvCanvas* m_pGsvCanvas = nullptr;
};

}  // namespace GRD
