/*
 * Probes exclusion zones at places close to both sides of their edges. The first tests take single
 * shapes, then rings moved outwards or inwards by a buffer. Further tests compare containment in a
 * buffered zone with the outline drawn for it, and the last one looks places up in a set where
 * inner zones cut holes into parents. Places exactly on an edge count as outside.
 */
#include "GMP_Point3D.h"
#include "QKP_BufferOutline.h"
#include "QKP_ZoneSet.h"

#include <gtest/gtest.h>

using namespace QKP;

namespace {

const RingT SQUARE{{0, 0}, {10, 0}, {10, 10}, {0, 10}};  // anticlockwise
// Corners at the heights 0 and 100 let a test place lie level with a corner, where a count of
// crossed sides can easily take one corner twice or not at all.
const RingT DIAMOND{{0, 100}, {100, 0}, {0, -100}, {-100, 0}};

TEST(Zones, KnowWhatTheyContain)
{
    // With radius 5, (104, 102) is 4.47 from the centre and inside, (105, 100) is exactly 5 away
    // and outside, and (104, 104) is 5.66 away although the circle's box reaches to 105.
    const CircleZoneC circle({100, 100}, 5);
    // 20 m wide, turned by 45 degrees.
    const RectangleZoneC rectangle({VertexT{0, 0}, {30, 30}, {20, 40}, {-10, 10}});
    const PolygonZoneC square(SQUARE), diamond(DIAMOND), notch({{0, 0}, {10, 0}, {10, 10}, {5, 5}, {0, 10}});
    const InnerPolygonZoneC outline(SQUARE);
    const struct {
        const char* m_szName;
        const ExclusionZoneC& m_zone;
        VertexT m_place;
        bool m_bInside;
    } cases[] = {
        {"in a circle", circle, {104, 102}, true},
        {"on its edge", circle, {105, 100}, false},
        {"in the corner of its box", circle, {104, 104}, false},
        {"in a rectangle", rectangle, {10, 20}, true},
        {"on its edge", rectangle, {15, 15}, false},
        {"in the corner of its box", rectangle, {29, 1}, false},
        {"level with two corners", diamond, {0, 0}, true},
        {"level with one corner, outside", diamond, {-150, 0}, false},
        {"above a corner", diamond, {0, 100.1}, false},
        {"in a notch", notch, {5, 8}, false},
        {"beside the notch", notch, {2, 5}, true},
        {"an outline is only to be seen", outline, {5, 5}, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        EXPECT_EQ(c.m_zone.Contains(c.m_place), c.m_bInside);
    }
}

TEST(Zones, GrowByTheirBufferWhicheverWayTheyRun)
{
    RingT clockwise(SQUARE.rbegin(), SQUARE.rend());
    RingT withPointOnSide = SQUARE;
    // The extra point splits one side into two parallel ones, whose moved lines have no single
    // crossing.
    withPointOnSide.insert(withPointOnSide.begin() + 1, {4, 0});
    RingT farAway = SQUARE;
    for (VertexT& corner : farAway) {
        // Products of such coordinates reach about 3e12, where neighbouring doubles are some
        // 0.0005 apart, so lost digits would show here.
        corner = {corner.m_dX + 600000, corner.m_dY + 5200000};
    }
    for (const RingT& ring : {SQUARE, clockwise, withPointOnSide, farAway}) {
        const VertexT origin = ring[0].m_dX < 1000 ? VertexT{0, 0} : VertexT{600000, 5200000};
        // A missing ring counts as outside. The true expectations for the same buffer keep the
        // false ones from passing for that reason alone.
        const auto isInside = [&](double buffer, double x, double y) {
            const auto moved = OffsetPolygon(ring, buffer);
            return moved && IsPointInPolygon({origin.m_dX + x, origin.m_dY + y}, *moved);
        };
        // This place is 4.1 from the corner (0, 0), beyond the buffer of 3, yet inside:
        // OffsetPolygon keeps corners sharp, unlike the zones in the next test.
        EXPECT_TRUE(isInside(3, -2.9, -2.9));
        EXPECT_TRUE(isInside(3, 12.9, 5));
        EXPECT_FALSE(isInside(3, 13.1, 5));
        EXPECT_FALSE(isInside(-3, 2.9, 5));
        EXPECT_TRUE(isInside(-3, 3.1, 5));
    }
    EXPECT_FALSE(OffsetPolygon({{0, 0}, {10, 0}, {20, 0}}, 5)) << "no area";
}

TEST(Zones, EveryPlaceNearerThanTheBufferIsInside)
{
    // An inlet 50 m wide and 150 m deep, cut into the north side.
    const RingT wood{{0, 0}, {0, 200}, {100, 200}, {100, 50}, {150, 50}, {150, 200}, {250, 200}, {250, 0}};
    const RingT reversed(wood.rbegin(), wood.rend());
    // The inlet runs from x = 100 to 150, so its middle is 25 from both arms: inside with a buffer
    // of 50, outside with 20. Corners are round here: (-35, -35) is 49.5 from the corner and
    // inside, (-36, -36) is 50.9 away and outside.
    const struct {
        const char* m_szName;
        double m_dBuffer;
        VertexT m_place;
        bool m_bInside;
    } cases[] = {
        {"between the arms", 50, {125, 150}, true},   {"at the end of the inlet", 50, {125, 60}, true},
        {"at its mouth", 50, {125, 240}, true},       {"in a wide inlet", 20, {125, 150}, false},
        {"near one arm of it", 20, {119, 150}, true}, {"in the wood", 20, {50, 100}, true},
        {"beside it", 50, {-49.9, 100}, true},        {"beyond the buffer", 50, {-50.1, 100}, false},
        {"off a corner", 50, {-35, -35}, true},       {"further off a corner", 50, {-36, -36}, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        for (const RingT& ring : {wood, reversed}) {
            const BufferedZoneC zone(ring, c.m_dBuffer);
            EXPECT_EQ(zone.Contains(c.m_place), c.m_bInside);
            bool isFound = false;
            zone.GetExtent().Contains(GMP::Point3DC(c.m_place.m_dX, c.m_place.m_dY, 0), isFound);
            // The extent may be larger than the zone, but must not miss a place that the zone
            // contains.
            EXPECT_TRUE(isFound || !c.m_bInside);
        }
    }
}

TEST(Zones, TheMapShowsWhereABufferEnds)
{
    // A narrow notch; its moved sides would meet far above the wood.
    const RingT wood{{600000, 5200000}, {600000, 5200100}, {600095, 5200100}, {600100, 5200010},
                     {600105, 5200100}, {600200, 5200100}, {600200, 5200000}};
    const RingT outline = FindBufferOutline(wood, 50);
    // Half a metre either way leaves room for arcs drawn as straight pieces.
    const BufferedZoneC zone(wood, 50), nearly(wood, 49.5), over(wood, 50.5);
    for (const VertexT& corner : outline) {
        EXPECT_TRUE(over.Contains(corner) && !nearly.Contains(corner)) << corner.m_dX << " " << corner.m_dY;
    }
    // Above the notch, 5200149 is 49.3 from the nearest corners and 5200151 is 51.2. The moved
    // sides would meet near 5200911, so an outline with that spike would wrongly take in 5200400.
    for (const double north : {5200149.0, 5200151.0, 5200400.0}) {
        const VertexT place{600100, north};
        EXPECT_EQ(zone.Contains(place), north < 5200150) << north;
        EXPECT_EQ(IsPointInPolygon(place, outline), north < 5200150) << north;
    }
}

std::shared_ptr<ExclusionZoneC> MakeSquare(double from, double to, ExclusionZoneC::RoleT role)
{
    // Both axes share the same range, so one number p stands for the place (p, p).
    auto zone = std::make_shared<PolygonZoneC>(RingT{{from, from}, {to, from}, {to, to}, {from, to}});
    zone->m_eRole = role;
    return zone;
}

TEST(ZoneSet, HolesAreOutside)
{
    using ZoneT = ExclusionZoneC;
    ZoneSetC zones;
    zones.Add(MakeSquare(0, 100, ZoneT::ZR_Parent));    // 0
    zones.Add(MakeSquare(10, 20, ZoneT::ZR_Inner));     // 1
    zones.Add(MakeSquare(30, 40, ZoneT::ZR_Inner));     // 2
    zones.Add(MakeSquare(12, 50, ZoneT::ZR_Ordinary));  // 3
    zones.Add(MakeSquare(90, 200, ZoneT::ZR_Parent));   // 4
    zones.Add(MakeSquare(150, 160, ZoneT::ZR_Inner));   // 5
    zones.Add(MakeSquare(300, 400, ZoneT::ZR_Parent));  // 6
    zones.Add(MakeSquare(390, 399, ZoneT::ZR_Inner));   // 7
    zones.Add(MakeSquare(400, 500, ZoneT::ZR_Parent));  // 8
    zones.Add(MakeSquare(380, 490, ZoneT::ZR_Inner));   // 9, drawn carelessly: reaches into the neighbour
    // Place 15 lies in hole 1 of zone 0, which leaves the ordinary zone 3. Place 385 lies in 6 and
    // in 9, but 9 cuts its own parent 8 and not the neighbour, so 6 stays. Inner zones are not
    // reported themselves.
    const struct {
        double m_dPlace;
        std::vector<int> m_inside;
    } cases[] = {{5, {0}},  {11, {}},  {15, {3}},  {25, {0, 3}}, {35, {3}}, {95, {0, 4}},
                 {155, {}}, {250, {}}, {385, {6}}, {395, {}},    {405, {}}, {495, {8}}};
    for (const auto& c : cases) {
        EXPECT_EQ(zones.FindInside({c.m_dPlace, c.m_dPlace}), c.m_inside) << c.m_dPlace;
    }
}

}  // namespace
