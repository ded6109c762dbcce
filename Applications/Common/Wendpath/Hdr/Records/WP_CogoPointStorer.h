#pragma once

namespace WP {

namespace ACS {
class DbPointsAccessorC;
}
class SetoutModelC;

/// Lets whoever stores a computed point store its road results with it. Setouts that have such results derive from it.
class CogoPointStorerC {
public:
    virtual ~CogoPointStorerC() = default;

    /// A new one for the caller, still without record.
    virtual ACS::DbPointsAccessorC* CreatePointsAccessor();
    virtual void StorePointResults(ACS::DbPointsAccessorC*, SetoutModelC*) {}
};

}  // namespace WP
