#pragma once

namespace PCC {

/// What the results and the survey ask of the application that shows them.
class SurveyOwnerI {
public:
    virtual void UpdateFunctionKeys() = 0;
    /// Over the present screen, which takes the new reference when it returns.
    virtual void ChooseReference() = 0;

protected:
    ~SurveyOwnerI() = default;
};

}  // namespace PCC
