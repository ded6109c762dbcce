/*
 * Tests the parser, the handlers and the writer together on files in a temporary folder. A handler
 * class logs each element it meets into a shared string, which shows which factory made it and in
 * what order the tree was walked. Further tests cover refused files, a round trip through the
 * writer and damaged input.
 */
#include "TST_Damage.h"
#include "TST_TempFolder.h"
#include "XML_Parser.h"
#include "XML_Writer.h"

#include <gtest/gtest.h>
#include <fstream>

namespace {

using XML::AnyXMLDocObjectC;
using XML::RGCRefC;

std::string g_strWalk;

/// Tells what it meets; "Rules" gives the name "Value" a meaning that it has inside alone.
class RuleC : public AnyXMLDocObjectC {
public:
    explicit RuleC(std::string kind) : m_strKind(std::move(kind)) {}
    ~RuleC() override { ++s_iDeleted; }

    // Logs this element before its children, as kind, text and attribute v. The meaning of "Value"
    // must be registered before the loop, because GetFirstChild and GetNextChild make handlers on
    // the spot, and is withdrawn after it so that later siblings get the default again.
    void Process()
    {
        g_strWalk += m_strKind + ":" + GetText().ToUtf8() + GetAttribute("v").ToUtf8() + " ";
        const bool isRules = GetName() == StringC("Rules");
        if (isRules) {
            GetParser()->SetFactory("Value", [] { return new RuleC("rule"); });
        }
        for (auto child = GetFirstChild(); !child.IsNull(); child = GetNextChild()) {
            dynamic_cast<RuleC&>(*child.Get()).Process();
        }
        if (isRules) {
            GetParser()->SetFactory("Value", {});
        }
    }

    static inline int s_iDeleted = 0;

private:
    std::string m_strKind;
};

class Markup : public testing::Test {
protected:
    Markup() : m_path((m_folder.GetPath() / "rules.xml").string()) { g_strWalk.clear(); }

    std::string Walk(const std::string& document) const
    {
        std::ofstream(m_path.ToUtf8()) << document;
        return Walk();
    }

    // Reads whatever is at the path now and returns the log, or the parser's error sentence when
    // there is no root.
    std::string Walk() const
    {
        g_strWalk.clear();
        XML::ParserC parser(m_path);
        parser.SetDefaultFactory([] { return new RuleC("any"); });
        const RGCRefC<XML::DocObjectC> root = parser.Parse();
        if (root.IsNull()) {
            return parser.GetError().ToUtf8();
        }
        dynamic_cast<RuleC&>(*root.Get()).Process();
        return g_strWalk;
    }

    // Must stay ahead of m_path, whose initial value is taken from it.
    TST::TempFolderC m_folder;
    StringC m_path;
};

TEST_F(Markup, ANameMeansWhatItsPlaceSays)
{
    RuleC::s_iDeleted = 0;
    // The Value elements before and after Rules come from the default factory and log "any"; the
    // one inside logs "rule:x2", its text x followed by its attribute 2.
    EXPECT_EQ(Walk("<r><Value v='1'/><Rules>\n  Manhole\n  <Value v='2'>x</Value></Rules><Value v='&#228;'/></r>"),
              "any: any:1 any:Manhole rule:x2 any:\u00E4 ");
    // Five elements make five handlers, and all are released by the time Walk returns.
    EXPECT_EQ(RuleC::s_iDeleted, 5);
}

TEST_F(Markup, RefusesWhatIsNoSoundFile)
{
    std::string deep;
    for (int i = 0; i < 101; ++i) {
        deep = "<a>" + deep + "</a>";
    }
    for (const std::string& document : {std::string(), std::string("<a><b></a>"), std::string("PK\3\4"), deep}) {
        EXPECT_EQ(Walk(document), "\"" + m_path.ToUtf8() + "\" is damaged and cannot be read.");
    }
    EXPECT_TRUE(XML::ParserC(m_path + L"2").Parse().IsNull());
    // Cutting 3 characters in front and 4 behind removes the outer pair of tags. The 100 levels
    // left are accepted, and each logs "any: ".
    EXPECT_EQ(Walk(deep.substr(3, deep.size() - 7)).size(), 100 * std::string("any: ").size());
}

TEST_F(Markup, ReadsBackWhatItWrote)
{
    // Holds markup characters, both quotes, a tab and a line feed. XML readers turn a raw tab or
    // line feed in an attribute into a blank, so equality below also checks how they were escaped.
    const StringC awkward(L"<\u00C4 & \"'>\t2\n3");
    const auto make = [&](const char* name) {
        const RGCRefC<AnyXMLDocObjectC> element = new AnyXMLDocObjectC;
        element->SetName(name);
        element->SetText(awkward);
        // This control character is not allowed in XML 1.0; the value read back is expected
        // without it.
        element->SetAttribute("v", awkward + L"\x01");
        return element;
    };
    const auto root = make("Code");
    root->AddChild(make("First"));
    // The copy starts with no holders and is kept by the root, while the original goes at the end
    // of this statement.
    root->AddChild(new AnyXMLDocObjectC(*make("Second").Get()));
    XML::WriterC writer(m_path);
    root->Write(writer);
    EXPECT_FALSE(std::ifstream(m_path.ToUtf8()).is_open()) << "not before the end";
    writer.Finish();

    XML::ParserC parser(m_path);
    const RGCRefC<XML::DocObjectC> read = parser.Parse();
    ASSERT_FALSE(read.IsNull());
    auto& code = dynamic_cast<AnyXMLDocObjectC&>(*read.Get());
    std::string names;
    for (auto child = code.GetFirstChild(); !child.IsNull(); child = code.GetNextChild()) {
        const auto& element = dynamic_cast<AnyXMLDocObjectC&>(*child.Get());
        names += element.GetName().ToUtf8() + " ";
        EXPECT_EQ(element.GetText(), awkward);
        EXPECT_EQ(element.GetAttribute("v"), awkward);
    }
    EXPECT_EQ(names, "First Second ");
    EXPECT_EQ(code.GetText(), awkward);

    // The path leads through rules.xml, a file and not a folder, so writing must fail.
    XML::WriterC nowhere(m_path + L"/none/rules.xml");
    EXPECT_THROW(nowhere.Finish(), std::runtime_error);
}

TEST_F(Markup, SurvivesDamagedFiles)
{
    // Walk without an argument reads the copy at the path and does not overwrite it. Its result is
    // ignored, since a damaged copy may be either read or refused.
    TST::ReadDamagedCopies("<r version='1.1'><Rules><Value v='1'>A</Value><Value/></Rules></r>", m_path.ToUtf8(),
                           [this] { Walk(); });
}

}  // namespace
