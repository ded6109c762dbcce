#pragma once

#include "API_Export.h"
#include "GUI_Controller.h"

namespace ABL {

/// Registers a maker of screens while it lives.
class VELLOR_EXPORT ControllerFactoryBaseC {
public:
    using MakerT = GUI::ControllerC* (*)();

    ControllerFactoryBaseC(int id, MakerT make);
    ~ControllerFactoryBaseC();

    ControllerFactoryBaseC(const ControllerFactoryBaseC&) = delete;
    ControllerFactoryBaseC& operator=(const ControllerFactoryBaseC&) = delete;

private:
    int m_iId;
    MakerT m_pMake;
};

/// A static object in a library: offers a default-constructible controller under its id.
template <class ControllerT, int ID, int = 0>
class ControllerFactoryC : public ControllerFactoryBaseC {
public:
    ControllerFactoryC() : ControllerFactoryBaseC(ID, [] { return static_cast<GUI::ControllerC*>(new ControllerT); }) {}
};

}  // namespace ABL
