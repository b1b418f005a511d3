// Parses image-circle polygons, which the catalogue stores as JSON text. Use it only on the thread
// that owns its connection.
#pragma once

#include <string>
#include <vector>

#include "engine/catalogue/storage/sqlite_statement.h"
#include "engine/math/vector3d.h"

namespace kavel {

// SQLite's JSON functions define the result, but take seconds for a whole catalogue. Polygons in
// the usual format therefore take a fast path that yields the same numbers; all others go through
// SQLite.
class PolygonReader {
 public:
  explicit PolygonReader(sqlite3* database);

  // Returns the array elements that have both "x" and "y", in order. More than 1000 are thinned
  // out; invalid JSON gives none. Throws CatalogueReadError if SQLite fails for another reason.
  std::vector<Point2> Read(const std::string& polygon);

 private:
  bool ReadUsualForm(const std::string& polygon);
  bool ReadNumber(const char*& at, double& value);
  double SqliteNumber(std::string_view number);
  void ReadThroughSqlite(const std::string& polygon);

  SqliteStatement points_statement_;
  SqliteStatement number_statement_;
  std::vector<Point2> points_;  // the current polygon; the buffer is reused
};

}  // namespace kavel
