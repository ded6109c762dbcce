/*
 * Sounds a repeating beep that quickens as the measured position nears the point to stake.
 * HandleBeepNearPoint reads whether the beep is wanted, IsNearPoint turns the distance into a
 * percentage, and BeepNearPoint turns that into an interval and starts, changes or stops the
 * sound. The interval now playing is kept in the controller's data, so calls that change little
 * leave the sound alone.
 */
#include "API_Assert.h"
#include "GUI_PlayRepeating.h"
#include "WP_BaseMeasController.h"
#include "WP_BaseMeasControllerData.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadConfigModel.h"
#include "WP_ScaleFactor.h"
#include "WP_SetoutModel.h"

#include <cmath>

namespace WP {

namespace {

constexpr const char* BEEP = "Reverse_Beep";

RCL::DoubleC GetDistanceToPoint(const SetoutModelC& model, short type)
{
    // The one kind that needs no coordinates. The sign is dropped, so both directions count alike.
    if (type == BEEPDISTANCE_1D) {
        return model.GetDouble(MVI_BulVt).Abs();
    }
    const RCL::DoubleC plan = std::hypot((model.GetDouble(MVI_ActEst) - model.GetDouble(MVI_DefEst)).GetDbl(),
                                         (model.GetDouble(MVI_ActNor) - model.GetDouble(MVI_DefNor)).GetDbl());
    switch (type) {
        case BEEPDISTANCE_2D:
            return plan;
        case BEEPDISTANCE_3D:
            return std::hypot(plan.GetDbl(), (model.GetDouble(MVI_ActHgt) - model.GetDouble(MVI_DefHgt)).GetDbl());
        default:
            return {};
    }
}

}  // namespace

/// @param percent 0 where the beep begins, 100 at the point
bool BaseMeasControllerC::IsNearPoint(unsigned short& percent) const
{
    percent = 0;
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const RoadConfigModelC* const settings = configs.GetActiveRoadConfigModel();
    const SetoutModelC* const model = configs.GetActiveSetoutModel();
    if (!VERIFY(settings != nullptr && model != nullptr)) {
        return false;
    }
    short type = BEEPDISTANCE_2D;
    double begin = 0.5;
    // Missing while the user types another value into the settings.
    settings->GetItemVal(RoadConfigModelC::MI_nBeepFasterDistType, type);
    settings->GetItemVal(RoadConfigModelC::MI_dBeepStartDistance, begin);
    // Plan and 3D distances come from coordinates, so their start is scaled from ground to grid;
    // the 1D start is compared as it was set.
    const RCL::DoubleC start =
        type == BEEPDISTANCE_1D ? RCL::DoubleC(std::abs(begin)) : GroundDistToGrid(std::abs(begin));
    const RCL::DoubleC distance = GetDistanceToPoint(*model, type);
    // A distance is not negative, so a start of 0 never gets past this and the division below has
    // a positive divisor.
    if (!(distance < start)) {
        return false;
    }
    // Cut to a whole number: a start of 0.5 and a distance of 0.125 give 75.
    percent = static_cast<unsigned short>((1.0 - distance.GetDbl() / start.GetDbl()) * 100.0);
    return true;
}

/// @param restart also when the interval is almost the same
void BaseMeasControllerC::HandleBeepNearPoint(bool restart)
{
    const RoadConfigModelC* const settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    if (!VERIFY(settings != nullptr)) {
        return;
    }
    bool isOn = false;
    VERIFY(settings->GetItemVal(RoadConfigModelC::MI_bBeepFaster, isOn));
    unsigned short percent = 0;
    const bool isNear = isOn && IsNearPoint(percent);
    // Marked silent, the beep is started again even at an equal interval. Not done when far:
    // BeepNearPoint would take the sound as stopped already and leave it playing.
    if (isNear && restart) {
        m_pData->m_iBeepInterval = BaseMeasControllerDataC::SILENT;
    }
    BeepNearPoint(isNear, percent);
}

void BaseMeasControllerC::BeepNearPoint(bool near, unsigned short percent)
{
    EnableMeasBeep(!near);
    int& running = m_pData->m_iBeepInterval;
    const bool isSilent = running == BaseMeasControllerDataC::SILENT;
    if (!near) {
        if (!isSilent) {
            running = BaseMeasControllerDataC::SILENT;
            GUI::PlayRepeating(BEEP, running);
        }
        return;
    }
    constexpr int audible = 10;
    // 1000 at 0 percent, 357 at 75, about 143 at 100.
    const int interval = static_cast<int>(1000.0 - 8.57 * percent);
    // One percent moves the interval by 8 or 9, which is let pass. The comparison is with the
    // interval last played, so small steps add up until the sound is restarted.
    if (isSilent || std::abs(running - interval) > audible) {
        running = interval;
        GUI::PlayRepeating(BEEP, interval);
    }
}

}  // namespace WP
