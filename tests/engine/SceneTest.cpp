/*
 * Pins down the order in which a scene calls its components, and what becomes of objects, routines
 * and rectangles as they change. Components write short marks into one shared string while Frames
 * moves the scene forward, and Take hands over what was written since the last call. An expected
 * string therefore shows both which callbacks ran and in which order. The later tests compare
 * positions, sizes and sibling order directly.
 */
#include <functional>
#include <gtest/gtest.h>
#include <stdexcept>
#include <string>

#include "TestScene.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

namespace zandrel {
namespace {

/// Writes every callback with its own letter, such as "+a" for "a is enabled".
struct Witness : Component {
    Witness(std::string& trace, char letter) : out(trace), own(letter) {}
    void OnCreated() override { Write('c'); }
    void OnEnabled() override { Write('+'); }
    void OnStarted() override { Write('s'); }
    void OnFixedStep() override { Write('.'); }
    void OnFrame() override {
        Write('f');
        // Runs after the letter is written, so whatever the function causes stands behind "f" in
        // the trace.
        if (onFrame) onFrame();
    }
    void OnAnimate() override { Write('m'); }
    void OnLateFrame() override { Write('l'); }
    void OnDisabled() override { Write('-'); }
    void OnDestroyed() override { Write('x'); }

    void Write(char what) { out.append({what, own, ' '}); }

