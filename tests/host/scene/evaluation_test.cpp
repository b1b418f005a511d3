/*
 * Runs ExecutePasses on small scenes and reads back the caches, build counts and dirty counters it
 * leaves on the objects. The first tests use the fixture's shelf and plain cubes. The later ones
 * register Watchman, whose static log and hooks let a test body decide what an object does in the
 * middle of a pass. These statics outlive a test, so the WatchmanTest constructor resets them. The
 * last two tests expect the process to die, not a call to fail.
 */
#include "host/scene/evaluation.h"

#include <thread>

#include "tests/host/scene/scene_fixture.h"

namespace host {
namespace {

using EvaluationTest = SceneTest;

int Builds(const BaseObject* object) {
  return object->GetEvaluationLog().builds;
}

TEST_F(EvaluationTest, BuildsGeneratorsInsideGenerators) {
  BaseObject* shelf = Add(kShelf, "shelf");
  shelf->SetRelPos({100, 0, 0});
  shelf->SetParameter(SHELF_HAS_INNER, true);
  document_->ExecutePasses();

  BaseObject* root = shelf->GetCache();
  ASSERT_NE(root, nullptr);
  EXPECT_EQ(root->GetUp(), nullptr);
  EXPECT_EQ(root->GetDocument(), document_.get());
  // The second board has level 1, so Shelf places it at y = 30.0 * 1. The shelf's own x of 100 is
  // added on top: matrices inside a cache include the generator's position.
  EXPECT_EQ(root->GetDown()->GetNext()->GetMg().off, Vector(100, 30, 0));
  // Shelf appends the inner shelf after its boards. The inner one starts with SHELF_HAS_INNER
  // false from Init, so the nesting ends there.
  BaseObject* inner = root->GetDownLast();
  ASSERT_EQ(inner->GetType(), kShelf);
  // Three generators deep: the inner shelf's cache is a null, its first child is a cube, and that
  // cube has a polygon cache of its own.
  BaseObject* board = inner->GetCache()->GetDown()->GetCache();
  ASSERT_EQ(board->GetType(), Opolygon);
  EXPECT_EQ(board->GetRad(), Vector(100));
  EXPECT_EQ(board->GetMg().off, Vector(100, 0, 0));
  EXPECT_EQ(document_->GetFirstObject()->GetNext(), nullptr) << "caches are no part of the scene";
}

TEST_F(EvaluationTest, TurnsACubesSidesOutwards) {
  Owned<BaseObject> cube = BaseObject::Alloc(Ocube);
  cube->SetParameter(CUBE_SIZE, Vector(2, 4, 6));
  BaseObject* object = document_->InsertObject(std::move(cube));
  document_->ExecutePasses();
  // The cast holds because a cube's cache is the mesh itself, with no null above it as in a shelf.
  auto* mesh = static_cast<PolygonObject*>(object->GetCache());
  ASSERT_EQ(mesh->GetPolygonCount(), 6);
  const Vector* points = mesh->GetPointR();
  for (int i = 0; i < 6; ++i) {
    const CPolygon& side = mesh->GetPolygonR()[i];
    // The order a, b, c fixes the direction of this normal. The cube surrounds the origin, so the
    // middle of a side also points outwards, and a positive dot product means that both agree.
    const Vector normal = Cross(points[side.b] - points[side.a], points[side.c] - points[side.a]);
    const Vector middle = (points[side.a] + points[side.c]) * 0.5;
    // The diagonals of a rectangle share their midpoint. Corners listed in a crossing order would
    // make a-c an edge and fail here.
    EXPECT_EQ(middle, (points[side.b] + points[side.d]) * 0.5);
    EXPECT_GT(Dot(normal, middle), 0);
  }
}

TEST_F(EvaluationTest, BuildsOnlyWhatChanged) {
  constexpr int kObjects = 10000;
  BaseObject* last = nullptr;
  for (int i = 0; i < kObjects; ++i) {
    // Inserting after the last object keeps the setup linear; Add would walk the whole list for
    // each of the 10000 objects.
    last = document_->InsertObject(BaseObject::Alloc(i % 2 == 0 ? kShelf : Ocube), nullptr, last);
  }
  const auto all_builds = [&] {
    int builds = 0;
    // Walks the top level alone, so the cubes that shelves build inside their caches are not
    // counted.
    for (BaseObject* each = document_->GetFirstObject(); each; each = each->GetNext()) {
      builds += Builds(each);
    }
    return builds;
  };
  document_->ExecutePasses();
  EXPECT_EQ(all_builds(), kObjects);
  document_->ExecutePasses();
  EXPECT_EQ(all_builds(), kObjects);

  BaseObject* shelf = document_->GetFirstObject();
  // Read before the direct write, so the comparison at the end covers the write, the cache mark
  // and the rebuild together.
  const std::uint32_t hierarchical = document_->GetHDirty(-1);
  shelf->GetDataInstance()->SetData(SHELF_LEVELS, 5);
  document_->ExecutePasses();
  EXPECT_EQ(Builds(shelf), 1) << "a direct write marks nothing";
  shelf->SetDirty(DIRTYFLAGS_CACHE);
  // A pass without caches must leave the mark in place, because the next full pass relies on it to
  // build.
  document_->ExecutePasses({.caches = false});
  EXPECT_EQ(Builds(shelf), 1);
  document_->ExecutePasses();
  EXPECT_EQ(Builds(shelf), 2);
  // One shelf was rebuilt and its neighbours were left alone: 10000 + 1.
  EXPECT_EQ(all_builds(), kObjects + 1);
  EXPECT_EQ(document_->GetHDirty(-1), hierarchical) << "a build is no change of the scene";
}

// Logs its calls and returns what the test configures.
class Watchman : public ObjectData {
 public:
  bool AddToExecution(BaseObject& object, PriorityList& list) override {
    // Listed out of order so that the pass has to sort them. The host builds caches after 4999 and
    // before 5001, which puts two entries before the builds and one after.
    for (std::int32_t priority : {5001, 1000, 4999}) list.push_back({&object, priority});
    return true;
  }
  void Execute(BaseObject& object, BaseDocument&, std::int32_t priority) override {
    calls.push_back(std::to_string(priority) + object.GetName().Utf8());
    if (on_execute) on_execute(object, priority);
  }
  VirtualObjects GetVirtualObjects(BaseObject& object, const HierarchyHelp* help) override {
    // Logged before the hook runs, so a build that keeps the old cache still shows up as a call.
    calls.push_back("build" + object.GetName().Utf8());
    return on_build(object, *help);
  }

