#pragma once

#include "ABL_ApplicationCommandHandler.h"
#include "ABL_TapMapCommand.h"

namespace WP {

class RoadMapHandlerC;

/// Their numbers in the menu of the stake map.
enum MapCommandT {
    CM_SetAsCenterline = 1,
    CM_SetAsWorkingline = 2,
    CM_SetAsActiveLayer = 3,
    CM_StakeIndividualPoint = 4,
    CM_CLEAR_SELECTION = 1021,
};

/// Base of what the menu of the stake map does with the line, layer or point that was tapped.
class RoadMapCommandC : public ABL::TapMapCommandC {
public:
    explicit RoadMapCommandC(RoadMapHandlerC* handler) : m_poHandler(handler) {}

protected:
    RoadMapHandlerC* m_poHandler;
};

class SetAsCenterlineCommandC : public RoadMapCommandC {
public:
    using RoadMapCommandC::RoadMapCommandC;
    bool Execute() override;
    bool CanExecute() const override;
};

/// The line is staked from then on.
class SetAsWorkinglineCommandC : public RoadMapCommandC {
public:
    using RoadMapCommandC::RoadMapCommandC;
    bool Execute() override;
    bool CanExecute() const override;
};

class SetAsActiveLayerCommandC : public RoadMapCommandC {
public:
    using RoadMapCommandC::RoadMapCommandC;
    bool Execute() override;
    bool CanExecute() const override;
};

class StakeIndividualPointCommandC : public RoadMapCommandC {
public:
    using RoadMapCommandC::RoadMapCommandC;
    bool Execute() override;
    bool CanExecute() const override;
};

class ClearSelectedLineCommandC : public RoadMapCommandC {
public:
    using RoadMapCommandC::RoadMapCommandC;
    bool Execute() override;
    bool CanExecute() const override;
};

/// "Stake this point" in the host's list of points.
class StakeIndividualPointCommandHandlerC : public ABL::ApplicationCommandHandlerC {
public:
    explicit StakeIndividualPointCommandHandlerC(RoadMapHandlerC* handler);
    bool Test() override;
    bool Action() override;

private:
    RoadMapHandlerC* m_poHandler;
};

}  // namespace WP
