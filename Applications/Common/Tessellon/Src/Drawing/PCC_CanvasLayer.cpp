/*
 * Keeps the ids of a layer's map items and hands them out again in the order of drawing. m_Index
 * counts the items used, so the current one sits at m_Index - 1.
 */
#include "PCC_CanvasLayer.h"

#include "API_Assert.h"
#include "GSV_AppDataManager.h"

namespace PCC {

int CanvasLayer::NextItemId()
{
    ++m_Index;
    return CurrentItemId();
}

int CanvasLayer::CurrentItemId() const
{
    return m_Index > 0 && m_Index <= m_Ids.size() ? m_Ids[m_Index - 1] : -1;
}

void CanvasLayer::SetCurrentItemId(int id)
{
    VERIFY(id > 0);
    if (m_Index > 0 && m_Index <= m_Ids.size()) {
        m_Ids[m_Index - 1] = id;
    } else {
        m_Ids.push_back(id);
    }
}

void CanvasLayer::RemoveUnusedItems()
{
    // With five ids and m_Index 3, the last two go.
    for (; m_Ids.size() > m_Index; m_Ids.pop_back()) {
        VERIFY(m_dm->RemoveAppData(m_Ids.back()));
    }
}

void CanvasLayer::Clear()
{
    m_Index = 0;
    RemoveUnusedItems();
}

void CanvasLayer::ForgetItems()
{
    m_Ids.clear();
    m_Index = 0;
}

}  // namespace PCC
