#include "API_String.h"

#include <gtest/gtest.h>

#include <limits>
#include <numbers>

namespace {

enum ColourT { Red = 3 };

template <class... ArgumentsT>
void ExpectFormat(const char* expected, const char* format, const ArgumentsT&... arguments)
{
    SCOPED_TRACE(format);
    StringC text;
    EXPECT_TRUE(text.Format(format, arguments...));
    EXPECT_EQ(text, StringC(expected));
}

}  // namespace

TEST(String, FormatsAsPrintfDoes)
{
    ExpectFormat("point 7, 3.14 m, 100 %", "point %d, %.2f m, 100 %%", 7, std::numbers::pi);
    ExpectFormat("[  -42|-42  |-0042|+42| 42]", "[%5d|%-5d|%05d|%+d|% d]", -42, -42, -42, 42, 42);
    ExpectFormat("007 0x1f FFFFFFFF 4294967295", "%.3d %#x %X %u", 7, 31, -1, -1);
    ExpectFormat("0000FF 0x00ff 0a0b", "%06X %#06x %04x", 255, 255, 0xA0B);
    ExpectFormat("9223372036854775807 -1", "%lld %ld", std::numeric_limits<long long>::max(), -1L);
    ExpectFormat("1.500000e+03 1500 1e+20 0001.5", "%e %g %g %06.1f", 1500.0, 1500.0, 1e20, 1.5);
    ExpectFormat("[Südwest   ]", "[%-10.32s]", L"Südwest");
    ExpectFormat("[  Sü]", "[%4.2s]", "Südwest");
    ExpectFormat(" nan", "%04.1f", std::numeric_limits<double>::quiet_NaN());
    ExpectFormat("50 % of it, 3%", "50 % of it, %d%", 3);
}

TEST(String, TheArgumentDecidesHowItIsShown)
{
    ExpectFormat("A1 B2 C3 D4", "%s %S %d %ld", StringC("A1"), L"B2", "C3", std::string("D4"));
    ExpectFormat("12 2.5 3 1", "%s %d %s %d", 12, 2.5, Red, true);
    ExpectFormat("point 12", "%.2f %d", "point", 12);  // a precision for numbers doesn't cut a name
    ExpectFormat("4.00", "%.2f", 4);
    ExpectFormat("A°", "%c%c", 65, '\xB0');
}

TEST(String, TextsWhosePlacesDoNotMatchTheArguments)
{
    StringC text = "%s and %s";
    EXPECT_FALSE(text.Format(text, "one"));
    EXPECT_EQ(text, StringC("one and "));
    EXPECT_FALSE(text.Format("%s only", text, 2));
    EXPECT_EQ(text, StringC("one and  only"));
    EXPECT_TRUE(text.Format("%999999999d", 1));
    EXPECT_EQ(text.GetLength(), 1000);
    EXPECT_FALSE(text.Format("%n%5", 1));
    EXPECT_EQ(text, StringC("%n%5"));
}

TEST(String, NarrowTextIsUtf8OrElseWindows1252)
{
    EXPECT_EQ(StringC("Größe €"), StringC(L"Größe €"));
    EXPECT_EQ(StringC("Gr\xF6\xDF"
                      "e \x80"),
              StringC(L"Größe €"));
    EXPECT_EQ(StringC("\xED\xA0\x80"), StringC(L"í\xA0€"));  // half of a surrogate pair is no UTF-8
    EXPECT_EQ(StringC("\xC0\xAF"), StringC(L"À¯"));          // nor is a longer form than needed
    EXPECT_EQ(StringC(L"測量 😀").ToUtf8(), "測量 😀");
    EXPECT_TRUE(StringC(static_cast<const char*>(nullptr)).IsEmpty());
    EXPECT_TRUE(StringC(static_cast<const wchar_t*>(nullptr)).IsEmpty());

    std::string all;
    for (int byte = 1; byte < 256; ++byte) {
        all += static_cast<char>(byte);
    }
    EXPECT_EQ(StringC::FromCodePage(all).ToCodePage(), all);
    EXPECT_EQ(StringC(L"50 € 測").ToCodePage(), "50 \x80 ?");
}

TEST(String, FieldsOfFixedSizeAreCutBetweenCharacters)
{
    char field[6];
    EXPECT_FALSE(StringC(L"abcdü").ToUtf8(field, sizeof field));
    EXPECT_STREQ(field, "abcd");
    EXPECT_TRUE(StringC(L"abcü").ToUtf8(field, sizeof field));
    EXPECT_STREQ(field, "abcü");
    EXPECT_FALSE(StringC(L"a").ToUtf8(field, 0));
}

TEST(String, ComparesAndSearches)
{
    EXPECT_LT(StringC("Z"), StringC("a"));
    EXPECT_GT(StringC("b").Compare("a", 1), 0);
    EXPECT_EQ(StringC("ÄRGER.TXT").CompareNoCase("ärger.txt"), 0);
    EXPECT_LT(StringC("a").CompareNoCase("B"), 0);

    const StringC text = "Point 12";
    EXPECT_EQ(text.Left(5), StringC("Point"));
    EXPECT_EQ(text.Mid(6), StringC("12"));
    EXPECT_EQ(text.Mid(6, 1), StringC("1"));
    EXPECT_EQ(text.Mid(-1), StringC());
    EXPECT_EQ(text.Mid(8, 2), StringC());
    EXPECT_EQ(text.Left(-1), StringC());
    EXPECT_EQ(text.Find("12"), 6);
    EXPECT_EQ(text.Find("13"), -1);
    EXPECT_EQ(text.ReverseFind(L'x'), -1);
    EXPECT_TRUE(text.BeginsWith("Po"));
    EXPECT_FALSE(StringC("P").BeginsWith("Po"));

    StringC blanks = L" \t\u2003a b\r\n";
    blanks.Trim();
    EXPECT_EQ(blanks, StringC("a b"));
    blanks = " ";
    blanks.Trim();
    EXPECT_TRUE(blanks.IsEmpty());
}
