/*
 * Compares the exact bytes of exported and merged item files, without opening a dialog. The export
 * fixture stores points, keeps a matching list row for each and hands pointers to those rows to
 * ExportItems, which takes format and options from the model. The merge fixture writes small
 * source files, lets MergeC read them and returns either the merged text or the number of the
 * message with its first insert. Expected texts therefore show order, line breaks and replaced
 * letters directly.
 */
#include "TLY_Export.h"

#include "TLY_InventoryTest.h"
#include "TLY_ItemExport.h"
#include "TLY_Merge.h"
#include "TLY_PointList.h"

#include <deque>

namespace {

class InventoryExport : public InventoryTestC {
protected:
    InventoryExport() { m_pModel->m_bUseItemId = true; }

    // Stores the point in the job and adds the row that the list would show for it, so both sides
    // of an export agree.
    void Add(const StringC& pointId, const StringC& itemId, const StringC& code,
             const std::vector<ODM::DbVariantC>& values = {})
    {
        TLY::PointRowDataC& row = m_rows.emplace_back();
        row.m_refTP = StoreItem(pointId, itemId, code, values);
        row.m_strPointId = pointId;
        row.m_strItemId = itemId;
        // The row shows dashes for an empty code while the stored point keeps none. An id of
        // dashes is passed in by the tests themselves.
        row.m_strCode = code.IsEmpty() ? L"-----" : code;
    }

    // The format travels through the model and not as an argument. A failed export yields a word
    // that no expected text equals.
    std::string Export(int format) const
    {
        m_pModel->m_lExportSelection = format;
        std::vector<const TLY::PointRowDataC*> points;
        std::ranges::transform(m_rows, std::back_inserter(points), [](const auto& row) { return &row; });
        const auto file = TLY::ExportItems(*m_pModel, points, {}, {});
        return file ? file->m_bytes : "failed";
    }

