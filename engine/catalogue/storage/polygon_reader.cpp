#include "engine/catalogue/storage/polygon_reader.h"

#include <array>
#include <cfloat>
#include <cstdint>
#include <cstdlib>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "engine/catalogue/storage/catalogue_loader.h"
#include "engine/placement/polygon.h"

namespace kavel {
namespace {

// The lens-shift searches take time quadratic in the number of corners.
constexpr std::size_t kMostCorners = 1000;

// These three advance `at` past a token and any leading white space. The text is NUL-terminated.
void SkipSpace(const char*& at) {
  while (*at == ' ' || *at == '\t' || *at == '\n' || *at == '\r') ++at;
}

bool Skip(const char*& at, char sign) {
  if (*at != sign) SkipSpace(at);
  if (*at != sign) return false;
  ++at;
  return true;
}

bool SkipName(const char*& at, char name) {
  if (!Skip(at, '"') || at[0] != name || at[1] != '"') return false;
  at += 2;
  return Skip(at, ':');
}

// A JSON number: digits x 10^exponent.
struct Decimal {
  bool negative = false;
  std::int64_t digits = 0;
  int digit_count = 0;  // excluding leading zeros
  int exponent = 0;

  void Add(char digit) {
    if (digit_count < 18) digits = digits * 10 + (digit - '0');
    digit_count += digits != 0;
  }
};

bool ReadExponent(const char*& at, int& exponent) {
  const bool negative = *at == '-';
  if (negative || *at == '+') ++at;
  if (!IsDigit(*at)) return false;
  int value = 0;
  for (; IsDigit(*at); ++at) {
    if (value < 10000) value = value * 10 + (*at - '0');
  }
  exponent += negative ? -value : value;
  return true;
}

bool ReadDecimal(const char*& at, Decimal& number) {
  number.negative = *at == '-';
  if (number.negative) ++at;
  if (!IsDigit(*at) || (*at == '0' && IsDigit(at[1]))) return false;
  while (IsDigit(*at)) number.Add(*at++);
  if (*at == '.') {
    const char* const fraction = ++at;
    while (IsDigit(*at)) number.Add(*at++);
    if (at == fraction) return false;
    number.exponent = static_cast<int>(fraction - at);
  }
  if (*at != 'e' && *at != 'E') return true;
  return ReadExponent(++at, number.exponent);
}

// Powers of ten that a long double holds exactly.
constexpr std::array<long double, 28> kPowersOfTen = {
    1e0L,  1e1L,  1e2L,  1e3L,  1e4L,  1e5L,  1e6L,  1e7L,  1e8L,  1e9L,
    1e10L, 1e11L, 1e12L, 1e13L, 1e14L, 1e15L, 1e16L, 1e17L, 1e18L, 1e19L,
    1e20L, 1e21L, 1e22L, 1e23L, 1e24L, 1e25L, 1e26L, 1e27L};
static_assert(LDBL_MANT_DIG >= 64);

// Returns false if SQLite's rounding might differ from the nearest double.
bool ToDouble(const Decimal& number, double& value) {
  const std::size_t power = static_cast<std::size_t>(std::abs(number.exponent));
  if (number.digit_count > 18 || power >= kPowersOfTen.size()) return false;
  if (number.digits == 0 && number.negative) return false;  // SQLite may drop the sign
  const long double digits = number.digits;
  const long double exact =
      number.exponent < 0 ? digits / kPowersOfTen[power] : digits * kPowersOfTen[power];
  constexpr long double kRoundingError = 0x1p-62L;
  value = static_cast<double>(exact * (1 + kRoundingError));
  if (value != static_cast<double>(exact * (1 - kRoundingError))) return false;
  if (number.negative) value = -value;
  return true;
}

}  // namespace

PolygonReader::PolygonReader(sqlite3* database)
    : points_statement_(
          database,
          "SELECT json_extract(value, '$.x'), json_extract(value, '$.y') FROM json_each(?)"),
      number_statement_(database, "SELECT json_extract(?, '$')") {}

std::vector<Point2> PolygonReader::Read(const std::string& polygon) {
  // If SQLite lacks the JSON functions, all polygons are empty.
  if (polygon.empty() || !points_statement_) return {};
  points_.clear();
  if (!ReadUsualForm(polygon)) ReadThroughSqlite(polygon);
  return ThinnedPolygon(points_, kMostCorners);
}

// Parses an array of objects that have exactly the numbers x and y, in that order.
bool PolygonReader::ReadUsualForm(const std::string& polygon) {
  const char* at = polygon.c_str();
  if (!Skip(at, '[')) return false;
  do {
    Point2 point;
    if (!Skip(at, '{') || !SkipName(at, 'x') || !ReadNumber(at, point.x) || !Skip(at, ',') ||
        !SkipName(at, 'y') || !ReadNumber(at, point.y) || !Skip(at, '}')) {
      return false;
    }
    points_.push_back(point);
  } while (Skip(at, ','));
  if (!Skip(at, ']')) return false;
  SkipSpace(at);
  return *at == '\0';
}

bool PolygonReader::ReadNumber(const char*& at, double& value) {
  SkipSpace(at);
  const char* const start = at;
  Decimal number;
  if (!ReadDecimal(at, number)) return false;
  if (!ToDouble(number, value)) {
    value = SqliteNumber({start, static_cast<std::size_t>(at - start)});
  }
  return true;
}

// SQLite's JSON functions depend on the locale: with a decimal comma they would drop all fractions.
double PolygonReader::SqliteNumber(std::string_view number) {
  const CLocaleScope c_locale;
  number_statement_.Reset();
  number_statement_.Bind(1, number);
  if (!number_statement_.Step()) throw CatalogueReadError("unable to read a polygon");
  return number_statement_.Real(0);
}

void PolygonReader::ReadThroughSqlite(const std::string& polygon) {
  const CLocaleScope c_locale;
  points_.clear();
  points_statement_.Reset();
  points_statement_.Bind(1, polygon);
  while (points_statement_.Step()) {
    if (points_statement_.IsNull(0) || points_statement_.IsNull(1)) continue;
    points_.push_back({points_statement_.Real(0), points_statement_.Real(1)});
  }
  // SQLite reports invalid JSON as SQLITE_ERROR.
  if (points_statement_.Code() != SQLITE_DONE && points_statement_.Code() != SQLITE_ERROR) {
    throw CatalogueReadError("unable to read a polygon");
  }
}

}  // namespace kavel
