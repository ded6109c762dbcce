/*
 * Tests for the XML document class and the escaping function, run against real files in a
 * temporary folder and texts in memory. They cover reading and changing a file without disturbing
 * the rest of it, the reasons given for failures, and transforms with a stylesheet whose output
 * goes to a stream of limited size. Several inputs are meant to be refused or cut short, so a
 * broken limit shows as a hanging or crashing test and not only as a failed expectation.
 */
#include "OS_EscapeXml.h"
#include "OS_Stream.h"
#include "OS_XmlDocument.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

#include <fstream>
#include <iterator>

namespace {

/// Takes as many bytes as fit.
class TextStreamC : public ISequentialStream {
public:
    // The default of 1 << 20 bytes, one mebibyte, is far more than these tests write; a small
    // number plays a full disk.
    explicit TextStreamC(std::size_t space = 1 << 20) : m_iSpace(space) {}
    HRESULT QueryInterface(const IID&, void**) override { return E_NOINTERFACE; }
    // The streams live on the stack of a test, so the count is fixed and Release must not delete.
    std::uint32_t AddRef() override { return 1; }
    std::uint32_t Release() override { return 1; }
    HRESULT Read(void*, std::uint32_t, std::uint32_t*) override { return E_NOTIMPL; }
    HRESULT Write(const void* data, std::uint32_t size, std::uint32_t* written) override
    {
        *written = static_cast<std::uint32_t>(std::min<std::size_t>(size, m_iSpace - m_strText.size()));
        m_strText.append(static_cast<const char*>(data), *written);
        // Success even when not all bytes fitted: the shortage shows in *written alone, so a
        // caller has to compare it with size.
        return S_OK;
    }

    std::size_t m_iSpace;
    std::string m_strText;
};

// Each test gets its own fixture, so neither files nor a loaded document pass from one test to the
// next.
class XmlTest : public testing::Test {
protected:
    StringC Write(const char* name, const std::string& text)
    {
        // Binary mode keeps the bytes as given. The temporary stream closes at the end of this
        // statement, so the file is complete before its path is returned.
        std::ofstream(m_folder.GetPath() / name, std::ios::binary) << text;
        return StringC((m_folder.GetPath() / name).string());
    }
    static std::string Read(const StringC& path)
    {
        std::ifstream stream(path.ToUtf8(), std::ios::binary);
        return {std::istreambuf_iterator<char>(stream), {}};
    }
    static std::string Stylesheet(const char* body, const char* output = "method='text'")
    {
        // The output element comes first in the frame, and the import test looks for it to find
        // its place of insertion.
        return "<xsl:stylesheet version='1.0' xmlns:xsl='http://www.w3.org/1999/XSL/Transform'><xsl:output " +
               std::string(output) + "/>" + body + "</xsl:stylesheet>";
    }

    TST::TempFolderC m_folder;
    OS::XmlDocumentC m_document;
};

}  // namespace

TEST_F(XmlTest, EscapedTextsComeBackAsTheyWere)
{
    // Raw, a tab or line feed in an attribute would be read back as a space, and CR LF in a text
    // as a single LF. The expectations below hold only if such characters are escaped as
    // references.
    const std::string awkward = "<\xC3\x84 & \"'>\t2\r\n\xEF\xBF\xBD 3";
    // U+0001 and U+FFFF are not allowed in XML 1.0 and have to vanish, while U+FFFD, already in
    // the text, is allowed and has to stay.
    const std::string escaped = OS::EscapeXmlText(awkward + "\x01\xEF\xBF\xBF");
    ASSERT_TRUE(m_document.LoadText("<r a=\"" + escaped + "\" b='" + escaped + "'>" + escaped + "</r>"));
    StringC a, b;
    EXPECT_TRUE(m_document.GetRoot().GetAttribute("a", a) && m_document.GetRoot().GetAttribute("b", b));
    EXPECT_EQ(a.ToUtf8(), awkward);
    EXPECT_EQ(b.ToUtf8(), awkward);
    EXPECT_EQ(m_document.GetRoot().GetText().ToUtf8(), awkward);
}

