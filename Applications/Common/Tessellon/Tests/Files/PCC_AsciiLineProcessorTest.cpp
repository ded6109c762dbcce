/*
 * Checks how one line of a text file with points becomes three coordinates, depending on the file
 * type. The plain type takes the first three numbers between blanks or tabs, the other two expect
 * a name first and differ in the order of x and y. Each case gets its own processor, so nothing is
 * carried over from the line before.
 */
#include "PCC_AsciiLineProcessor.h"

#include "PCC_ReferenceSource.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

TEST(AsciiLineProcessor, ReadsPoints)
{
    struct CaseT {
        int m_fileType;
        const char* m_szLine;
        std::optional<PCC::Point> m_point;
    };
    // A comma can separate or mark decimals. Between semicolons or tabs "3000,000" is a number,
    // while in "P1,10,20,30" the commas separate. With blanks as separators a decimal comma is
    // refused. The name counts even if it looks like a number: "10 20 30 40" gives 20, 30, 40, and
    // "10 20 30" lacks a coordinate. An empty name or an empty field before the coordinates
    // refuses the line.
    const CaseT cases[] = {
        {PCC::RS_FromPts, "1.5 2.5 3.5", PCC::Point{1.5, 2.5, 3.5}},
        {PCC::RS_FromPts, "\t1.5\t 2.5   3.5 128 12 200 7", PCC::Point{1.5, 2.5, 3.5}},
        {PCC::RS_FromPts, "1e3 -.5 +5.", PCC::Point{1000, -0.5, 5}},
        {PCC::RS_FromPts, "512345.6789 5212345.1234 412.0005", PCC::Point{512345.6789, 5212345.1234, 412.0005}},
        {PCC::RS_FromPts, "1.5,2.5,3.5", std::nullopt},
        {PCC::RS_FromPts, "1.5 2.5", std::nullopt},
        {PCC::RS_FromPts, "x y z", std::nullopt},
        {PCC::RS_FromPts, "1 2 \xC3\xA4", std::nullopt},
        {PCC::RS_FromPts, "", std::nullopt},
        {PCC::RS_FromPtsXY, "P7,10.0;20.0 30.0", PCC::Point{10, 20, 30}},
        {PCC::RS_FromPtsXY, "  P7 10.0 20.0\t30.0  ", PCC::Point{10, 20, 30}},
        {PCC::RS_FromPtsXY, "K\xC3\xA4se , 10 ; 20 , 30 , code", PCC::Point{10, 20, 30}},
        {PCC::RS_FromPtsXY, "10 20 30 40", PCC::Point{20, 30, 40}},
        {PCC::RS_FromPtsXY, "P7,,10,20,30", std::nullopt},
        {PCC::RS_FromPtsXY, "10 20 30", std::nullopt},
        {PCC::RS_FromPtsXY, ",10,20,30", std::nullopt},
        {PCC::RS_FromPtsXY, "P1;3000,000;3001,250;100,125", PCC::Point{3000, 3001.25, 100.125}},
        {PCC::RS_FromPtsXY, "Point 1 ; 3000,5 ; 3001.25 ; -0,125 ; wall, left", PCC::Point{3000.5, 3001.25, -0.125}},
        {PCC::RS_FromPtsXY, "P1\t3000,000\t3001,250\t100,125\r", PCC::Point{3000, 3001.25, 100.125}},
        {PCC::RS_FromPtsXY, "Punkt 1;3000.125;3001.500;500.000", PCC::Point{3000.125, 3001.5, 500}},
        {PCC::RS_FromPtsXY, "P1 3000.125 3001.500 500.000 NAGEL 3,5", PCC::Point{3000.125, 3001.5, 500}},
        {PCC::RS_FromPtsXY, "P1 3000.125 3001.500 500.000 3,5", PCC::Point{3000.125, 3001.5, 500}},
        {PCC::RS_FromPtsXY, "P1 3000.125 3001.500 500,5", std::nullopt},
        {PCC::RS_FromPtsXY, "P1 3000,000 3001,250 100,125", std::nullopt},
        {PCC::RS_FromPtsXY, "P1;3,000.5;3,001.25;100.1", std::nullopt},
        {PCC::RS_FromPtsXY, "P1,10,20,30", PCC::Point{10, 20, 30}},
        {PCC::RS_FromPtsXY, "P1 10,20,30;wall", PCC::Point{10, 20, 30}},
        {PCC::RS_FromPtsXY, "Corner 3,1040.000,1000.000,100.000", PCC::Point{1040, 1000, 100}},
        {PCC::RS_FromPtsXY, "Corner A3, 1040, 1000, 100, wall", PCC::Point{1040, 1000, 100}},
        {PCC::RS_FromPtsXY, "P1 10 20 30 like 1,2,3,4", PCC::Point{10, 20, 30}},
        {PCC::RS_FromPtsYX, "P7 10 20 30", PCC::Point{20, 10, 30}},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szLine);
        const auto processor = PCC::AsciiLineProcessor::Create(c.m_fileType);
        ASSERT_EQ(processor->ParseLine(c.m_szLine), c.m_point.has_value());
        // A refused line must leave all three unset, even if its first numbers were readable as in
        // "1 2 \xC3\xA4". The comparison is exact, so parsing has to give the same double as the
        // literal.
        const PCC::Point expected = c.m_point.value_or(PCC::Point{PCC::NOT_SET, PCC::NOT_SET, PCC::NOT_SET});
        EXPECT_EQ(processor->m_X, expected.x);
        EXPECT_EQ(processor->m_Y, expected.y);
        EXPECT_EQ(processor->m_Z, expected.z);
    }
}

}  // namespace
