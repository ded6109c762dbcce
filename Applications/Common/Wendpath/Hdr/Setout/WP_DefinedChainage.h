#pragma once

#include "OBS_Subject.h"
#include "RCL_Chainage.h"

namespace WP {

class SetoutMethodI;
class SetoutModelC;

constexpr int DEFINED_CHAINAGE_ENTERED = 5003;

/// (DEFINED_CHAINAGE_ENTERED, 1) when the stake screen has accepted a chainage and stored it as MVI_DefSta, with 0 when
/// it has refused one. The lines that show it listen.
OBS::SubjectC& GetDefinedChainageSubject();

/// The chainage to stake, whoever changes it: the lines that take it, the keys for the next one,
/// the map with another axis. One that can't be staked gives way to the last good one, and the user reads why.
class DefinedChainageC {
public:
    DefinedChainageC(SetoutModelC& model, SetoutMethodI& method) : m_model(model), m_method(method) {}

    void Set(const RCL::ChainageC& chainage);
    /// To the next one of the series that began where Set has left it. False when there is none.
    bool Step(bool ahead);
    /// To where the user is: chainages of another axis mean other places.
    void Recalculate();
    /// Computes the point anew, after a change of its offsets.
    void Update();
    void BringBackLast();
    /// That of a task which is opened again. The road may have got other chainages since.
    void Resume();

private:
    void Compute(bool isNew);
    void Refuse(int answer);

    SetoutModelC& m_model;
    SetoutMethodI& m_method;
};

}  // namespace WP
