/*
 * Binds an application type to its id and tester, so that asking and starting both work under the
 * same number.
 */
#pragma once

#include "ABL_AppLoadSyncHandler.h"
#include "ABL_RunApplication.h"
#include "UTL_Command.h"

namespace ABL {

/// Starts an application as its Start function does.
template <class ApplicationT, int ID, class TesterT>
class ApplicationCommandC : public UTL::CommandI, public AppLoadSyncHandlerC {
public:
    // When MayLoad refuses, neither object is allocated.
    bool Execute() override { return MayLoad(ID) && RunApplication(new ApplicationT, new TesterT, ID, 0, 0) != 0; }

    bool CanExecute() const override
    {
        TesterT tester;
        tester.SetId(ID);
        return tester.CanExecute();
    }

    TesterT* CreateTester() const override
    {
        // The command keeps no pointer to it; each call allocates another.
        auto* tester = new TesterT;
        tester->SetId(ID);
        return tester;
    }
};

}  // namespace ABL
