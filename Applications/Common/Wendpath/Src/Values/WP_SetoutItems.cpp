/*
 * Keeps the values of a setout block in a table that is built from ranges of ids, each with a
 * starting value and a reset rule. Names of tasks are not stored but asked from the active task.
 */
#include "WP_SetoutItems.h"

#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"

namespace WP {

// All six ids give the name of whichever task is active; without one the answer is false.
bool SetoutDataI::GetStr(int id, StringC& value) const
{
    switch (id) {
        case MVI_NamTskDtm:
        case MVI_NamTskCrn:
        case MVI_NamTskLay:
        case MVI_NamTskSlp:
        case MVI_NamTskStl:
        case MVI_NamTskXsl:
            break;
        default:
            return false;
    }
    const ObjectWizardModelC* task = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    if (task == nullptr) {
        return false;
    }
    value = task->GetTaskName();
    return true;
}

// Both ends of a range belong to it, so a new id placed between them joins the block.
SetoutItemsC::SetoutItemsC(int type, std::initializer_list<ItemsT> items) : m_iType(type)
{
    for (const ItemsT& range : items) {
        for (int id = range.m_iFirst; id <= range.m_iLast; ++id) {
            m_items.push_back({range.m_initial, range.m_initial, range.m_eReset});
            // Places count from 1 and fit in one byte: item 255 is the last that can be found, as
            // 256 would become 0.
            m_places[static_cast<unsigned>(id)] = static_cast<unsigned char>(m_items.size());
        }
    }
}

bool SetoutItemsC::InitValue(int id)
{
    auto* item = const_cast<ItemT*>(Find(id));
    if (item == nullptr || item->m_eReset == RS_Never) {
        return false;
    }
    item->m_value = item->m_initial;
    return true;
}

// Items marked RS_Singly or RS_Never keep their values here.
void SetoutItemsC::Init()
{
    for (ItemT& item : m_items) {
        if (item.m_eReset == RS_Always) {
            item.m_value = item.m_initial;
        }
    }
}

}  // namespace WP