    // A deque, as one test takes the first row away with pop_front.
    std::deque<TLY::PointRowDataC> m_rows;
};

TEST_F(InventoryExport, WritesInventoryData)
{
    EXPECT_EQ(Export(TLY::EF_InventoryData), "--TLY,1.0") << "no item, no line break";
    Add(L"1", L"A1", L"Pipe", {L"steel", L"", 1.5});
    Add(L"2", L"S1", L"Sign");
    Add(L"3", L"A2", L"Pipe", {L"", L"weld"});
    Add(L"4", L"-----", L"Pipe", {L"clay"});  // has no id
    Add(L"5", L"X1", L"");                    // has no code
    Add(L"6", L"A,3", L"Pipe", {L"clay", L"weld", 2.0, 7, L"a,b\nc"});
    m_pModel->m_strExportCompanyName = L"Bauer";
    // The Pipe items stand together although S1 was added between them. Empty values at the end of
    // a line are dropped, so A1 stops at 1.5, but those in between keep their comma. Commas in ids
    // and notes become semicolons and the line break a blank.
    EXPECT_EQ(Export(TLY::EF_InventoryData),
              "--TLY,1.0,Bauer\r\n--Pipe,Material,Joint,Depth,Count,Note\r\nA1,steel,,1.5\r\nA2,,weld\r\n"
              "A;3,clay,weld,2.0,7,a;b c\r\n--Sign\r\nS1\r\n");

    m_pModel->m_strFilterCode = L"Sign";
    m_pModel->m_bExportIncludePosition = true;
    // The position adds the point id and three coordinates as columns, easting before northing.
    // The filter leaves the Pipe block out altogether.
    EXPECT_EQ(Export(TLY::EF_InventoryData),
              "--TLY,1.0,Bauer\r\n--Sign,Point id,Easting,Northing,Height\r\n"
              "S1,2,600000.000,5200000.000,412.000\r\n");
}

TEST_F(InventoryExport, WritesTextThatReadsBackAsTyped)
{
    Add(L"007", L"A1", L"Pipe", {L"clay", L"", 1.5, ODM::DbVariantC(), L"\"a\", \xe4\xff€"});
    Add(L"2", L"-----", L"Sign");
    // Point 2 is written although it has no item id, unlike in inventory data. The null count
    // still takes its place between two commas, the note is quoted for its comma and quotes, and
    // the euro sign, which Latin-1 lacks, turns into "?".
    EXPECT_EQ(Export(TLY::EF_NorthFirst),
              "007,5200000.000,600000.000,412.000,Pipe,clay,,1.5,,\"\"\"a\"\", \xe4\xff?\"\r\n"
              "2,5200000.000,600000.000,412.000,Sign\r\n");
    // With this option the item id takes the first column. Point 2 has just dashes for an id and
    // so keeps its point id there.
    m_pModel->m_bExportOption1 = true;
    m_rows.pop_front();
    Add(L"3", L"S1", L"Sign");
    EXPECT_EQ(Export(TLY::EF_EastFirst),
              "2,600000.000,5200000.000,412.000,Sign\r\nS1,600000.000,5200000.000,412.000,Sign\r\n");
}

/// The office has sent better ones.
TEST_F(InventoryExport, CoordinatesThatWereTypedSinceCount)
{
    Add(L"1", L"S1", L"Sign");
    SDI::PositionC typed = m_rows[0].m_refTP->GetPosition();
    typed.SetCoordinateClass(SDI::PositionC::CC_Control);
    typed.SetCoordinates({5200000.5, 600000.5, 412.5});
    // Belongs to the same abstract point as the measurement, so the export finds both. Being 1.0
    // later than the measurement, the typed coordinates win.
    const auto known = ODM::DbTechnicalPointC::Create(GetJob(), m_rows[0].m_refTP->GetAbstractPoint(), typed);
    known->SetTimeStamp(m_rows[0].m_refTP->GetTimeStamp() + 1.0);
    EXPECT_EQ(Export(TLY::EF_NorthFirst), "1,5200000.500,600000.500,412.500,Sign\r\n");

    const ODM::DbTechnicalPointRefC first = m_rows[0].m_refTP;
    // The row now refers to a second measurement, later than the typed coordinates. Those still
    // count, since the first measurement came before them.
    m_rows[0].m_refTP = ODM::DbTechnicalPointC::Create(GetJob(), first->GetAbstractPoint(), first->GetPosition());
    m_rows[0].m_refTP->SetTimeStamp(known->GetTimeStamp() + 1.0);
    EXPECT_EQ(Export(TLY::EF_NorthFirst), "1,5200000.500,600000.500,412.500,Sign\r\n") << "measured again";

    m_rows[0].m_refTP = first;
    // Now the typed coordinates are older than both measurements, and the row's own position is
    // written.
    known->SetTimeStamp(m_rows[0].m_refTP->GetTimeStamp() - 1.0);
    EXPECT_EQ(Export(TLY::EF_NorthFirst), "1,5200000.000,600000.000,412.000,Sign\r\n") << "another thing";
}

TEST_F(InventoryExport, CountsWhatTheFileCannotTell)
{
    Add(L"1", L"a,b", L"Sign");
    Add(L"2", L"a;b", L"Sign");
    // Exports anew on each call, so that a note added in between is seen.
    const auto write = [this] { return *TLY::ExportItems(*m_pModel, {&m_rows[0], &m_rows[1]}, {}, {}); };
    // Both ids come out as "a;b", which makes one double in the file though the job tells them
    // apart.
    EXPECT_EQ(write().m_iSameId, 1);
    EXPECT_FALSE(write().m_bNotes) << "the item id is none";
    // The item id lives in annotation 2, so it takes an entry in another one to count as a note.
    ODM::DbTechnicalPointGenResultAccessorC(m_rows[1].m_refTP).SetPointAnnotation(3, L"rusty");
    EXPECT_TRUE(write().m_bNotes);
}

class InventoryMerge : public InventoryTestC {
protected:
    using MergeC = TLY::MergeC;

