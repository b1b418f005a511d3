/*
 * Compares two JSON trees and collects the differences, each with the path to its place. The
 * expected tree leads: its type at each point selects the comparison, and arrays and objects
 * recurse through Compare. Differences do not stop the walk, so one run can report several.
 */
#include "calculations/comparison.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace kavel {
namespace {

class Comparer {
 public:
  explicit Comparer(const Tolerance& tolerance) : tolerance_(tolerance) {}

  // Strings, booleans and null must match exactly; the tolerance applies to numbers alone.
  void Compare(const Json& actual, const Json& expected, const std::string& path) {
    if (expected.is_number()) {
      CompareNumbers(actual, expected, path);
    } else if (expected.is_array()) {
      CompareArrays(actual, expected, path);
    } else if (expected.is_object()) {
      CompareObjects(actual, expected, path);
    } else if (actual != expected) {
      ReportInstead(actual, expected, path);
    }
  }

  // Moves the result out, so it can be called only on a comparer that is given up.
  Comparison Result() && { return std::move(result_); }

 private:
  void CompareNumbers(const Json& actual, const Json& expected, const std::string& path) {
    if (!actual.is_number()) {
      return Report(path + ": number expected, got " + CompactText(actual));
    }
    const double wanted = expected.get<double>();
    const double error = std::fabs(actual.get<double>() - wanted);
    // A NaN error is recorded as infinity, and later numbers cannot lower it again.
    result_.max_error = std::isnan(error) ? std::numeric_limits<double>::infinity()
                                          : std::max(result_.max_error, error);
    // Written as a negation so that a NaN error, for which every comparison is false, is reported.
    // With an absolute tolerance of 0.01 and a relative one of 0.001, an expected 100 allows an
    // error of 0.11.
    if (!(error <= tolerance_.absolute + tolerance_.relative * std::fabs(wanted))) {
      ReportInstead(actual, expected, path);
    }
  }

  void CompareArrays(const Json& actual, const Json& expected, const std::string& path) {
    // A different length is reported once for the whole array, and its elements are not compared.
    if (!actual.is_array() || actual.size() != expected.size()) {
      return ReportInstead(actual, expected, path);
    }
    for (std::size_t i = 0; i < expected.size(); ++i) {
      Compare(actual[i], expected[i], path + "[" + std::to_string(i) + "]");
    }
  }

  void CompareObjects(const Json& actual, const Json& expected, const std::string& path) {
    if (!actual.is_object()) {
      return Report(path + ": object expected, got " + CompactText(actual));
    }
    // Only the expected members are visited, so extra members in `actual` are not differences.
    for (const auto& [key, member] : expected.items()) {
      // The root has an empty path, so its members get no leading dot, as in "models[2].id".
      const std::string member_path = path.empty() ? key : path + "." + key;
      const auto found = actual.find(key);
      if (found == actual.end()) {
        Report(member_path + ": missing");
      } else {
        Compare(*found, member, member_path);
      }
    }
  }

  void ReportInstead(const Json& actual, const Json& expected, const std::string& path) {
    Report(path + ": " + CompactText(actual) + " instead of " + CompactText(expected));
  }
  void Report(std::string difference) { result_.differences.push_back(std::move(difference)); }

  Tolerance tolerance_;
  Comparison result_;
};

}  // namespace

Comparison CompareJsonWithTolerance(const Json& actual, const Json& expected,
                                    const Tolerance& tolerance) {
  Comparer comparer(tolerance);
  comparer.Compare(actual, expected, "");
  return std::move(comparer).Result();
}

}  // namespace kavel
