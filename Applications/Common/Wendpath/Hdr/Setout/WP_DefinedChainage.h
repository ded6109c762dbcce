#pragma once

#include "OBS_Subject.h"
#include "RCL_Chainage.h"

namespace WP {

class SetoutMethodI;
class SetoutModelC;

constexpr int DEFINED_CHAINAGE_ENTERED = 5003;

/// (DEFINED_CHAINAGE_ENTERED, 1) when a chainage that was typed is staked, with 0 when it was refused.
OBS::SubjectC& GetDefinedChainageSubject();

/// The chainage to stake, whoever changes it: the line that takes it, the keys for the next one, the map with another
/// axis, a point of the job. One that can't be staked gives way to the last good one, and the user reads why.
class DefinedChainageC {
public:
    DefinedChainageC(SetoutModelC& model, SetoutMethodI& method) : m_model(model), m_method(method) {}

    // False when it is refused.
    bool Set(const RCL::ChainageC& chainage);
    /// To the next one of the series that began where Set has left it.
    bool Step(bool ahead);
    /// To where the user is.
    bool TakeMeasured();

    /// Computes the point anew, after a change of its offsets.
    void Update();
    /// That of a task which is opened again. The road may have got other chainages since.
    void Resume();

    // Nothing is computed: the place is known, or whoever changes the road does it afterwards.

    void Put(const RCL::ChainageC& chainage);
    /// That of a single point, which stands beside the series.
    void PutBeside(const RCL::ChainageC& chainage);
    /// To where the user is: chainages of another axis mean other places.
    void Recalculate();
    /// Wherever the old one still counts.
    void Replace(const RCL::ChainageC& old, const RCL::ChainageC& chainage);
    /// For a while: BringBackLast ends it.
    void Show(const RCL::ChainageC& chainage);
    void BringBackLast();

private:
    bool Accept(const RCL::ChainageC& chainage, const RCL::ChainageC& series);
    void Refuse(int answer);
    void Announce() const;

    SetoutModelC& m_model;
    SetoutMethodI& m_method;
};

}  // namespace WP
