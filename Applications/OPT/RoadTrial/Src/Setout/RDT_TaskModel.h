#pragma once

#include "WP_ObjectWizardModel.h"

namespace RDT {

/// What is staked: besides layer and lines the slope of the user's own, and terrain models that give heights.
class TaskModelC : public WP::ObjectWizardModelC {
public:
    using ObjectWizardModelC::LoadTask;
    using ObjectWizardModelC::StoreTask;

    /// A new task on the design as it is in the job now. False without one.
    bool Start();

    // Both sides of the road move by this; 0 for none.
    double GetShift(bool horizontal) const;
    void SetShift(bool horizontal, double shift);

    /// One metre up or down for so many out.
    double GetSlope() const;
    void SetSlope(double run);

    /// Not a slope: that ends where it meets the ground.
    static bool TakesHeightsOfTerrain();
    // Names; empty for none. The terrain job may have no such terrain any more: then nothing is used.
    StringC GetTerrain() const;
    void UseTerrain(const StringC& name);
    StringC GetSecondTerrain() const;
    void UseSecondTerrain(const StringC& name);

protected:
    void StoreTask(WP::DbRoadTaskAccessorC* record) override;
    void LoadTask(WP::DbRoadTaskAccessorC* record) override;
    void LoadSetoutData(WP::DbRoadTaskAccessorC* record) const override;

private:
    /// Of the terrain model with this name, or -1.
    int FindTerrain(const StringC& name) const;
};

}  // namespace RDT
