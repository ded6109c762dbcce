#pragma once

namespace GUI {
class ControllerC;
}

namespace TLY {

/// What a sensor's plug-in offers to its application.
template <class Model, class ConfigModel, class ConfigController>
class SensorFactoryI {
public:
    using ModelT = Model;
    using ConfigModelT = ConfigModel;
    using ConfigControllerT = ConfigController;

    virtual ~SensorFactoryI() = default;

    // New ones, the caller's.
    virtual ConfigController* CreateConfigController() = 0;
    virtual GUI::ControllerC* CreateSurveyController(Model* model, ConfigModel* config) = 0;
};

/// What the sensors' plug-ins have registered, one for the total station and one for the receiver. Null is no sensor.
template <class FactoryT>
class SensorFactoriesC {
public:
    void RegisterOptFactory(FactoryT* factory) { m_pOptFactory = factory; }
    void RegisterGpsFactory(FactoryT* factory) { m_pGpsFactory = factory; }
    FactoryT* GetOptFactory() const { return m_pOptFactory; }
    FactoryT* GetGpsFactory() const { return m_pGpsFactory; }

    /// As before the first plug-in was loaded.
    void Cleanup() { m_pOptFactory = m_pGpsFactory = nullptr; }

    /// Unless another one has taken its place.
    void Withdraw(const FactoryT* factory)
    {
        for (FactoryT** registered : {&m_pOptFactory, &m_pGpsFactory}) {
            if (*registered == factory) {
                *registered = nullptr;
            }
        }
    }

private:
    FactoryT* m_pOptFactory = nullptr;
    FactoryT* m_pGpsFactory = nullptr;
};

}  // namespace TLY
