/*
 * Checks the text writers, the reader and the UTF-8 functions byte by byte. The fixture gives each
 * test its own file, which Read and Write access in binary mode and past the classes under test,
 * so that byte order marks and line ends show up as they are.
 */
#include "IO_IOException.h"
#include "IO_StreamReader.h"
#include "IO_StreamWriter.h"
#include "IO_Utf8.h"
#include "IO_XmlStreamWriter.h"
#include "TST_ExpectedReport.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

#include <fstream>

namespace {

class StreamTest : public testing::Test {
protected:
    std::string Read() const
    {
        std::ifstream file(m_file, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    void Write(const std::string& bytes) const { std::ofstream(m_file, std::ios::binary) << bytes; }

    // The order matters: the path members below are built from this folder.
    TST::TempFolderC m_folder;
    std::filesystem::path m_file = m_folder.GetPath() / "text.txt";
    StringC m_path{m_file.string()};
};

TEST_F(StreamTest, WritesBothEncodings)
{
    IO::StreamWriterC utf8(m_path);
    utf8.Open();
    utf8.Write("a").WriteWide(L"\u00E9\u20AC\U0001F600").WriteLine().Close();
    EXPECT_EQ(Read(),
              "\xEF\xBB\xBF"
              "a\xC3\xA9\xE2\x82\xAC\xF0\x9F\x98\x80\r\n");

    // With false the file gets no byte order mark and one byte per character; in Windows-1252 the
    // euro sign is 0x80.
    IO::StreamWriterC codePage(m_path, false);
    codePage.Open();
    codePage.WriteWide(L"\u00E9\u20AC").Close();
    EXPECT_EQ(Read(), "\xE9\x80");
}

TEST_F(StreamTest, AppendsAsTheFileWasWritten)
{
    Write(
        "\xEF\xBB\xBF"
        "x");
    // The mark in the file outweighs the false given here, so the character is added as two UTF-8
    // bytes.
    IO::StreamWriterC writer(m_path, false);
    writer.OpenForAppend();
    writer.WriteWide(L"\u00E9").Close();
    EXPECT_EQ(Read(),
              "\xEF\xBB\xBF"
              "x\xC3\xA9");

    std::filesystem::remove(m_file);
    EXPECT_THROW(writer.OpenForAppend(), IO::IOException);
}

TEST_F(StreamTest, TellsOfAFullDevice)
{
    // Linux refuses every write to this device for lack of space. The short text is still
    // buffered, so the error shows up in Close.
    IO::StreamWriterC writer("/dev/full");
    writer.Open();
    try {
        writer.WriteWide(L"lost").Close();
        FAIL() << "no exception";
    } catch (const IO::IOException& exception) {
        EXPECT_EQ(exception.m_strMessage, StringC("Closing file failed."));
        EXPECT_EQ(exception.m_strSource, StringC("StreamWriterC"));
    }
    writer.Close();  // closed already
}

TEST_F(StreamTest, WritesXml)
{
    IO::XmlStreamWriterC xml(m_path);
    xml.WriteDeclaration().StartElement("Units").WriteAttribute("dist", L"<\u00E9&\"").WriteAttribute("n", 0.5, 3);
    xml.StartElement("Empty").EndElement();
    // The control characters 0x01 and 0x1F are dropped, as XML 1.0 doesn't allow them; the tab is
    // kept as a character reference.
    xml.StartElement("Text").WriteText(L"a\x01>\x1F\tb");
    xml.StartElement("Inner");
    // Ends Inner, which has no content, within its tag, then Text and Units with end tags.
    xml.Close();
    EXPECT_EQ(Read(),
              "\xEF\xBB\xBF<?xml version=\"1.0\" encoding=\"UTF-8\"?>\r\n"
              "<Units dist=\"&lt;\xC3\xA9&amp;&quot;\" n=\"0.500\">\n<Empty/>\n"
              "<Text>a&gt;&#9;b<Inner/>\n</Text>\n</Units>\n");

    const TST::ExpectedReportC nothingOpen("m_parents.empty()");
    xml.EndElement();
}

TEST_F(StreamTest, ReadsLinesInPieces)
{
    // A piece holds at most 511 characters. The first long line fills it exactly and leaves its
    // line end for the next call; the 600 come as 511 and 89.
    Write("\xEF\xBB\xBF" + std::string("one\r\n\r\n") + std::string(511, 'a') + "\r\n" + std::string(600, 'b'));
    IO::StreamReaderC reader(m_path);
    EXPECT_EQ(reader.GetFileSize(), 3U + 7U + 513U + 600U);
    reader.Open(IO::StreamReaderC::SR_Text);
    EXPECT_STREQ(reader.ReadLine(), "one");
    // Three bytes of mark and five of "one" with its line end.
    EXPECT_EQ(reader.Tell(), 8);
    EXPECT_STREQ(reader.ReadLine(), "");
    EXPECT_EQ(reader.ReadLine(), std::string(511, 'a'));
    EXPECT_STREQ(reader.ReadLine(), "");  // the line end that no longer fitted
    EXPECT_EQ(reader.ReadLine(), std::string(511, 'b'));
    EXPECT_EQ(reader.ReadLine(), std::string(89, 'b'));
    EXPECT_EQ(reader.ReadLine(), nullptr);
    reader.Close();

    reader.Open(IO::StreamReaderC::SR_Binary);
    // Binary mode keeps the carriage return but still skips the mark.
    EXPECT_STREQ(reader.ReadLine(), "one\r");
    reader.Close();
    EXPECT_THROW(reader.Open(7), IO::IOException);
}

TEST(Utf8, DecodesWhatItKnows)
{
    wchar_t text[8] = {};
    // Room for 7 leaves the last of the 8 zeros in place as the end of the text.
    IO::DecodeUtf8("A\xE2\x82\xAC", 4, text, 7);
    EXPECT_EQ(std::wstring(text), L"A\u20AC");
    EXPECT_THROW(IO::DecodeUtf8("\xC3"
                                "A",
                                2, text, 7),
                 IO::IOException);
    // Four-byte sequences are refused, and below so is a continuation byte without a lead byte.
    EXPECT_THROW(IO::DecodeUtf8("\xF0\x9F\x98\x80", 4, text, 7), IO::IOException);
    EXPECT_THROW(IO::DecodeUtf8("\x80", 1, text, 7), IO::IOException);

    char bytes[4];
    // The array starts uninitialised, so the comparison needs the final zero from EncodeUtf8,
    // behind the three bytes of room.
    EXPECT_EQ(IO::EncodeUtf8(L"\uFEFF", 1, bytes, 3), 1);
    EXPECT_STREQ(bytes, "\xEF\xBB\xBF");
}

}  // namespace
