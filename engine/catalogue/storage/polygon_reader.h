// The points of image-circle polygons, kept in the catalogue as JSON text. Belongs to the thread
// that uses its connection.
#pragma once

#include <string>
#include <vector>

#include "engine/catalogue/storage/sqlite_statement.h"
#include "engine/math/vector3d.h"

namespace kavel {

// SQLite's JSON functions define what the points are, but take seconds for a whole catalogue. So
// polygons of the usual form are read directly, to the same numbers; all others go through SQLite.
class PolygonReader {
 public:
  explicit PolygonReader(sqlite3* database);

  // The elements of a JSON array that have both "x" and "y", in order. Text that is no valid JSON
  // has none, nor has a polygon of more than 1000. Throws CatalogueReadError when SQLite fails for
  // another reason.
  std::vector<Point2> Read(const std::string& polygon);

 private:
  bool ReadUsualForm(const std::string& polygon);
  bool ReadNumber(const char*& at, double& value);
  double SqliteNumber(std::string_view number);
  void ReadThroughSqlite(const std::string& polygon);

  SqliteStatement points_statement_;
  SqliteStatement number_statement_;
  std::vector<Point2> points_;  // of the current polygon; its memory serves the next one too
};

}  // namespace kavel
