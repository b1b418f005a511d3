// The build runs this program to make the sample catalogue file.
#include <exception>
#include <iostream>

#include "data/sample_catalogue.h"

int main(int count, char** arguments) {
  if (count != 3) {
    std::cerr << "usage: make_sample_catalogue DATA_FOLDER DATABASE\n";
    return 2;
  }
  try {
    kavel::BuildSampleCatalogue(arguments[1], arguments[2]);
  } catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
  }
  return 0;
}