    /// The merged file without its header, or the number of the message against it.
    std::string Merge(const std::vector<std::string>& files, const MergeC::DuplicatesT& duplicates = {},
                      std::size_t master = 99)
    {
        std::vector<MergeC::SourceT> sources;
        for (const std::string& file : files) {
            const std::string name = std::to_string(sources.size()) + ".tly";
            Write(name, "--TLY,1.0\n" + file);
            // Sources are called 0.tly, 1.tly and so on. The size is read before the new entry
            // goes in, so it is the index of this source, and the default master of 99 matches
            // none of them.
            sources.push_back({StringC((GetFolder() / name).string()), StringC(name), sources.size() == master});
        }
        MergeC merge(duplicates);
        if (const auto fault = merge.Read(sources)) {
            // Relies on the fault having at least one insert, the item, code or file that it is
            // about.
            return std::to_string(fault->m_uNumber) + " " + fault->m_inserts[0].ToUtf8();
        }
        // Company and comment are empty, so the header is exactly the text that is cut off. The
        // line break behind it stays, which is why the expected texts begin with one.
        std::string merged = merge.Write(L"", L"").m_bytes.substr(std::string("--TLY,1.0").size());
        std::erase(merged, '\r');
        return merged;
    }
};

TEST_F(InventoryMerge, LosesNothing)
{
    const std::string one = "\n--Pipe,Material,Note\nA1,steel,\xe4\nA2\nA3,,x\n--Sign\nS1\n";
    // The leading break is left out of the source, because the header written by Merge ends with
    // one already.
    EXPECT_EQ(Merge({one.substr(1)}), one) << "alone it stays as it is";
    EXPECT_EQ(Merge({"--Sign\nS1\n--Pipe,Material\nA1,clay\n\n--Sign\nS2\n", "--Pipe,Material\nB1,steel\nB2,clay"}),
              "\n--Sign\nS1\nS2\n--Pipe,Material\nA1,clay\nB1,steel\nB2,clay\n")
        << "second blocks count, what follows a blank line, and a last line without its break";
    // A code without items leaves no block behind, and then the header stands without a line
    // break.
    EXPECT_EQ(Merge({"--Sign\n"}), "");
}

TEST_F(InventoryMerge, TellsWhatStandsAgainstIt)
{
    EXPECT_EQ(Merge({"--Sign\nS1\n", "--Sign\nS1\n"}), "8448 S1");
    // Doubles within one file count as well, even if their values differ.
    EXPECT_EQ(Merge({"--Pipe,Material\nS1,clay\nS1,\n"}), "8448 S1");
    EXPECT_EQ(Merge({"--Pipe,Material\n", "--Pipe,Note\n"}), "8447 Pipe");
    EXPECT_EQ(Merge({"--Pipe\n", "--Pipe,Note\n"}), "8447 Pipe");
    // The second file has a header and no code line at all, which is refused, whereas a code
    // without items is accepted.
    EXPECT_EQ(Merge({"--Sign\n", ""}), "8426 1.tly");
    EXPECT_EQ(Merge({"--Sign\nS1\n--\nS2\n"}), "8426 0.tly");
}

TEST_F(InventoryMerge, TreatsDoubledItemsAsChosen)
{
    const std::vector<std::string> files{"--Pipe,Material\n17,clay\n18,clay\n",
                                         "--Pipe,Material\n17,steel\n19,steel\n"};
    // The choices are whether doubles are accepted, the prefix for them, and whether the master
    // decides. Without a master, both 17s get the prefix while 18 and 19, which occur once, keep
    // their ids.
    EXPECT_EQ(Merge(files, {true, L"D", false}), "\n--Pipe,Material\nD17,clay\n18,clay\nD17,steel\n19,steel\n");
    EXPECT_EQ(Merge(files, {true, L"", false}), "\n--Pipe,Material\n17,clay\n18,clay\n17,steel\n19,steel\n");
    // The doubled item of the master gives way to that of the other file: with file 0 as master
    // 17,clay goes and 17,steel stays.
    EXPECT_EQ(Merge(files, {true, L"D", true}, 0), "\n--Pipe,Material\n18,clay\n17,steel\n19,steel\n");
    EXPECT_EQ(Merge(files, {true, L"D", true}, 1), "\n--Pipe,Material\n17,clay\n18,clay\n19,steel\n");
    // S1 has no counterpart outside the master that could replace it, so the prefix is used for
    // both.
    EXPECT_EQ(Merge({"--Sign\nS1\nS1\n", "--Sign\nS2\n"}, {true, L"D", true}, 0), "\n--Sign\nDS1\nDS1\nS2\n")
        << "twice in the master and nowhere else";
    const std::vector<std::string> spellings{"--Sign,Note\nL2,old\n", "--Sign,Note\nl2 ,new\n"};
    EXPECT_EQ(Merge(spellings), "8448 l2 ");
    // Case and outer blanks don't distinguish ids. The values come from the other file, the
    // spelling of the id from the master.
    EXPECT_EQ(Merge(spellings, {true, L"D", true}, 0), "\n--Sign,Note\nL2,new\n") << "as the master writes it";
}

}  // namespace
