#pragma once

#include <utility>
#include <vector>

namespace WP {

/// Which controls a configuration page shows, in their order. A control has the id of the setting that it edits.
class ConfiguratorControlsC {
public:
    virtual ~ConfiguratorControlsC() = default;

    const std::vector<int>& GetControls() const { return m_controls; }
    /// Controls from first to last that belong together.
    const std::vector<std::pair<int, int>>& GetGroups() const { return m_groups; }

protected:
    void AddControl(int id);  ///< once only
    void GroupControls(int first, int last) { m_groups.emplace_back(first, last); }

private:
    std::vector<int> m_controls;
    std::vector<std::pair<int, int>> m_groups;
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