TEST_F(XmlTest, ReadsAndChangesAProjectFile)
{
    // The bytes \xFC are "ü" in ISO-8859-1. Declaration, comment, blanks and the empty element all
    // have to survive loading and saving, for the whole file is compared at the end.
    const std::string before =
        "<?xml version=\"1.0\" encoding=\"ISO-8859-1\"?>\n"
        "<!-- f\xFCr B\xFCro -->\n<Project xmlns:a=\"urn:a\">\n"
        "  <Name>Old</Name>\n  <Point id=\"P1\"> <X>1.5</X>\t</Point><Point id=\"P2\"/>\n</Project>\n";
    // The name is split because "c" is a hexadecimal digit and would otherwise be read as part of
    // \xBC.
    const StringC path = Write(
        "Br\xC3\xBC"
        "cke 1.xml",
        before);
    ASSERT_TRUE(m_document.Load(path));
    EXPECT_EQ(m_document.Select("Project/Point").size(), 2u);
    const OS::XmlNodeC point = m_document.SelectFirst("//Point[X]");
    StringC id;
    EXPECT_TRUE(point.GetAttribute("id", id));
    EXPECT_EQ(id, StringC("P1"));
    EXPECT_FALSE(point.GetAttribute("name", id));
    // The text of an element is that of everything inside it, blanks included: " " + "1.5" + "\t".
    EXPECT_EQ(point.GetText(), StringC(" 1.5\t"));
    EXPECT_TRUE(m_document.SelectFirst("//Missing").IsNull());
    // A malformed path gives a null node, just as one that matches nothing.
    EXPECT_TRUE(m_document.SelectFirst("//[").IsNull());

    OS::XmlNodeC name = m_document.SelectFirst("Project/Name");
    EXPECT_TRUE(name.SetText(L"A & <B> ü€"));
    // The bell character cannot stand in XML. The refused call leaves the text set before, as the
    // saved file shows.
    EXPECT_FALSE(name.SetText(L"bell \a"));
    // Text is taken literally, not as markup: the ampersand of "&lt;" is itself escaped and
    // becomes "&amp;lt;".
    EXPECT_TRUE(m_document.SelectFirst("//Point/@id").SetText("\"&lt;"));
    ASSERT_TRUE(m_document.Save(path));

    std::string expected = before;
    // "ü" exists in ISO-8859-1 and is saved as the byte FC; "€" does not, so it becomes a
    // reference to its code point, 0x20AC = 8364.
    expected.replace(expected.find("Old"), 3, "A &amp; &lt;B&gt; \xFC&#8364;");
    expected.replace(expected.find("\"P1\""), 4, "\"&quot;&amp;lt;\"");
    EXPECT_EQ(Read(path), expected);
}

TEST_F(XmlTest, WhatCannotBeLoadedHasAReason)
{
    EXPECT_FALSE(m_document.Load("/missing/file.xml"));
    EXPECT_FALSE(m_document.GetError().IsEmpty());
    EXPECT_FALSE(m_document.LoadText("<a>\n<b></a>"));
    EXPECT_TRUE(m_document.GetError().BeginsWith("line 2: ")) << m_document.GetError();
    EXPECT_TRUE(m_document.GetRoot().IsNull());

    // 100000 elements inside each other, none of them closed: the parser has to give up without
    // exhausting the stack.
    std::string deep;
    for (int i = 0; i < 100000; ++i) {
        deep += "<a>";
    }
    EXPECT_FALSE(m_document.LoadText(deep));

    // Each entity holds the one before twice, so e39 stands for 2^39 times "ha", which is 2^40
    // bytes from a text of a few kilobytes.
    std::string bomb = "<!DOCTYPE a [<!ENTITY e0 'ha'>";
    for (int i = 1; i < 40; ++i) {
        const std::string part = "&e" + std::to_string(i - 1) + ";";
        bomb += "<!ENTITY e" + std::to_string(i) + " '" + part + part + "'>";
    }
    EXPECT_FALSE(m_document.LoadText(bomb + "]><a>&e39;</a>"));
}

TEST_F(XmlTest, TakesNothingFromOtherFiles)
{
    const StringC secret = Write("secret.txt", "secret");
    const std::string address = "'file://" + secret.ToUtf8() + "'";
    // Whether this loads is left open; what counts is that the content of the file does not get
    // into the text.
    m_document.LoadText("<!DOCTYPE a [<!ENTITY x SYSTEM " + address + "><!ENTITY y 'own'>]><a>&y;&x;</a>");
    EXPECT_EQ(m_document.GetRoot().GetText().Find("secret"), -1);
    // The same with a parameter entity, which is resolved while the DTD is read. Its result is
    // left open too; the next load shows that the document is still usable and that inner entities
    // work.
    m_document.LoadText("<!DOCTYPE a [<!ENTITY % x SYSTEM " + address + ">%x;]><a/>");
    EXPECT_TRUE(m_document.LoadText("<!DOCTYPE a [<!ENTITY y 'own'>]><a>&y;</a>"));
    EXPECT_EQ(m_document.GetRoot().GetText(), StringC("own"));
}

