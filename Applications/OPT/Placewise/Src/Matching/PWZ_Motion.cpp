/*
 * Fits a levelled motion, a turn about the vertical with a shift and if asked a scale, to weighted
 * point pairs, and applies it to single points. Fit works in plan about the weighted centres of
 * both sides and takes the height shift apart from that, so Apply can move points even where no
 * height is known.
 */
#include "PWZ_Motion.h"

#include <cmath>

namespace PWZ {

MotionC MotionC::Fit(const std::vector<PointPairT>& pairs, bool withScale)
{
    double weights = 0.0, sourceX = 0.0, sourceY = 0.0, targetX = 0.0, targetY = 0.0;
    double heightWeights = 0.0, rise = 0.0;
    for (const PointPairT& pair : pairs) {
        weights += pair.m_dWeight;
        sourceX += pair.m_dWeight * pair.m_source.GetX();
        sourceY += pair.m_dWeight * pair.m_source.GetY();
        targetX += pair.m_dWeight * pair.m_target.GetX();
        targetY += pair.m_dWeight * pair.m_target.GetY();
        if (pair.m_source.Is3D() && pair.m_target.Is3D()) {
            heightWeights += pair.m_dWeight;
            rise += pair.m_dWeight * (pair.m_target.GetZ() - pair.m_source.GetZ());
        }
    }
    // The weights must not add up to zero, as they would for an empty list.
    sourceX /= weights, sourceY /= weights, targetX /= weights, targetY /= weights;

    double along = 0.0, across = 0.0, spread = 0.0;
    for (const PointPairT& pair : pairs) {
        const double x = pair.m_source.GetX() - sourceX;
        const double y = pair.m_source.GetY() - sourceY;
        const double u = pair.m_target.GetX() - targetX;
        const double v = pair.m_target.GetY() - targetY;
        along += pair.m_dWeight * (x * u + y * v);
        across += pair.m_dWeight * (x * v - y * u);
        spread += pair.m_dWeight * (x * x + y * y);
    }
    const double length = std::hypot(along, across);
    MotionC motion;
    // Zero when all sources coincide: the turn then stays at none, and spread, also zero, is never
    // divided by.
    if (length > 0.0) {
        // Sources (0,0), (1,0) on targets (0,0), (0,2) give along 0, across 1 and spread 0.5, so
        // scale 2, cosine 0 and sine 2.
        const double scale = withScale ? length / spread : 1.0;
        motion.m_dCosine = scale * along / length;
        motion.m_dSine = scale * across / length;
    }
    motion.m_dX = targetX - motion.m_dCosine * sourceX + motion.m_dSine * sourceY;
    motion.m_dY = targetY - motion.m_dSine * sourceX - motion.m_dCosine * sourceY;
    motion.m_dZ = heightWeights > 0.0 ? rise / heightWeights : GMP::UNDEFINED;
    return motion;
}

PointC MotionC::Apply(const PointC& point) const
{
    // The scale acts in plan alone. An undefined height of the point or of the motion makes the
    // sum undefined.
    return {m_dCosine * point.GetX() - m_dSine * point.GetY() + m_dX,
            m_dSine * point.GetX() + m_dCosine * point.GetY() + m_dY, point.GetZ() + m_dZ};
}

}  // namespace PWZ
