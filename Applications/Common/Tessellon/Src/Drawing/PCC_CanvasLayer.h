#pragma once

#include "API_String.h"

#include <vector>

namespace GSV {
class AppDataManagerC;
}

namespace PCC {

/// Map items that are drawn again and again, each time in place of those before. To redraw: set m_Index to 0, draw,
/// then RemoveUnusedItems.
class CanvasLayer {
public:
    /// The map keeps the manager. A pickable layer answers taps.
    CanvasLayer(GSV::AppDataManagerC* items, StringC name, bool isPickable)
        : m_dm(items), m_Name(std::move(name)), m_Pickable(isPickable)
    {
    }

    GSV::AppDataManagerC* GetDM() const { return m_dm; }
    const StringC& GetName() const { return m_Name; }
    bool IsPickable() const { return m_Pickable; }
    const std::vector<int>& GetItemIds() const { return m_Ids; }  ///< in the order of drawing

    /// The item to draw next; -1 when a new one is needed, which SetCurrentItemId takes.
    int NextItemId();
    /// The item drawn last, -1 for none.
    int CurrentItemId() const;
    void SetCurrentItemId(int id);

    void RemoveUnusedItems();
    void Clear();        ///< takes all items off the map
    void ForgetItems();  ///< after the map has dropped them

    unsigned m_Index = 0;  ///< number of items that the redraw has used so far

private:
    GSV::AppDataManagerC* m_dm;
    StringC m_Name;
    bool m_Pickable;
    std::vector<int> m_Ids;
};

}  // namespace PCC
