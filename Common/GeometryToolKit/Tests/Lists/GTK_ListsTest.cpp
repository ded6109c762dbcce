/*
 * Checks how StringHelperC compares and converts texts, and how a row list keeps its selection.
 * NameListC fills m_vecRowData and passes Search and Delete on to SearchRow and DeleteRow, so the
 * list tests exercise the base class with plain names.
 */
#include "GTK_RowData.h"
#include "StringHelper.h"

#include <gtest/gtest.h>

namespace {

TEST(StringHelper, ComparesNumbersInsideTexts)
{
    struct CaseT {
        const char* m_szLeft;
        const char* m_szRight;
        bool m_bCaseSensitive;
        bool m_bDigitRuns;
        int m_iResult;
    };
    // With digit runs 9 comes before 10, and 12 after 1a because 12 is compared with 1. Without
    // them '9' is greater than '1'. The character 0xFC must count as 252, since as a negative char
    // it would come before z.
    const CaseT cases[] = {
        {"9", "10", true, true, -1},     {"9", "10", true, false, 1},      {"19", "100", true, true, -1},
        {"245", "1234", true, true, -1}, {"12", "1a", true, true, 1},      {"1a", "2", true, true, -1},
        {"a", "B", false, false, -1},    {"a", "B", true, false, 1},       {"", "a", true, true, -1},
        {"", "", true, true, 0},         {"P7 x", "p7 X", false, true, 0}, {"\xFC", "z", true, false, 1},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(std::string(c.m_szLeft) + " | " + c.m_szRight);
        EXPECT_EQ(StringHelperC(c.m_szLeft).Compare(c.m_szRight, c.m_bCaseSensitive, c.m_bDigitRuns), c.m_iResult);
        EXPECT_EQ(StringHelperC(c.m_szRight).Compare(c.m_szLeft, c.m_bCaseSensitive, c.m_bDigitRuns), -c.m_iResult);
    }
}

TEST(StringHelper, KeepsWideCharactersThatTheNarrowFormCannotShow)
{
    // U+0416 has no narrow form here, so the replacement appears in the narrow text only, and
    // changing it later changes that text too.
    StringHelperC text(L"M\u00FC \u0416", '?');
    text += "\xFC";
    EXPECT_STREQ(text.GetUnicodeString(), L"M\u00FC \u0416\u00FC");
    EXPECT_STREQ(text.GetAnsiString(), "M\xFC ?\xFC");
    text.SetReplacementChar(' ');
    EXPECT_STREQ(text.GetAnsiString(), "M\xFC  \xFC");
    EXPECT_EQ(text.Find("\xFC"), 1);
    EXPECT_STREQ(text.Right(10).GetUnicodeString(), text.GetUnicodeString());
    EXPECT_STREQ(text.Mid(3, 9).GetUnicodeString(), L"\u0416\u00FC");
    EXPECT_TRUE(text.Mid(5, 2).IsEmpty());
    // The source is the string's own narrow text, so it must not be lost before it is copied.
    // Afterwards the wide letter is gone for good.
    text = text.GetAnsiString() + 1;
    EXPECT_STREQ(text.GetAnsiString(), "\xFC  \xFC");
}

struct NameRowC : GTK::RowDataC {
    explicit NameRowC(StringC name) : m_strName(std::move(name)) {}
    StringC m_strName;
};

class NameListC : public GTK::RowDataListIteratorC {
public:
    NameListC(std::initializer_list<const char*> names)
    {
        for (const char* name : names) {
            m_vecRowData.push_back(std::make_shared<NameRowC>(name));
        }
    }
    void Refresh(bool) override {}
    bool Search(const StringC& text, bool nearest) override
    {
        return SearchRow<NameRowC>(text, nearest, &NameRowC::m_strName);
    }
    bool Delete() override { return DeleteRow(); }
    std::string GetName() const { return GetRowOf<NameRowC>() ? GetRowOf<NameRowC>()->m_strName.ToUtf8() : "-"; }
};

TEST(RowDataList, FindsRows)
{
    NameListC list{"d", "b", "c", "b"};
    // Of the two rows with b the first is taken. A failed exact search leaves the selection alone,
    // and x, beyond all names, leads to d, the greatest.
    EXPECT_TRUE(list.Search("a", true));
    EXPECT_EQ(list.GetSelectedId(), 1) << "the first of the nearest";
    EXPECT_FALSE(list.Search("a", false));
    EXPECT_EQ(list.GetSelectedId(), 1);
    EXPECT_TRUE(list.Search("c", false));
    EXPECT_EQ(list.GetName(), "c");
    EXPECT_TRUE(list.Search("x", true));
    EXPECT_EQ(list.GetName(), "d");
    EXPECT_FALSE(list.SetSelectedId(4));
    EXPECT_EQ(list.GetRowData(4), nullptr);
}

TEST(RowDataList, StaysInsideWhileRowsGo)
{
    NameListC list{"a", "b", "c"};
    const NameListC copy = list;
    // Reset(true) selects the last row, so after Delete the selection steps back to b. When the
    // first row goes, the next one moves up instead.
    list.Reset(true);
    EXPECT_FALSE(list.Advance());
    EXPECT_TRUE(list.Delete());
    EXPECT_EQ(list.GetName(), "b");
    list.Reset();
    EXPECT_TRUE(list.Delete());
    EXPECT_EQ(list.GetName(), "b");
    EXPECT_TRUE(list.Delete());
    EXPECT_FALSE(list.Delete());
    EXPECT_TRUE(list.IsEmpty() && list.IsAtBegin() && list.IsAtEnd());
    EXPECT_FALSE(list.Advance() || list.StepBack() || list.SetSelectedId(0) || list.Search("a", true));
    EXPECT_EQ(copy.GetName(), "a") << "the copy holds the rows";
}

}  // namespace
