#pragma once

namespace FWT {

/// Signs of life in the log, for whoever asks later when a station stood still.
class WatchDog {
public:
    ~WatchDog() { Stop(); }

    void Start(unsigned seconds);
    void Pet();
    void Stop();
};

}  // namespace FWT
