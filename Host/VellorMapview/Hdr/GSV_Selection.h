#pragma once

#include "API_Export.h"
#include "GLL_SelectionItem.h"
#include "GSV_ObjectType.h"
#include "OBS_Subject.h"

#include <functional>
#include <vector>

namespace GSV {

/// What is selected on a map, the oldest first. Only taps raise the event, after the selection has changed.
class VELLOR_EXPORT SelectionC {
public:
    using KindOfItemT = std::function<AppDataKindT(int itemId)>;

    explicit SelectionC(KindOfItemT kindOfItem);
    SelectionC(const SelectionC&) = delete;
    SelectionC& operator=(const SelectionC&) = delete;

    unsigned GetItemCount(bool = true) const { return static_cast<unsigned>(m_items.size()); }
    unsigned GetCount(ObjectTypeT type) const;
    unsigned GetCount(AppDataKindT kind) const;

    /// An empty item when there is none.
    GLL::SelectionItemC GetItem(unsigned index) const;
    GLL::SelectionItemC GetItem(ObjectTypeT type, unsigned index) const;
    GLL::SelectionItemC GetItem(AppDataKindT kind, unsigned index) const;

    /// Highlights an object, also one that cannot be tapped or is not drawn. The id of a point id stands for its first
    /// technical point.
    void Select(const ObjectKeyC& object);
    void Deselect(const ObjectKeyC& object);
    bool IsSelected(const ObjectKeyC& object) const;
    void Clear();
    void Clear(ObjectTypeT type);

    /// Off: each tap or Select replaces everything. On: they add, and a tap on a selected object takes it out.
    bool GetMultiSelectionMode() const { return m_bSeveral; }
    void SetMultiSelectionMode(bool several) { m_bSeveral = several; }

    /// What taps can take; all types until set.
    void SetSelectableTypes(const ObjectTypeSetC& types);
    bool IsSelectable(ObjectTypeT type) const;

    /// (id, type) of the tapped object.
    OBS::SubjectC* GetSubject() { return &m_subject; }

    /// As the user does. Nothing of this object is used after the notification, which may end it.
    void Tap(const ObjectKeyC& object);

    /// The object has gone from the map: no event.
    void Forget(const std::function<bool(const ObjectKeyC&)>& gone);
    /// Counts up with each change.
    unsigned GetRevision() const { return m_uRevision; }

private:
    GLL::SelectionItemC MakeItem(ObjectKeyC object) const;
    std::vector<GLL::SelectionItemC>::const_iterator Find(const ObjectKeyC& object) const;

    KindOfItemT m_kindOfItem;
    std::vector<GLL::SelectionItemC> m_items;
    std::vector<bool> m_selectable;  ///< by type; empty: all
    bool m_bSeveral = false;
    unsigned m_uRevision = 0;
    OBS::SubjectC m_subject;
};

}  // namespace GSV
