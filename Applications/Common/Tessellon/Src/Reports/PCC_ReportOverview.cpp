// What readers of a report see first: by which settings, in which colours, and where it deviates most.

#include "API_Assert.h"
#include "IO_XmlStreamWriter.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_ColorScale.h"
#include "PCC_Deviations.h"
#include "PCC_PointCloud.h"
#include "PCC_Report.h"

#include <algorithm>
#include <cmath>

namespace PCC {

/// Those that the statistics count. False when the user has cancelled.
bool Report::CollectDeviations(std::vector<DeviationT>& deviations)
{
    // Progress goes out in whole blocks: Advance is first called at index 2047, then at 4095, and
    // points after the last full block are not reported here. A refusal from it ends the
    // collection with the list unsorted, so callers must not use the list after false.
    constexpr unsigned pointsPerReport = 2048;
    const AppModel& model = GetAppModel();
    for (const PointCloudI* cloud : {model.GetComparedCloud(), model.GetSurveyCloud()}) {
        // A missing cloud counts as one without points. A cloud is also passed over unless it
        // holds exactly one distance per point, because the loop uses the same index for the point
        // and for its distance.
        const unsigned count = cloud != nullptr ? cloud->GetPointCount() : 0;
        if (count == 0 || cloud->GetScalarCount(ProjectionData::S_Distance) != count) {
            continue;
        }
        deviations.reserve(deviations.size() + count);
        for (unsigned i = 0; i < count; ++i) {
            const double distance = cloud->GetScalar(ProjectionData::S_Distance, i);
            if (IsInWindow(distance)) {
                // The cloud and the index travel with the distance, since after sorting the place
                // in the list no longer tells which point it was. WriteDeviationMap needs both to
                // look up the projection.
                deviations.push_back({distance, cloud->GetPoint(i), cloud, i});
            }
            if (i % pointsPerReport == pointsPerReport - 1 && !Advance(pointsPerReport)) {
                return false;
            }
        }
    }
    // WriteDeviationMap relies on this order: it takes the first entry as the largest deviation.
    SortLargestFirst(deviations);
    return true;
}

void Report::WriteSettings()
{
    const AppConfigModel& settings = *GetAppModel().GetConfigModel();
    m_pWriter->StartElement("Settings")
        .WriteAttribute("deviationMin", settings.GetCalcMinDist())
        .WriteAttribute("deviationMax", settings.GetCalcMaxDist())
        .WriteAttribute("signInverted", settings.GetInvertProjectionSign());
    // The colour scale opens an element of its own, so the attributes of Settings have to be
    // written before it.
    WriteColorScale(*settings.m_ColorScale);
    m_pWriter->EndElement();
}

void Report::WriteColorScale(const ColorScale& scale)
{
    constexpr int steps = 48;
    constexpr int decimals = 4;
    m_pWriter->StartElement("ColorScale")
        .WriteAttribute("name", scale.m_strName.c_str())
        .WriteAttribute("low", scale.m_dMinimum, decimals)
        .WriteAttribute("high", scale.m_dMinimum + scale.m_dRange, decimals);
    for (int i = 0; i < steps; ++i) {
        // Each colour is taken from the middle of its step, so that neither end of the scale is
        // sampled. With a minimum of -0.024 and a range of 0.048 a step is 0.001 wide, the first
        // value is -0.0235 and the last 0.0235.
        const double value = scale.m_dMinimum + scale.m_dRange * (i + 0.5) / steps;
        m_pWriter->StartElement("Color").WriteAttribute("rgb", ColorToRgbText(scale.GetColor(value)).c_str());
        m_pWriter->EndElement();
    }
    m_pWriter->EndElement();
}

void Report::WriteDeviationMap()
{
    constexpr std::size_t mostPeaks = 15;
    constexpr double placesAcross = 25.0;
    constexpr double leastShare = 0.1;

    std::vector<DeviationT> deviations;
    // Cancelled or without deviations, no element is begun, so none stays open. The check also
    // guards the call of front() below, which needs at least one entry.
    if (!CollectDeviations(deviations) || deviations.empty()) {
        return;
    }
    const ColorScale& scale = *GetAppModel().GetConfigModel()->m_ColorScale;
    const DeviationPicture picture(deviations, scale);
    m_pWriter->StartElement("DeviationMap")
        .WriteAttribute("seenFrom", picture.GetViewpoint().c_str())
        .WriteAttribute("width", picture.GetWidth(), 3)
        .WriteAttribute("height", picture.GetHeight(), 3)
        .WriteAttribute("png", ToBase64(picture.GetPng()).c_str());
    // A point measured through a window lies far beyond the colours, and doesn't tell what noise is.
    const double coloured = std::max(std::abs(scale.m_dMinimum), std::abs(scale.m_dMinimum + scale.m_dRange));
    // A tenth of the largest deviation, but at most a tenth of the farther end of the scale. With
    // colours from -0.02 to 0.03 and a largest deviation of 5.0 the limit is 0.003; without the
    // cap it would be 0.5, and real peaks of a few hundredths would be dropped.
    const double noise = leastShare * std::min(std::abs(deviations.front().m_dDistance), coloured);
    // The spacing asked of FindPeaks grows with the picture: 30 wide and 40 high gives a diagonal
    // of 50, and so 2.0.
    const double apart = std::hypot(picture.GetWidth(), picture.GetHeight()) / placesAcross;
    for (const std::size_t peak : FindPeaks(deviations, apart, mostPeaks)) {
        const DeviationT& deviation = deviations[peak];
        // Leaving the loop, and not just skipping this peak, is right only as long as FindPeaks
        // returns the larger deviations first.
        if (std::abs(deviation.m_dDistance) < noise) {
            break;
        }
        const DeviationPicture::PlaceT place = picture.GetPlace(deviation.m_point);
        const ProjectionData projection =
            GetProjection(*GetAppModel().GetReference(), *deviation.m_pCloud, deviation.m_uIndex);
        m_pWriter->StartElement("Peak")
            .WriteAttribute("mapX", place.m_dRight, 3)
            .WriteAttribute("mapY", place.m_dDown, 3);
        WriteMeasuredPoint(*deviation.m_pCloud, deviation.m_uIndex);
        // Points from the design to the measured point. When the two practically coincide there is
        // no direction to name, and the side is left out.
        const Point fromDesign = deviation.m_point.Subtract(projection.GetProjectedPoint());
        if (std::abs(fromDesign.x) + std::abs(fromDesign.y) + std::abs(fromDesign.z) > 1e-6) {
            m_pWriter->WriteAttribute("side", GetDirectionName(fromDesign).c_str());
        }
        WriteProjection(projection);
        m_pWriter->EndElement();
    }
    m_pWriter->EndElement();
}

}  // namespace PCC
