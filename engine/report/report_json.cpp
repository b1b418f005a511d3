/*
 * Converts a report to JSON text and back. WriteRecord and ReadRecord walk the same VisitMembers
 * lists and recurse from the report into its sections and their blocks, so a member added to a
 * list is both stored and loaded. Loading checks the format and version first, then fills a
 * default report, and last lets IsConsistent turn down repeated ids and options out of range. The
 * caller gets a complete report or nullopt, never a partly read one.
 */
#include "engine/report/report_json.h"

#include <algorithm>
#include <concepts>
#include <set>
#include <stdexcept>

#include "engine/base/json.h"

namespace kavel {
namespace {

constexpr char kFormat[] = "kavel.report";
constexpr int kVersion = 1;
// 1 << 30 is 1,073,741,824, about half of what an int32 holds, so a loaded next_id can rise as far
// again before it overflows.
constexpr std::int32_t kHighestId = 1 << 30;  // leaves the counter room to grow

// Ignores const, so that one VisitMembers serves WriteRecord's const record and ReadRecord's
// mutable one.
template <class Value, class Record>
concept Is = std::same_as<std::remove_const_t<Value>, Record>;

// Each record lists its members once, for writing and for reading.
void VisitMembers(Is<ReportBlock> auto& block, const auto& visit) {
  // Stored documents contain these keys: under another spelling, ReadRecord would miss the old
  // member and silently keep the default.
  visit("id", block.id);
  visit("kind", block.kind);
  visit("text", block.text);
  visit("caption", block.caption);
  visit("look", block.look);
  visit("shape", block.shape);
  visit("frame_layout", block.frame_layout);
  visit("cameras", block.cameras);
  visit("test_pattern", block.test_pattern);
  visit("projector_alone", block.projector_alone);
  visit("frames_per_row", block.frames_per_row);
  visit("test_pattern_on_all", block.test_pattern_on_all);
  visit("only_viewed_projector", block.only_viewed_projector);
  visit("source", block.source);
  visit("expand_stacks", block.table.expand_stacks);
  visit("flag_shift_range", block.table.flag_shift_range);
}

void VisitMembers(Is<ReportSection> auto& section, const auto& visit) {
  visit("id", section.id);
  visit("title", section.title);
  visit("new_page", section.new_page);
  visit("blocks", section.blocks);
}

void VisitMembers(Is<Report> auto& report, const auto& visit) {
  visit("title", report.title);
  visit("venue", report.venue);
  visit("client", report.client);
  visit("dates", report.dates);
  visit("report_version", report.version);  // "version" is that of the format
  visit("summary", report.summary);
  visit("show_header", report.show_header);
  visit("next_id", report.next_id);
  visit("sections", report.sections);
}

template <class Value>
concept IsRecordList = Is<Value, std::vector<ReportBlock>> || Is<Value, std::vector<ReportSection>>;

template <class Record>
Json WriteRecord(const Record& record) {
  Json json;
  VisitMembers(record, [&]<class Value>(const char* key, const Value& value) {
    if constexpr (IsRecordList<Value>) {
      json[key] = Json::array();
      for (const auto& item : value) json[key].push_back(WriteRecord(item));
    } else {
      json[key] = value;
    }
  });
  return json;
}

// A missing member keeps its default, so that older reports load. Throws if one has another type.
template <class Record>
void ReadRecord(const Json& json, Record& record) {
  VisitMembers(record, [&]<class Value>(const char* key, Value& value) {
    // Must come first: operator[] on a const Json requires that the key exists.
    if (!json.contains(key)) return;
    const Json& member = json[key];
    if constexpr (IsRecordList<Value>) {
      // get_ref throws unless the member is an array; a plain loop would also accept an object or
      // a single value.
      for (const Json& item : member.get_ref<const Json::array_t&>()) {
        ReadRecord(item, value.emplace_back());
      }
    } else if constexpr (std::is_enum_v<Value> || std::same_as<Value, std::int32_t>) {
      // An enum can hold a number that has no enumerator, so HasKnownOptions has to check ranges
      // afterwards.
      value = Value{JsonInteger(member)};
    } else {
      member.get_to(value);
    }
  });
}

template <class Enum>
bool IsBelow(Enum value, int count) {
  return value >= Enum{0} && value < Enum{count};
}

bool HasKnownOptions(const ReportBlock& block) {
  return IsBelow(block.kind, kBlockKindCount) && IsBelow(block.look, kRenderLookCount) &&
         IsBelow(block.shape, kFrameShapeCount) && IsBelow(block.source, kTableSourceCount) &&
         block.frames_per_row >= 1 && block.frames_per_row <= kMostFramesPerRow;
}

// The editor finds sections and blocks by id, so ids must be unique now and in future.
bool IsConsistent(const Report& report) {
  // Sections and blocks share this one set: a section 2 and a block 2 make the report
  // inconsistent.
  std::set<std::int32_t> ids;
  const auto is_new = [&](std::int32_t id) {
    // With next_id 5, ids 1 to 4 pass and 5 fails, since the counter would hand it out again.
    return id > 0 && id < report.next_id && ids.insert(id).second;
  };
  const auto is_sound = [&](const ReportBlock& block) {
    return is_new(block.id) && HasKnownOptions(block);
  };
  return report.next_id > 0 && report.next_id <= kHighestId &&
         std::ranges::all_of(report.sections, [&](const ReportSection& section) {
           return is_new(section.id) && std::ranges::all_of(section.blocks, is_sound);
         });
}

}  // namespace

std::string ReportToJson(const Report& report) {
  Json json = WriteRecord(report);
  json["format"] = kFormat;
  json["version"] = kVersion;
  // Compact, with UTF-8 kept as it is. Invalid UTF-8 becomes the replacement character, where the
  // default handler would throw.
  return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}

std::optional<Report> ReportFromJson(std::string_view text) {
  Report report;
  try {
    const Json json = Json::parse(text);
    // at() throws for a missing key or a text that is no object, which the catch below turns into
    // nullopt.
    if (json.at("format") != kFormat || json.at("version") != kVersion) return std::nullopt;
    ReadRecord(json, report);
  } catch (const std::exception&) {
    return std::nullopt;
  }
  return IsConsistent(report) ? std::optional(std::move(report)) : std::nullopt;
}

}  // namespace kavel
