#pragma once

namespace FWT {

/// What measures a set, as the office and the application steer it.
class MeasurementEngineI {
public:
    enum EngineStateT { S_Idle = 0, S_Stopped = 1, S_Measuring = 2, S_Paused = 3 };

    virtual int GetState() const = 0;
    virtual void Start() = 0;
    virtual void Stop() = 0;
    virtual void Pause() = 0;
    virtual void Resume() = 0;
    virtual void Skip() = 0;

protected:
    ~MeasurementEngineI() = default;
};

}  // namespace FWT
