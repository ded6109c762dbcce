#pragma once

namespace PCC {

/// What the results and the survey ask of the application that shows them.
class SurveyOwnerI {
public:
    virtual void UpdateFunctionKeys() = 0;
    /// Over the present screen, which takes the new reference when it returns.
    virtual void ChooseReference() = 0;
    /// Than the survey screen measures with.
    virtual bool HasOtherInstrument() const = 0;
    /// There has to be a new one, for another job or for measuring with another instrument.
    virtual bool IsSurveyOutdated() const = 0;

protected:
    ~SurveyOwnerI() = default;
};

}  // namespace PCC
