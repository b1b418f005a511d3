// Replaces the sync system calls in every test program: tests do not need durable files, and
// syncing is slow on a busy disk.
extern "C" int fsync(int) {
  return 0;
}
extern "C" int fdatasync(int) {
  return 0;
}
