/*
 * Tests the event, handle and map types of the core, above all where they are changed while in
 * use. Signals are raised while listeners come, go or destroy the signal; references are read
 * after their object was pooled or destroyed; maps are altered in the middle of a walk. Most tests
 * write a trace and compare it as one text, so both the order and the number of calls count.
 */
#include <gtest/gtest.h>
#include <memory>
#include <string>

#include "core/OrderedMap.h"
#include "core/Ref.h"
#include "core/Signal.h"

namespace zandrel {
namespace {

TEST(SignalTest, ListenersAreCalledByPriorityAndThenInOrder) {
    Signal<char> signal;
    std::string trace;
    // Writes the listener's name and then the raised character, so one raise adds a pair for each
    // listener. Priorities -5, 0, 0 and 5 give e, a, b, l, and the equal ones keep the order in
    // which they subscribed.
    const auto writes = [&](char name) { return [&trace, name](char raised) { trace += {name, raised}; }; };
    const Subscription late = signal.Subscribe(writes('l'), 5);
    const Subscription first = signal.Subscribe(writes('a'));
    const Subscription second = signal.Subscribe(writes('b'));
    const Subscription early = signal.Subscribe(writes('e'), -5);
    signal.Raise('1');
    EXPECT_EQ(trace, "e1a1b1l1");
}

TEST(SignalTest, ChangesDuringARaiseHoldAtOnceForRemovedAndLaterForAddedListeners) {
    Signal<> signal;
    std::string trace;
    Subscription removed;
    Subscription added;
    // In the first raise r is ended before its turn and stays silent, while n has to wait, which
    // leaves "a". The second adds "an". The Active check keeps n from being subscribed twice.
    const Subscription first = signal.Subscribe([&] {
        trace += 'a';
        removed.End();
        if (!added.Active()) added = signal.Subscribe([&] { trace += 'n'; });
    });
    removed = signal.Subscribe([&] { trace += 'r'; });
    signal.Raise();
    EXPECT_EQ(trace, "a");
    signal.Raise();
    EXPECT_EQ(trace, "aan");
}

TEST(SignalTest, MayBeDestroyedWhileItIsRaisedAndBeforeItsSubscriptions) {
    auto signal = std::make_unique<Signal<>>();
    std::string trace;
    const Subscription first = signal->Subscribe([&] {
        trace += 'a';
        // Destroys the signal inside its own raise. The raise must still reach the second
        // listener, and the subscriptions end later without a signal to leave.
        signal.reset();
    });
    const Subscription second = signal->Subscribe([&] { trace += 'b'; });
    signal->Raise();
    EXPECT_EQ(trace, "ab");
}

TEST(SignalTest, WhatAListenerHeldMayComeBackWhenItIsFreed) {
    Signal<> signal;
    std::string trace;
    Subscription late;
    // The pointer is null, but a shared_ptr made with a deleter calls it all the same once the
    // last owner goes. That owner is the listener it is moved into.
    std::shared_ptr<void> held(nullptr, [&](void*) {
        signal.Raise();
        late = signal.Subscribe([&] { trace += 'l'; });
    });
    Subscription ended = signal.Subscribe([held = std::move(held)] {});
    const Subscription other = signal.Subscribe([&] { trace += 'o'; });
    ended.End();
    const Subscription next = signal.Subscribe([&] { trace += 'n'; });
    trace += '|';
    signal.Raise();
    // The n before the bar shows that the ended listener is freed not in End but while next is
    // being subscribed: the raise in the deleter already reaches both o and n. The l joins after
    // that and so comes last.
    EXPECT_EQ(trace, "on|onl");
}

TEST(SignalTest, AnAddedListenerLastsAsLongAsTheSignalOrUntilItIsCleared) {
    Signal<> signal;
    int calls = 0;
    // No subscription is kept here, so the listener does not end with a handle as the others do.
    signal.Add([&] { ++calls; });
    signal.Raise();
    signal.Raise();
    EXPECT_EQ(calls, 2);
    signal.Clear();
    signal.Raise();
    EXPECT_EQ(calls, 2);
}

struct Thing : Referable {
    int value = 7;
};

TEST(RefTest, ReadsAsNoneAfterPoolingAndAfterDestruction) {
    auto thing = std::make_unique<Thing>();
    const Ref<Thing> firstLife = thing.get();
    ASSERT_TRUE(firstLife);
    EXPECT_EQ(firstLife->value, 7);
    // Ends one life of the object without freeing it. Older references must read as none from now
    // on, even after new ones to the same address are made.
    thing->EndUse();
    EXPECT_FALSE(firstLife);
    const Ref<Thing> secondLife = thing.get();
    const Ref<Thing> copy = secondLife;
    EXPECT_TRUE(copy);
    EXPECT_FALSE(firstLife);
    thing.reset();
    EXPECT_FALSE(copy);
    // Both are dead, though from different lives, and all references that read as none are equal.
    EXPECT_EQ(copy, firstLife);
}

// Joins the keys without a gap, which stays readable only while each has one digit.
std::string Keys(const OrderedMap<int, std::string>& map) {
    std::string keys;
    for (const auto& [key, value] : map)
        keys += std::to_string(key);
    return keys;
}

TEST(OrderedMapTest, KeepsTheOrderOfInsertion) {
    OrderedMap<int, std::string> map;
    for (const int key : {5, 3, 9, 1})
        map[key] = "v";
    map.Set(3, "replaced in its place");
    // Erasing gives up the place, so 9 returns at the end behind 1, whereas Set on an existing key
    // leaves 3 where it was.
    map.Erase(9);
    map[9] = "again";
    EXPECT_EQ(Keys(map), "5319");
    EXPECT_EQ(map.At(3), "replaced in its place");
    EXPECT_EQ(map.Find(4), nullptr);
    EXPECT_THROW(map.At(4), std::out_of_range);
    for (const int key : {5, 3, 1})
        EXPECT_TRUE(map.Erase(key));
    EXPECT_FALSE(map.Erase(5));
    EXPECT_EQ(Keys(map), "9");
    EXPECT_EQ(map.At(9), "again");
}

TEST(OrderedMapTest, MayChangeWhileItIsWalked) {
    OrderedMap<int, std::string> map;
    // Forty letters are more than common string types store in place, so the text lies on the heap
    // and a value freed too early would not go unnoticed.
    for (int key = 0; key < 6; ++key)
        map[key] = std::string(40, static_cast<char>('a' + key));
    std::string visited;
    for (auto& [key, value] : map) {
        map.Erase(key);
        if (key == 1) map.Erase(2);
        if (key == 4) map[8] = "added";
        visited += std::to_string(key) + value[0] + value.back();  // still readable after its removal
    }
    // Key 2 was erased before its turn and is skipped, and 8 was added in time to be visited. Each
    // step writes the key with the first and last letter of its value, so "added" gives 8ad.
    EXPECT_EQ(visited, "0aa1bb3dd4ee5ff8ad");
    EXPECT_TRUE(map.Empty());
}

TEST(OrderedMapTest, MayBeReplacedWhileItIsWalked) {
    OrderedMap<int, std::string> map;
    for (int key = 0; key < 4; ++key)
        map[key] = std::string(40, 'a');
    OrderedMap<int, std::string> other;
    other[7] = "new";
    std::string visited;
    for (auto& [key, value] : map) {
        // The walk goes on in the new contents: the old value of key 1 is still readable in this
        // step, keys 2 and 3 never come, and 7 follows with the w of "new".
        if (key == 1) map = other;
        visited += std::to_string(key) + value.back();
    }
    EXPECT_EQ(visited, "0a1a7w");
    EXPECT_EQ(Keys(map), "7");
}

TEST(OrderedMapTest, ValuesGoWhenTheyAreErasedAndMayThenChangeTheMap) {
    OrderedMap<int, std::shared_ptr<void>> map;
    bool gone = false;
    map[2] = nullptr;
    // The deleter changes the map while Erase is still at work on it. Key 1 is being erased, 2
    // goes and 3 comes, so exactly one entry is left.
    map[1] = std::shared_ptr<void>(nullptr, [&](void*) {
        gone = true;
        map.Erase(2);
        map[3] = nullptr;
    });
    map.Erase(1);
    EXPECT_TRUE(gone);
    EXPECT_EQ(map.Size(), 1U);
    EXPECT_TRUE(map.Contains(3));
}

}  // namespace
}  // namespace zandrel
