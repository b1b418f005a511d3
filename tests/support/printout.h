// Hangs projectors from the report's printed tables alone, as a crew does.
#pragma once

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <cstdlib>
#include <numbers>
#include <string>
#include <utility>
#include <vector>

#include "engine/report/tables.h"
#include "host/values/vector.h"

namespace kavel {

// One machine, set up as its rows say. Centimetres.
struct Hung {
  host::Vector lens;
  host::Vector right = {1, 0, 0};
  host::Vector up = {0, 1, 0};
  host::Vector forward = {0, 0, 1};
  // Top left, top right, bottom right, bottom left.
  std::array<host::Vector, 4> picture = {};
  double miss = 0;  // by which the printed picture lies beside the planned one
};

inline void ExpectPictureAt(const std::array<host::Vector, 4>& planned, const Hung& machine) {
  for (std::size_t i = 0; i < planned.size(); ++i) {
    // Sizes are printed to 1 cm, angles to 0.01 degrees.
    EXPECT_NEAR(Length(machine.picture[i] - planned[i]), machine.miss,
                1.2 + 3e-4 * Length(planned[i] - machine.lens));
  }
}

// The tables of a scene with one projector.
class Printout {
 public:
  explicit Printout(ReportScene scene) : scene_(std::move(scene)) {}

  // 0 for a cell without a number.
  double Figure(TableSource source, std::size_t row, std::size_t column) const {
    return std::atof(
        FillReportTable(source, scene_).rows.at(row).cells.at(column + 2).text.c_str());
  }

  std::vector<Hung> Machines() const {
    const std::size_t rows = FillReportTable(TableSource::kPlacement, scene_).rows.size();
    std::vector<Hung> machines;
    for (std::size_t row = rows > 1; row < rows; ++row) machines.push_back(Hang(row));
    return machines;
  }

 private:
  // Turns `a` towards `b`.
  static void Turn(host::Vector& a, host::Vector& b, double degrees) {
    const double c = std::cos(degrees * std::numbers::pi / 180);
    const double s = std::sin(degrees * std::numbers::pi / 180);
    const host::Vector turned = a * c + b * s;
    b = b * c - a * s;
    a = turned;
  }

  // The percentage after `axis` in the note on fixed offsets.
  double FixedOffset(const std::string& axis) const {
    for (const ReportCell& note : FillReportTable(TableSource::kLensShift, scene_).notes) {
      if (note.text.starts_with("Off-centre")) {
        return std::atof(note.text.c_str() + note.text.find(axis) + axis.size());
      }
    }
    return 0;
  }

  Hung Hang(std::size_t row) const {
    const auto place = [&](int column) { return Figure(TableSource::kPlacement, row, column); };
    const auto shift = [&](int column) { return Figure(TableSource::kLensShift, row, column); };
    const auto size = [&](int column) { return 100 * Figure(TableSource::kSurfaces, 0, column); };
    Hung hung = {.lens = host::Vector(place(0), place(1), place(2)) * 100, .miss = shift(2)};
    Turn(hung.right, hung.forward, place(3));
    Turn(hung.forward, hung.up, place(4));
    Turn(hung.up, hung.right, place(5));
    const host::Vector across = hung.right * (size(1) / 2);
    const host::Vector high = hung.up * (size(2) / 2);
    const host::Vector middle = hung.lens + hung.forward * size(0) +
                                across * ((shift(0) + FixedOffset(" H ")) / 100) +
                                high * ((shift(1) + FixedOffset(" V ")) / 100);
    hung.picture = {middle - across + high, middle + across + high, middle + across - high,
                    middle - across - high};
    return hung;
  }

  ReportScene scene_;
};

}  // namespace kavel