TEST_F(XmlTest, TransformsWithAStylesheet)
{
    // With false, the blanks between the elements are dropped. Otherwise the built-in template for
    // text would copy them into the output.
    ASSERT_TRUE(m_document.Load(Write("report.xml", "<r>\n <p n='ü1'/>\n <p n='2'/>\n</r>"), false));
    Write("part.xsl", Stylesheet("<xsl:template match='p'><xsl:value-of select='@n'/>,</xsl:template>"));
    const std::string main = Stylesheet(
        "<xsl:variable name='fileExt' select=\"'csv'\"/><xsl:template match='/'>"
        "<xsl:apply-templates/><![CDATA[<&]]></xsl:template>",
        "method='text' encoding='ISO-8859-1'");
    std::string withImport = main;
    // XSLT wants imports before all other children of the stylesheet, so it goes in front of the
    // output element. Its relative address has to be resolved from the folder of the main sheet.
    withImport.insert(withImport.find("<xsl:output"), "<xsl:import href='part.xsl'/>");

    OS::XmlDocumentC stylesheet;
    ASSERT_TRUE(stylesheet.Load(Write("main sheet.xsl", withImport)));
    for (int i = 0; i < 2; ++i) {  // it can be used again
        TextStreamC stream;
        EXPECT_TRUE(m_document.Transform(stylesheet, stream)) << m_document.GetError();
        // "ü" comes out as one byte because the stylesheet asks for ISO-8859-1. The literal is
        // split since "1" would count as a digit of \xFC.
        EXPECT_EQ(stream.m_strText,
                  "\xFC"
                  "1,2,<&");
    }
    StringC value;
    // The prefix in the path is the one that the stylesheet declares. The attribute comes back
    // unevaluated, with its inner quotes.
    EXPECT_TRUE(stylesheet.SelectFirst("//xsl:stylesheet/xsl:variable[@name='fileExt']").GetAttribute("select", value));
    EXPECT_EQ(value, StringC("'csv'"));

    // The output has 7 bytes and 3 fit. The stream still returns S_OK, so Transform has to notice
    // the short count itself.
    TextStreamC full(3);
    EXPECT_FALSE(m_document.Transform(stylesheet, full));
    EXPECT_FALSE(m_document.GetError().IsEmpty());
}

TEST_F(XmlTest, StylesheetsFromOutsideDoNoHarm)
{
    ASSERT_TRUE(m_document.LoadText("<r/>"));
    const StringC secret = Write("secret.xml", "<s>secret</s>");
    // The sheets lie one folder deeper, so that "../secret.xml" leads out of theirs.
    std::filesystem::create_directory(m_folder.GetPath() / "sheets");
    const std::string target = (m_folder.GetPath() / "written.txt").string();

    // In turn: reading a file by full and by relative path, writing a file, a template that calls
    // itself for ever, a stylesheet that stops itself, and a malformed pattern. All are
    // well-formed XML, so loading succeeds and the transform has to deal with them.
    const std::string bodies[] = {
        "<xsl:template match='/'><xsl:value-of select=\"document('" + secret.ToUtf8() + "')\"/></xsl:template>",
        "<xsl:template match='/'><xsl:value-of select=\"document('../secret.xml')\"/></xsl:template>",
        "<xsl:template match='/'><xsl:document href='" + target + "'>x</xsl:document></xsl:template>",
        "<xsl:template match='/'><xsl:call-template name='a'/></xsl:template>"
        "<xsl:template name='a'><xsl:call-template name='a'/></xsl:template>",
        "<xsl:template match='/'><xsl:message terminate='yes'>no points</xsl:message></xsl:template>",
        "<xsl:template match='['/>",
    };
    for (const std::string& body : bodies) {
        SCOPED_TRACE(body);
        OS::XmlDocumentC stylesheet;
        ASSERT_TRUE(stylesheet.Load(Write("sheets/a.xsl", Stylesheet(body.c_str()))));
        TextStreamC stream;
        // Success and failure are both accepted, but a failure needs a reason and neither may
        // leave output.
        if (!m_document.Transform(stylesheet, stream)) {
            EXPECT_FALSE(m_document.GetError().IsEmpty());
        }
        EXPECT_EQ(stream.m_strText, "");
    }
    EXPECT_FALSE(std::filesystem::exists(target));
}

TEST_F(XmlTest, AnEndlessStylesheetIsGivenUp)
{
    ASSERT_TRUE(m_document.LoadText("<r/>"));
    // Each call makes two more.
    const std::string call =
        "<xsl:call-template name='a'><xsl:with-param name='n' select='$n + 1'/></xsl:call-template>";
    // The calls nest about 200 deep but double at each level, up to 2^200 at the last one. So it
    // is the time limit, not the depth, that has to end this.
    const std::string body =
        "<xsl:template match='/'><xsl:call-template name='a'/></xsl:template>"
        "<xsl:template name='a'><xsl:param name='n' select='0'/><xsl:if test='$n &lt; 200'>" +
        call + call + "</xsl:if></xsl:template>";
    OS::XmlDocumentC stylesheet;
    ASSERT_TRUE(stylesheet.Load(Write("a.xsl", Stylesheet(body.c_str()))));
    TextStreamC stream;
    EXPECT_FALSE(m_document.Transform(stylesheet, stream, std::chrono::milliseconds(200)));
    EXPECT_EQ(m_document.GetError(), StringC("It takes too long."));
}
