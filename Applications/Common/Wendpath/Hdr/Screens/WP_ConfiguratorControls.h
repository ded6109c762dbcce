#pragma once

#include <vector>

namespace WP {

/// Which settings a configuration page shows, in their order. A control has the id of the setting that it edits.
class ConfiguratorControlsC {
public:
    const std::vector<int>& GetControls() const { return m_controls; }

protected:
    std::vector<int> m_controls;
};

class RoadConfigGeneralControlsC : public ConfiguratorControlsC {
public:
    RoadConfigGeneralControlsC();
};

class RoadConfigGraphicsControlsC : public ConfiguratorControlsC {
public:
    RoadConfigGraphicsControlsC();
};

class RoadConfigQualityControlsC : public ConfiguratorControlsC {
public:
    RoadConfigQualityControlsC();
};

class RoadConfigHeightsControlsC : public ConfiguratorControlsC {
public:
    RoadConfigHeightsControlsC();
};

class RoadConfigDesignControlsC : public ConfiguratorControlsC {
public:
    /// @param options bit 0: the chainage along chords, too
    explicit RoadConfigDesignControlsC(unsigned options);
};

class RoadConfigOptControlsC : public ConfiguratorControlsC {
public:
    RoadConfigOptControlsC();
};

}  // namespace WP
