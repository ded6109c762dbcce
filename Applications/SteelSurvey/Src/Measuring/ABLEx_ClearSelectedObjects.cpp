/*
 * Runs the clearing command of the base class and, only if that succeeds, notifies the observers
 * of the selection; Tell returns true so that it can end the condition.
 */
#include "ABLEx_ClearSelectedObjects.h"

#include "GSV_Selection.h"

namespace ABLEx {
namespace {

bool Tell(GSV::SelectionC* selection)
{
    selection->GetSubject()->Notify(0, SELECTION_CLEARED);
    return true;
}

}  // namespace

bool ClearSelectedObjectCommand::Execute()
{
    return ClearSelectedObjectCommandC::Execute() && Tell(GetSelection());
}

bool ClearSelectedObjectsCommand::Execute()
{
    return ClearSelectedObjectsCommandC::Execute() && Tell(GetSelection());
}

}  // namespace ABLEx