    std::string& out;
    char own;
    std::function<void()> onFrame;
};

struct Early : Witness {
    // Smaller numbers come first, so this class goes before a plain Witness even if its object is
    // made later.
    static constexpr int PRIORITY = -5;
    using Witness::Witness;
};

/// Outlives the scene, whose end is witnessed as well.
struct Trace {
    std::string trace;
};

// Bases are destroyed from right to left. Trace stands before TestScene so that the string still
// exists when the dying scene makes its components write their last letters.
struct SceneTest : testing::Test, Trace, TestScene {
    // Leaves the string empty, so each expectation covers only what happened since the one before.
    std::string Take() { return std::exchange(trace, {}); }
    SceneObject& Make(char letter, SceneObject* parent = nullptr) {
        SceneObject& object = parent ? parent->Child(std::string(1, letter)) : scene.Create(std::string(1, letter));
        object.Add<Witness>(trace, letter);
        return object;
    }
};

TEST_F(SceneTest, ALifeRunsInTheOrderThatComponentsRelyOn) {
    SceneObject& object = Make('a');
    EXPECT_EQ(Take(), "ca +a ");
    // OnStarted waits for the first frame and comes before the first fixed step. Fixed steps
    // follow the time and not the number of frames: 0.02 seconds below bring none, 0.08 seconds
    // bring two.
    Frames(1);
    EXPECT_EQ(Take(), "sa .a fa ma la ");
    Frames(1, 0.02);
    EXPECT_EQ(Take(), "fa ma la ");
    Frames(1, 0.08);
    EXPECT_EQ(Take(), ".a .a fa ma la ");

    // The frame in between leaves no mark, since an inactive object gets no callbacks.
    object.SetActive(false);
    Frames(1);
    object.SetActive(true);
    EXPECT_EQ(Take(), "-a +a ");

    // Disabling happens within the call, while OnDestroyed waits for the next frame.
    object.Destroy();
    EXPECT_EQ(Take(), "-a ");
    Frames(1);
    EXPECT_EQ(Take(), "xa ");
    EXPECT_EQ(logger.Text(), "");
}

TEST_F(SceneTest, ATemplateIsWholeBeforeItsComponentsWake) {
    // No callback runs until the function has returned, so "built" comes first. Then all active
    // components are created before the first is enabled, which lets OnEnabled rely on its
    // neighbours.
    const Template pair{"Pair", [this](SceneObject& root) {
                            root.Add<Witness>(trace, 'a');
                            Make('b', &root).SetActive(false);
                            Make('c', &root);
                            trace += "built ";
                        }};
    SceneObject& copy = scene.Create(pair);
    EXPECT_EQ(copy.name, "Pair");
    EXPECT_EQ(copy.model, &pair);
    EXPECT_EQ(Take(), "built ca cc +a +c ");
    // The inactive child was passed over entirely, so even its OnCreated is made up for only now.
    copy.ChildAt(0).SetActive(true);
    EXPECT_EQ(Take(), "cb +b ");
    copy.Destroy();
    EXPECT_EQ(Take(), "-c -b -a ");
}

TEST_F(SceneTest, FramesFollowThePriorityOfClassesThenTheOrderOfMaking) {
    Make('a');
    SceneObject& second = Make('b');
    scene.Create("c").Add<Early>(trace, 'c');
    Frames(1, 0);
    Take();
    // Switching off and on must neither move the object behind others of its priority nor start it
    // a second time: "b" keeps its place after "a", and no "sb" appears.
    second.SetActive(false);
    second.SetActive(true);
    Take();
    Frames(1, 0);
    EXPECT_EQ(Take(), "fc fa fb mc ma mb lc la lb ");
}

TEST_F(SceneTest, WhatIsMadeDuringAFrameStartsBeforeItIsDrawn) {
    SceneObject& maker = Make('a');
    maker.Get<Witness>().onFrame = [&] {
        maker.Get<Witness>().onFrame = nullptr;
        Make('b', &maker);
    };
    Frames(1, 0);
    // The new object misses the OnFrame round that is under way, but is started before the
    // animation round and takes part from there.
    EXPECT_EQ(Take(), "ca +a sa fa cb +b sb ma mb la lb ");

    struct LateMaker : Component {
        explicit LateMaker(std::function<void()> step) : make(std::move(step)) {}
        void OnLateFrame() override {
            // The function is moved out before it runs, leaving an empty one behind, so later
            // frames make nothing more.
            std::exchange(make, [] {})();
        }
        std::function<void()> make;
    };
    scene.Create("late").Add<LateMaker>([&] { Make('c'); });
    Frames(1, 0);
    // Made in the last round, "c" gets no frame callback this time, yet it is started before the
    // frame ends.
    EXPECT_EQ(Take(), "fa fb ma mb la lb cc +c sc ");
}

TEST_F(SceneTest, ADestroyedObjectIsGoneAtOnceForAllOthers) {
    SceneObject& parent = Make('p');
    SceneObject& child = Make('a', &parent);
    SceneObject& below = Make('b', &child);
    const Ref<SceneObject> object(&below);
    const Ref<Witness> component(below.Find<Witness>());
    // The children keep local position zero, so the grandchild's world position becomes (3, 4).
    // That makes it visible below whether a destroyed object still hangs on its parents.
    parent.transform.SetPosition({3, 4});
    Frames(1, 0);
    Take();

    child.Get<Witness>().onFrame = [&] {
        child.Destroy();
        EXPECT_FALSE(object);
        EXPECT_FALSE(component);
        EXPECT_EQ(parent.NumChildren(), 0U);
        EXPECT_EQ(parent.FindChild("b"), nullptr);
        // The one that is found is the parent's own Witness, as the search includes the object it
        // starts from.
        EXPECT_EQ(parent.FindAllBelow<Witness>(SceneObject::Finding::ALL).size(), 1U);
        // Its own code goes on, and finds it where it was.
        EXPECT_EQ(below.transform.Position(), Vector3(3, 4));
        // A second call must change nothing; the trace below shows each ending once.
        child.Destroy();
    };
    Frames(1, 0);
    // Children are disabled before their parents and at once, so "b" loses its OnFrame in this
    // very round. OnDestroyed follows only after the late round.
    EXPECT_EQ(Take(), "fp fa -b -a mp lp xb xa ");
}

TEST_F(SceneTest, DestroyNowEndsEverythingInsideTheCall) {
    SceneObject& object = Make('a');
    Make('b', &object);
    const Ref<SceneObject> reference(&object);
    Take();
    object.DestroyNow();
    // All are disabled before the first is destroyed, and in both passes the child precedes its
    // parent.
    EXPECT_EQ(Take(), "-b -a xb xa ");
    EXPECT_FALSE(reference);
    EXPECT_TRUE(scene.Roots().empty());

    // Even from inside the object's own frame.
    SceneObject& other = Make('c');
    other.Get<Witness>().onFrame = [&] { other.DestroyNow(); };
    Frames(1, 0);
    EXPECT_EQ(Take(), "cc +c sc fc -c xc ");

    // What went alone just before still finds its object.
    struct Mourner : Component {
        explicit Mourner(std::string& trace) : out(trace) {}
        void OnDestroyed() override { out += object.name; }
        std::string& out;
    };
    SceneObject& third = scene.Create("third");
    // The component is destroyed first and its object right after it. OnDestroyed must still be
    // able to read the object's name, and must run just once.
    third.Add<Mourner>(trace).Destroy();
    third.DestroyNow();
    Frames(1, 0);
    EXPECT_EQ(Take(), "third");
}

TEST_F(SceneTest, ACallbackMayUndoWhatCalledIt) {
    struct Shy : Component {
        void OnEnabled() override { object.SetActive(false); }
    };
    SceneObject& parent = scene.Create("parent");
    // With the parent inactive, the callbacks of the child's components are held back until both
    // components are in place.
    parent.SetActive(false);
    SceneObject& child = parent.Child("child");
    child.Add<Shy>();
    child.Add<Witness>(trace, 'a');
    parent.SetActive(true);
    // Shy switches the object off before the Witness has its turn. The Witness was created but
    // never enabled, so neither "+a" nor "-a" may appear.
    EXPECT_EQ(Take(), "ca ");
    EXPECT_FALSE(child.IsActive());
}

TEST_F(SceneTest, AFailingCallbackCostsOnlyItself) {
    // The exception ends this one callback and is logged with class, callback and object. "b"
    // still gets its frame, and "a" itself goes on with the later rounds.
    Make('a').Get<Witness>().onFrame = [] { throw std::runtime_error("the lamp is broken"); };
    Make('b');
    Frames(1, 0);
    EXPECT_EQ(Take(), "ca +a cb +b sa sb fa fb ma mb la lb ");
    EXPECT_EQ(logger.Text(), "ERROR Witness.OnFrame of 'a' Exception: the lamp is broken\n");
}

TEST_F(SceneTest, APauseIsNotMadeUpForByAFloodOfSteps) {
    Make('a');
    Take();
    // A single frame runs five fixed steps here, however long the pause was. The rest is dropped
    // and not carried over, as the single step of the next frame shows, but the scene's clock
    // still advances by the full time.
    Frames(1, 60.02);
    EXPECT_EQ(Take(), "sa .a .a .a .a .a fa ma la ");
    Frames(1, 0.03);
    EXPECT_EQ(Take(), ".a fa ma la ");
    EXPECT_NEAR(scene.time.now, 60.05, 1e-9);
}

struct Runner : Component {
    explicit Runner(std::string& trace) : out(trace) {}
    // Writes "r" on starting and "R" on going on, between the "|" of OnFrame and the "'" of
    // OnLateFrame.
    Routine Run(RoutineWait wait) {
        out += 'r';
        co_await wait;
        out += 'R';
    }
    Routine Leave() {
        out += 'l';
        // Switching off its own object ends the routine at its next wait, so the last line is not
        // reached.
        object.SetActive(false);
        co_await NextUpdate();
        out += "never";
    }
    void OnFrame() override { out += '|'; }
    void OnLateFrame() override { out += '\''; }
    std::string& out;
};

TEST_F(SceneTest, RoutinesBeginAtOnceAndGoOnAfterTheFramesOfAll) {
    auto& runner = scene.Create("runner").Add<Runner>(trace);
    // The leading "r" comes from Start itself, before any frame. NextUpdate resumes between
    // OnFrame and OnLateFrame, EndOfFrame after OnLateFrame, and 0.1 seconds are over in the
    // second frame.
    const struct {
        const char* name;
        RoutineWait wait;
        const char* trace;
    } cases[] = {
        {"next frame", NextUpdate(), "r|R'|'|'"},
        {"end of frame", EndOfFrame(), "r|'R|'|'"},
        {"0.1 seconds", Seconds(0.1), "r|'|R'|'"},
    };
    for (const auto& [name, wait, expected] : cases) {
        SCOPED_TRACE(name);
        const RoutineHandle handle = runner.Start(runner.Run(wait));
        Frames(3);
        EXPECT_EQ(Take(), expected);
        EXPECT_TRUE(handle.Finished());
    }
}

// Both routines begin inside the running frame, giving "rr", but neither goes on in it, not even
// the one whose condition is already true. Otherwise a routine could run through several waits in
// one frame.
TEST_F(SceneTest, ARoutineStartedInAFrameWaitsForTheNextOne) {
    Make('a').Get<Witness>().onFrame = [this] {
        scene.Find("a")->Get<Witness>().onFrame = nullptr;
        auto& runner = scene.Create("runner").Add<Runner>(trace);
        runner.Start(runner.Run(NextUpdate()));
        runner.Start(runner.Run(Until([] { return true; })));
    };
    Take();
    Frames(1, 0);
    EXPECT_EQ(Take(), "sa fa rrma la '");
    Frames(1, 0);
    EXPECT_EQ(Take(), "fa |RRma la '");
}

TEST_F(SceneTest, RoutinesEndWithTheActivityOfTheirObject) {
    auto& runner = scene.Create("runner").Add<Runner>(trace);
    const RoutineHandle handle = runner.Start(runner.Run(NextUpdate()));
    const RoutineHandle leaving = runner.Start(runner.Leave());
    // Activity returns before the first frame, yet the routines stay ended. Such a handle is
    // neither running nor finished, which tells an interrupted routine from a completed one.
    runner.object.SetActive(true);
    Frames(2, 0);
    EXPECT_EQ(Take(), "rl|'|'");
    EXPECT_FALSE(handle.Running() || handle.Finished());
    EXPECT_FALSE(leaving.Running());

    runner.object.SetActive(false);
    // The refused routine doesn't even write its "r": calling Run only prepares the body, and
    // Start is what enters it.
    const RoutineHandle refused = runner.Start(runner.Run(NextUpdate()));
    EXPECT_FALSE(refused.Running() || refused.Finished());
    EXPECT_EQ(Take(), "");
    EXPECT_EQ(logger.Text(), "ERROR Runner cannot start a routine: 'runner' is inactive\n");
}

TEST_F(SceneTest, NothingIsLeftOfTenThousandObjects) {
    struct Counted : Component {
        explicit Counted(int& number) : living(number) { ++living; }
        ~Counted() override { --living; }
        // The wait never comes true, so only the end of the object can free the routine. The
        // routine alone owns the shared pointer, which a leak checker would report if the routine
        // were left behind.
        void OnStarted() override { Start(Wait(std::make_shared<Counted*>(this))); }
        static Routine Wait(std::shared_ptr<Counted*>) {
            co_await Until([] { return false; });
        }
        int& living;
    };
    int living = 0;
    // The second round shows that the first left nothing that disturbs a scene still in use.
    for (int round = 0; round < 2; ++round) {
        SceneObject& parent = scene.Create("parent");
        for (int number = 0; number < 10000; ++number)
            parent.Child("child").Add<Counted>(living);
        Frames(1);
        EXPECT_EQ(living, 10000);
        parent.Destroy();
        Frames(1);
        EXPECT_EQ(living, 0);
    }
}

TEST_F(SceneTest, MovingToAnotherParentKeepsTheWorldOrTheLocalPlace) {
    SceneObject& parent = scene.Create("parent");
    parent.transform.SetPosition({10, 0, 1});
    parent.transform.SetRotation(90);
    parent.transform.SetLocalScale(2);
    SceneObject& child = scene.Create("child");
    child.transform.SetPosition({10, 4, 5});

    child.SetParent(&parent);
    // Seen from the parent, the child lies at (0, 4, 4). Turning back by 90 degrees gives (4, 0),
    // and halving gives x = 2. The scale leaves z alone, so 4 remains.
    EXPECT_NEAR(child.transform.LocalPosition().x, 2, 1e-5);
    EXPECT_NEAR(child.transform.LocalPosition().z, 4, 1e-5);
    EXPECT_NEAR(child.transform.LocalScale().x, 0.5, 1e-5);
    EXPECT_NEAR(child.transform.Rotation(), 0, 1e-4);
    EXPECT_NEAR(child.transform.Position().y, 4, 1e-5);

    // The local x of 2 is kept as it is and becomes the world position, so the child jumps from 10
    // to 2.
    child.SetParent(nullptr, SceneObject::Keep::LOCAL);
    EXPECT_NEAR(child.transform.Position().x, 2, 1e-5);
    EXPECT_THROW(parent.SetParent(&parent), std::logic_error);
}

TEST_F(SceneTest, ElementsFollowTheRectangleTheyAreAnchoredTo) {
    SceneObject& panel = scene.Create("panel");
    panel.Rect().SetSize({200, 100});
    SceneObject& bar = panel.Child("bar");
    bar.Rect().SetAnchors({0, 1}, {1, 1});
    bar.Rect().SetPivot({0.5F, 1});
    bar.Rect().SetOffsetMin({10, -30});
    bar.Rect().SetOffsetMax({-10, -5});
    SceneObject& icon = bar.Child("icon");
    icon.Rect().SetAnchors({1, 0.5F});

    // The panel reaches from -100 to 100 and from -50 to 50. The bar hangs on its top edge: x from
    // -90 to 90, y from 50 - 30 = 20 to 50 - 5 = 45. Its pivot is the middle of the top, and the
    // icon sits halfway up its right edge, at 32.5.
    EXPECT_EQ(bar.Rect().Size(), Vector2(180, 25));
    EXPECT_EQ(bar.transform.Position(), Vector3(0, 45));
    EXPECT_EQ(icon.transform.Position(), Vector3(90, 32.5F));
    panel.Rect().SetWidth(400);
    EXPECT_EQ(bar.Rect().Size(), Vector2(380, 25));
    EXPECT_EQ(icon.transform.Position(), Vector3(190, 32.5F));
    // The point is the bar's upper right corner, so the edges belong to the rectangle.
    EXPECT_TRUE(bar.Rect().Contains({190, 45}));
    EXPECT_FALSE(bar.Rect().Contains({191, 45}));

    // Placed in the world, an element stays anchored where it is.
    icon.transform.SetPosition({0, 0});
    panel.Rect().SetWidth(200);
    // At width 400 the bar's right edge was at 190, which put the icon 190 to the left of its
    // anchor. At width 200 the edge is at 90, and 90 - 190 = -100.
    EXPECT_EQ(icon.transform.Position(), Vector3(-100, 0));
}

TEST_F(SceneTest, SiblingsStandInAnOrderThatCanBeSet) {
    SceneObject& parent = scene.Create("parent");
    for (const char* name : {"a", "b", "c", "d"})
        parent.Child(name);
    const auto order = [&] {
        std::string names;
        for (const auto& child : parent.Children())
            names += child->name;
        return names;
    };
    // The index counts places after the move: "a" is taken out of "abcd", and in "bcd" it goes to
    // place 2.
    parent.ChildAt(0).SetSiblingIndex(2);
    EXPECT_EQ(order(), "bcad");
    parent.ChildAt(3).MakeFirstSibling();
    EXPECT_EQ(order(), "dbca");
    parent.FindChild("b")->MakeLastSibling();
    EXPECT_EQ(order(), "dcab");
}

}  // namespace
}  // namespace zandrel
