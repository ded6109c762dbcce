#pragma once

#include "ODM_DbJob.h"
#include "WP_SelectScopeController.h"

#include "ABL_AppSystemInfo.h"

namespace WP {

class ViewEditDataDialogC;
class ViewEditDataModelC;

/// The way into a road design: the user chooses a layer and a chainage, and looks at the data or changes them.
class ViewEditDataControllerC : public SelectScopeControllerC {
public:
    static constexpr int DLG_ViewEditData = 40;
    static constexpr int CTL_ID_CONFIGURATION = 2001;
    static constexpr int CTL_ID_EDIT_DATA = 2022;
    static constexpr int CTL_ID_VIEW_DATA = 2023;

    /// Of the active road job unless another one is named.
    explicit ViewEditDataControllerC(const wchar_t* jobName = nullptr,
                                     ODM::DbJobC::SubKindT subKind = ODM::DbJobC::SK_Road,
                                     ABL::AppSystemInfoC::eDevicesT device = ABL::AppSystemInfoC::eInternalMemory);

    void SetChainage(double chainage);   ///< grid
    bool SetLayer(const StringC& name);  ///< false when there is none of that name

    GMP::RefCountPtrC<RCL::StringlineC> GetChainageStringline() const override;
    void OnControllerActivated() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnSHF1Pressed() override;

protected:
    void OnChainageChecked(const RCL::ChainageC& chainage) override;

private:
    ViewEditDataModelC& GetData() const;
    ViewEditDataDialogC& GetPage() const;
    bool HasLayers() const;
    bool HasLines() const;
    void ViewData();
};

}  // namespace WP
