#pragma once

#include "GUI_GController.h"

namespace FWT {

class ResultsModel;

/// Choice of the time whose measurements are evaluated: a span that ends now, or from - to.
class TimeRangeFilterController : public GUI::GControllerC {
public:
    /// Of the span with this code that ends at a time. The codes are stored: each unit has a range of them, which
    /// begins at the code of one.
    static double GetStart(double end, unsigned code);

    bool SetModel(GUI::ModelC* model) override;  ///< takes only a ResultsModel
    void OnInitController() override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF1Pressed() override;

private:
    ResultsModel& GetResultsModel() const;
    void BuildDialog();
    void ApplyChoice();
    void SetRange(double start, double end);
    bool Validate() const;

    double m_userStart = 0.0;
    double m_userEnd = 0.0;
};

}  // namespace FWT
