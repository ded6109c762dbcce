/*
 * Declares the model and the menu controller for horizontal jumps. The controller creates the
 * model and hands it to its base, and both meet in the shared set-ups: the controller writes the
 * foul line there, the model computes from it.
 */
#pragma once

#include "ATH_MenuController.h"

namespace ATH {

/// Jumps from a take-off line.
class HzJumpsModelC : public AppModelC {
public:
    HzJumpsModelC() : AppModelC(AE_HorizontalJumps) {}

    double ComputeMark(const GMP::Point3DC& landing) override;
    bool WriteSetupToLog(int kind) const override;
};

class HzJumpsControllerC : public MenuControllerC {
public:
    enum MenuItemT { MI_MeasFoulLine = 1, MI_MeasJumps = 2 };
    enum ControllerIdT { CID_FaulLineCtrl = 1, CID_MeasCtrl = 2 };

    HzJumpsControllerC() : MenuControllerC(new HzJumpsModelC) {}

    void OnActiveControllerClosed(int id, int exitCode) override;

protected:
    std::vector<ItemT> GetItems() const override;
    int GetResumeQuestion() const override { return M_ATH_RESUM_HZJUMPS; }
    // Reads the shared set-ups, not the points just measured.
    bool IsSetUp() const override { return AppModelC::GetSetups().m_jumps.m_bDefined; }
    void OnMenuNotification(int item) override;

private:
    void TakeFoulLine();
};

}  // namespace ATH
