#pragma once

#include "GUI_Model.h"
#include "RCL_Collection.h"
#include "RCL_Layer.h"

#include <vector>

namespace WP {

/// A line of the layer as it is, and as the user wants it.
struct StringlineItemC {
    unsigned m_uId = 0;
    StringC m_strName;
    bool m_bWasIncluded = true;
    bool m_bIncluded = true;
    // Undefined on a line without chainages.
    RCL::DoubleC m_oldStart;
    RCL::DoubleC m_start;
};

/// Changes to a layer of a road job: its axis, the lines that belong to it, where chainages start. Nothing reaches the
/// job before Store.
class EditDataModelC : public GUI::ModelC {
public:
    using LayersT = RCL::CollectionC<GMP::RefCountPtrC<RCL::LayerC>>;

    /// @param layers all of the job: a shifted line is shifted for each of them
    EditDataModelC(ODM::DbDatabaseC* job, const LayersT& layers, const GMP::RefCountPtrC<RCL::LayerC>& layer);

    ODM::DbDatabaseC* GetDatabase() const { return m_pJob; }
    const GMP::RefCountPtrC<RCL::LayerC>& GetLayer() const { return m_layer; }
    const std::vector<StringlineItemC>& GetStringlines() const { return m_items; }

    // False for a place or a line that is not there.
    bool UpdateStringlineInEx(unsigned index, bool included);
    bool SetIncludedById(unsigned id, bool included);
    void SetAllIncluded(bool included);
    /// The line that offsets and chainages count from; 0 for none.
    unsigned GetCentrelineId() const { return m_uCentreline; }
    bool SetCentreline(unsigned index);

    /// The line that the chainages of the layer count on; null when there is none.
    GMP::RefCountPtrC<RCL::StringlineC> GetChainageStringline() const
    {
        return m_layer->GetStringlineById(m_uChainageLine);
    }
    RCL::DoubleC GetStartChainage() const;
    void SetStartChainage(const RCL::DoubleC& start);
    /// Back to the chainage of the design.
    void ResetStartChainage();

    /// All changes, or none; then the user has been told why.
    bool Store();

private:
    StringlineItemC* FindItem(unsigned id);
    bool StoreFlags(StringC& failed) const;
    bool StoreShift(const StringlineItemC& item, double shift) const;
    void ShiftInMemory(const StringlineItemC& item, const RCL::DoubleC& shift);
    void ChangeLayer();

    ODM::DbDatabaseC* m_pJob;
    const LayersT& m_layers;
    GMP::RefCountPtrC<RCL::LayerC> m_layer;
    std::vector<StringlineItemC> m_items;
    unsigned m_uCentreline;
    unsigned m_uChainageLine;
};

}  // namespace WP