  // Static because the host allocates the Watchman objects through the plugin, which leaves a test
  // no instance to configure. The hooks may hold references to a test's locals and must not run
  // once that test has ended.
  static inline std::vector<std::string> calls;
  static inline std::function<void(BaseObject&, std::int32_t)> on_execute;
  static inline std::function<VirtualObjects(BaseObject&, const HierarchyHelp&)> on_build;
};

class WatchmanTest : public SceneTest {
 protected:
  static constexpr std::int32_t kWatchman = 1900010;

  WatchmanTest() {
    RegisterObjectPlugin({.id = kWatchman,
                          .name = "Watchman",
                          .flags = OBJECT_GENERATOR | OBJECT_CALL_ADDEXECUTION,
                          .allocate = [] { return std::make_unique<Watchman>(); }});
    Watchman::calls.clear();
    Watchman::on_execute = nullptr;
    // Keep leaves the cache as it is, so tests that care about execution alone need no build hook.
    Watchman::on_build = [](BaseObject&, const HierarchyHelp&) { return VirtualObjects::Keep(); };
  }
};

TEST_F(WatchmanTest, RunsByPriorityWithTheCachesInBetween) {
  Add(kWatchman, "a");
  BaseObject* b = Add(kWatchman, "b");
  document_->ExecutePasses();
  // Equal priorities run in scene order, a before b.
  EXPECT_EQ(Watchman::calls, (std::vector<std::string>{"1000a", "1000b", "4999a", "4999b", "builda",
                                                       "buildb", "5001a", "5001b"}));
  EXPECT_EQ(b->GetEvaluationLog().executions, 3);
  document_->ExecutePasses({.expressions = false});
  // Without expressions the second pass adds just the two build calls: 8 + 2 = 10.
  EXPECT_EQ(Watchman::calls.size(), 10u) << "asked at every evaluation";
  EXPECT_EQ(Builds(b), 0) << "the old cache is no build";
}

TEST_F(WatchmanTest, CarriesACameraOverFromTheOldCache) {
  BaseObject* watchman = Add(kWatchman, "w");
  Watchman::on_build = [](BaseObject& object, const HierarchyHelp& help) -> VirtualObjects {
    EXPECT_EQ(help.build_flags, kBuildForRender);
    // True in the first pass and false in the second, yet the hook is called both times:
    // CheckCache advises the generator and does not gate the call.
    EXPECT_EQ(help.CheckCache(object), object.GetCache() == nullptr);
    Owned<BaseObject> root = BaseObject::Alloc(Onull);
    BaseObject* old = object.GetCache();
    // The old cache still exists during the build, so the second pass can move its camera into the
    // new root. A camera left behind would go away with the old cache.
    root->InsertFirst(old == nullptr ? BaseObject::Alloc(Ocamera) : old->GetDown()->Remove());
    // Marking and moving the object from inside its own build must not leave it dirty, which the
    // IsDirty check after the second pass confirms.
    object.SetDirty(DIRTYFLAGS_DATA);
    object.SetRelPos({1, 2, 3});
    return root;
  };
  document_->ExecutePasses({.build_flags = kBuildForRender});
  BaseObject* camera = watchman->GetCache()->GetDown();
  const BaseLink link(camera);
  document_->ExecutePasses({.build_flags = kBuildForRender});
  EXPECT_EQ(watchman->GetCache()->GetDown(), camera);
  EXPECT_EQ(link.GetLink(document_.get(), Ocamera), camera);
  EXPECT_FALSE(watchman->IsDirty(-1)) << "or it would build for ever";

  // An empty result, unlike Keep, drops the cache, and the camera inside it is freed too. That is
  // why the link loses its target.
  Watchman::on_build = [](BaseObject&, const HierarchyHelp&) { return VirtualObjects(); };
  document_->ExecutePasses();
  EXPECT_EQ(watchman->GetCache(), nullptr);
  EXPECT_EQ(link.Target(), nullptr);
  // Taken once the cache is gone. A second empty result changes nothing and so must not raise the
  // count.
  const std::uint32_t caches = watchman->GetDirty(DIRTYFLAGS_CACHE);
  document_->ExecutePasses();
  EXPECT_EQ(watchman->GetDirty(DIRTYFLAGS_CACHE), caches) << "or the scene never comes to rest";
}

// Also exercises the thread sanitizer: modules build parts of a scene concurrently.
TEST_F(WatchmanTest, BuildsOnManyThreads) {
  BaseObject* watchman = Add(kWatchman, "w");
  BaseMaterial* material = document_->InsertMaterial(BaseMaterial::Alloc(Mmaterial));
  watchman->SetParameter(1000, BaseLink(material));
  watchman->SetParameter(1001, "brick");
  Watchman::on_build = [](BaseObject& object, const HierarchyHelp& help) -> VirtualObjects {
    // Captures by reference, which holds because the threads are joined before the hook returns.
    const auto build_wall = [&](Owned<BaseObject>& wall) {
      wall = BaseObject::Alloc(Onull);
      for (int i = 0; i < 50; ++i) {
        Owned<BaseObject> brick = PolygonObject::Alloc(4, 1);
        brick->SetName(object.Data().GetString(1001));
        auto texture = TextureTag::Alloc();
        texture->SetMaterial(
            static_cast<BaseMaterial*>(object.Data().GetLink(1000, help.document, Mbase)));
        brick->InsertTag(std::move(texture));
        // The clone goes into the wall while the original brick dies at the end of the iteration,
        // so allocating, cloning and freeing all overlap between the threads. The clone's tag has
        // to bring the material link along.
        wall->InsertLast(brick->GetClone());
      }
    };
    // Sized before the threads start, so the vector never moves the elements they refer to, and
    // each thread writes to its own.
    std::vector<Owned<BaseObject>> walls(4);
    std::vector<std::thread> threads;
    for (Owned<BaseObject>& wall : walls) threads.emplace_back(build_wall, std::ref(wall));
    for (std::thread& thread : threads) thread.join();
    Owned<BaseObject> house = BaseObject::Alloc(Onull);
    for (Owned<BaseObject>& wall : walls) house->InsertLast(std::move(wall));
    return house;
  };
  // The pass itself also runs off the main thread.
  std::thread([&] { document_->ExecutePasses(); }).join();
  int bricks = 0;
  for (BaseObject* each = watchman->GetCache(); each != nullptr; each = NextInWalk(each)) {
    auto* texture = static_cast<TextureTag*>(each->GetTag(Ttexture));
    // The house and its walls carry no texture and add nothing, which leaves 4 walls of 50 bricks.
    bricks += texture != nullptr && texture->GetMaterial() == material;
  }
  EXPECT_EQ(bricks, 200);
}

TEST_F(WatchmanTest, LetsOneObjectFreeAnother) {
  Add(kWatchman, "a");
  BaseObject* b = Add(kWatchman, "b");
  Watchman::on_execute = [&](BaseObject& object, std::int32_t) {
    // The returned owner is dropped at once, which frees b. The exchange clears the pointer first,
    // so the later runs of a skip the freed object. Entries of b still waiting in the list must
    // not run either, hence no call of b in the log.
    if (b != nullptr && &object != b) std::exchange(b, nullptr)->Remove();
  };
  document_->ExecutePasses();
  EXPECT_EQ(Watchman::calls, (std::vector<std::string>{"1000a", "4999a", "builda", "5001a"}));
}

TEST_F(WatchmanTest, EndsTheRunWhenAWorkerChangesTheScene) {
  Add(kWatchman, "w");
  Watchman::on_execute = [&](BaseObject& object, std::int32_t) {
    try {
      object.InsertLast(BaseObject::Alloc(Onull));
    } catch (...) {  // NOLINT(bugprone-empty-catch): a module that swallows every exception
    }
  };
  ForbidChangesOffMain(true);
  // On the main thread the same insertion is allowed, even with the ban switched on.
  document_->ExecutePasses();
  const auto evaluate = [&] { std::thread([&] { document_->ExecutePasses(); }).join(); };
  // EXPECT_DEATH evaluates in a child process, so the test's own document stays intact. The hook
  // swallows exceptions, so a ban that merely threw would go unnoticed.
  EXPECT_DEATH(evaluate(), "off the main thread");
}

TEST_F(WatchmanTest, EndsTheRunWhenABuildThrows) {
  Add(kWatchman, "w");
  Watchman::on_build = [](BaseObject&, const HierarchyHelp&) -> VirtualObjects {
    throw std::runtime_error("no wood");
  };
  // The pattern wants the method's name ahead of the exception's text, so the message tells which
  // callback threw.
  EXPECT_DEATH(document_->ExecutePasses(), "ObjectData::GetVirtualObjects.*no wood");
}

}  // namespace
}  // namespace host
