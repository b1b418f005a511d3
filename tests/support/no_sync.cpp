// Stands in for the system's calls in every test program: no test needs its files to outlive a
// power cut, and a busy disk takes long to promise that.
extern "C" int fsync(int) {
  return 0;
}
extern "C" int fdatasync(int) {
  return 0;
}
