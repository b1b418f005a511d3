/*
 * Writes description files into a scratch folder, links a module that reads them as its resources,
 * and checks what descriptions then hold. The files must be written before Start, because they are
 * read while the module is being linked. Descriptions are afterwards loaded by file name, or by a
 * plugin id that was registered for that name. Broken files do not stop the link; they show up as
 * lines on the console.
 */
#include "host/plugins/description.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "host/driver/session.h"
#include "host/plugins/registration.h"
#include "host/system/console.h"
#include "host/system/faults.h"
#include "host/values/custom_data.h"
#include "tests/support/scratch_folder.h"

namespace host {
namespace {

// A module that does nothing but read its resources.
bool Start() {
  return true;
}
void End() {}
// Reading the resources in reply to the first message makes the link depend on it: a false result
// here would make Start fail.
bool Answer(std::int32_t id, void*) {
  return id == kMessageInitSystem && GeResource::Init();
}
constexpr ModuleFunctions kReader = {Start, End, Answer};

class DescriptionTest : public testing::Test {
 protected:
  DescriptionTest() { std::filesystem::create_directories(folder_.Path() / "res/description"); }

  void Write(const std::string& name, const std::string& text) {
    folder_.Write("res/description/" + name + ".json", text);
  }
  // The assertion ends just this helper, not the test that calls it.
  void Start() { ASSERT_EQ(session_.LinkModule(kReader, folder_.Path()), ""); }

  // Declared before the session, so that the session ends while the folder is still there.
  kavel::ScratchFolder folder_;
  Session session_;
};

TEST_F(DescriptionTest, HoldsWhatTheFileStates) {
  Write("lamp", R"([
    {"id": 10, "type": "group", "name": "Lamp", "columns": 2, "entries": [
      {"id": 11, "type": "float", "name": "Beam", "short_name": "B", "unit": "angle", "min": 0.5},
      {"id": 12, "type": "int32", "name": "Kind", "cycle": [[0, "Spot"], [3, "Flood 90°"]]}
    ]},
    {"id": 13, "type": "bool", "name": "On", "hide": true}
  ])");
  Start();
  // No file has this name, so the id stays free for the registration that follows.
  EXPECT_FALSE(RegisterDescription(1000123, "lantern"));
  ASSERT_TRUE(RegisterDescription(1000123, "lamp"));
  Description description;
  ASSERT_TRUE(description.LoadDescription(1000123));

  // Nested entries are stored in one flat list in the order of the file: group 10, then 11 and 12,
  // then 13. Each keeps the id of its group instead of a place in a tree.
  ASSERT_EQ(description.Entries().size(), 4u);
  EXPECT_EQ(description.Entries()[1].group, 10);
  EXPECT_EQ(description.Entries()[1].type, ParameterType::kFloat);
  EXPECT_EQ(description.GetParameter(10)->GetInt32(DESC_COLUMNS), 2);
  const BaseContainer& beam = *description.GetParameter(11);
  EXPECT_EQ(beam.GetString(DESC_SHORT_NAME), "B");
  EXPECT_EQ(beam.GetInt32(DESC_UNIT), static_cast<std::int32_t>(ParameterUnit::kAngle));
  EXPECT_EQ(beam.GetFloat(DESC_MINIMUM), 0.5);
  // A limit that the file leaves out is absent, which differs from a limit of 0.
  EXPECT_FALSE(beam.Has(DESC_MAXIMUM));
  // A cycle becomes a container whose keys are the numbers from the file, so 3 leads to its label
  // although it is the second item.
  EXPECT_EQ(description.GetParameter(12)->GetContainer(DESC_CYCLE).GetString(3), "Flood 90°");
  EXPECT_TRUE(description.GetParameter(13)->GetBool(DESC_HIDE));
  EXPECT_EQ(description.GetParameter(99), nullptr);
}

TEST_F(DescriptionTest, ANodeShowsTheOneItsClassNames) {
  Write("lamp", R"([{"id": 10, "type": "bool"}])");
  Start();
  const auto allocate = [] { return std::make_unique<ObjectData>(); };
  RegisterObjectPlugin({.id = 1000123, .allocate = allocate, .description = "lamp"});
  RegisterObjectPlugin({.id = 1000124, .allocate = allocate, .description = "lantern"});
  for (const std::int32_t type : {1000123, 1000124}) {
    const auto object = BaseObject::Alloc(type);
    Description description;
    // The class that names a missing file still registers and allocates; what fails is asking its
    // node for the description, which then stays empty.
    EXPECT_EQ(object->GetNodeData()->GetDDescription(*object, description), type == 1000123);
    EXPECT_EQ(description.Entries().size(), type == 1000123 ? 1u : 0u);
  }
}

TEST_F(DescriptionTest, ChangesStayInTheCopy) {
  Write("lamp", R"([{"id": 10, "type": "group"}, {"id": 11, "type": "button"}])");
  Start();
  Description description;
  ASSERT_TRUE(description.LoadDescription("lamp"));
  // Written into this description alone; the one loaded below must not have it.
  description.GetParameter(11)->SetData(DESC_HIDE, true);
  // The group has to exist before an entry can name it, so 20 is added ahead of 21.
  EXPECT_TRUE(description.AddEntry({.id = 20, .type = ParameterType::kGroup, .group = 10}));
  EXPECT_TRUE(description.AddEntry({.id = 21, .group = 20}));
  EXPECT_FALSE(description.AddEntry({.id = 21, .group = 20}));  // id is taken
  // The id 11 exists, but it is a button, and an entry can be put into groups only.
  EXPECT_FALSE(description.AddEntry({.id = 22, .group = 11}));  // no such group

  Description fresh;
  ASSERT_TRUE(fresh.LoadDescription("lamp"));
  EXPECT_EQ(fresh.Entries().size(), 2u);
  EXPECT_FALSE(fresh.GetParameter(11)->Has(DESC_HIDE));

  RegisterDescription(1000123, "lamp");
  MakeFail(Fault::kDescription, 1000123);
  // The load by id meets the fault although the id is registered and its file is valid.
  EXPECT_FALSE(fresh.LoadDescription(1000123));
}

TEST_F(DescriptionTest, AnInvalidFileIsSkippedAndNamed) {
  // Five of the six files are wrong, each in its own way: broken JSON, an unknown type, a repeated
  // id, an unknown key, and entries below something that is not a group. The file e is valid and
  // must load in spite of its neighbours.
  Write("a", "[");
  Write("b", R"([{"id": 1, "type": "knob"}])");
  Write("c", R"([{"id": 1, "type": "bool"}, {"id": 1, "type": "bool"}])");
  Write("d", R"([{"id": 1, "type": "bool", "colour": 3}])");
  Write("e", R"([{"id": 1, "type": "bool"}])");
  Write("f", R"([{"id": 1, "type": "bool", "entries": [{"id": 2, "type": "bool"}]}])");
  Start();
  Description description;
  EXPECT_FALSE(description.LoadDescription("a"));
  EXPECT_FALSE(description.LoadDescription("d"));
  EXPECT_TRUE(description.LoadDescription("e"));
  const std::vector<ConsoleLine> lines = ConsoleLines();
  // One line for each broken file, in the order of their names. As e adds none, f is the fifth
  // line, with index 4.
  ASSERT_EQ(lines.size(), 5u);
  EXPECT_EQ(lines[1].text, "The description b.json cannot be read: unknown name \"knob\"");
  EXPECT_EQ(lines[2].text, "The description c.json cannot be read: the id 1 is used twice");
  EXPECT_EQ(lines[4].text,
            "The description f.json cannot be read: 1 has entries but is not a group");
}

// The least that a data type needs in order to be registered; no value of it is stored or compared
// here.
class DialType : public RecordDataType<double> {
 public:
  DialType() : RecordDataType({1900010}, "DIAL") {}

 private:
  int CompareRecords(const double&, const double&) const override { return 0; }
  bool WriteRecord(const double&, HyperFile&) const override { return true; }
  bool ReadRecord(double&, HyperFile&, std::int32_t) const override { return true; }
};

TEST_F(DescriptionTest, NamesADataTypeThatIsRegisteredLater) {
  Write("lamp", R"([{"id": 10, "type": "custom", "data_type": "DIAL", "gui": "DIALGUI"}])");
  Start();
  // The file was read in Start, when no type was called DIAL yet. The name therefore has to be
  // resolved no earlier than the description is loaded, where it turns into the id 1900010.
  ASSERT_TRUE(RegisterCustomDataTypePlugin({.instance = std::make_unique<DialType>()}));
  Description description;
  ASSERT_TRUE(description.LoadDescription("lamp"));
  EXPECT_EQ(description.GetParameter(10)->GetInt32(DESC_DATA_TYPE), 1900010);
  EXPECT_EQ(description.GetParameter(10)->GetString(DESC_CUSTOM_GUI), "DIALGUI");
}

}  // namespace
}  // namespace host
