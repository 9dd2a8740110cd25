/*
 * Damages a valid configuration at random and checks that the client either refuses the result or
 * plays it without hanging. FalseRules walks the protobuf message by reflection and alters one
 * place per call. The test writes the damaged copy into the folder that the client's resources are
 * read from, asks CanPlay, and starts a training match with whatever passes. A seed taken from the
 * test framework decides the changes, so the same seed gives the same rounds.
 */
#include <chrono>
#include <google/protobuf/message.h>
#include <gtest/gtest.h>
#include <limits>

#include "client/ChangedContent.h"
#include "client/TestClient.h"
#include "client/startup/ConfigurationDownloadManager.h"
#include "client/startup/StartupManager.h"
#include "core/Random.h"

namespace zandrel {
namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

/// Rules as somebody could write them who wants a visitor's game to fail: the real ones, with a few changes.
class FalseRules {
public:
    explicit FalseRules(std::uint64_t seed) : random(seed) {}

    // Goes down from the message one random field at a time until something is changed. ListFields
    // reports just the fields that are set, so a repeated field found here has at least one
    // element. A message is entered nine times in ten; otherwise it is itself removed or cleared.
    // A call may change nothing, as when the pick is a map or a message without set fields.
    void Change(Message& message) {
        const Reflection& reflection = *message.GetReflection();
        std::vector<const FieldDescriptor*> fields;
        reflection.ListFields(message, &fields);
        if (fields.empty()) return;
        const FieldDescriptor* field = random.Pick(fields);
        const bool isMessage = field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE;
        if (field->is_map()) return;
        if (field->is_repeated()) {
            const int size = reflection.FieldSize(message, field);
            const int place = random.Int(0, size);
            if (isMessage && random.Int(0, 10) > 0)
                return Change(*reflection.MutableRepeatedMessage(&message, field, place));
            // Reflection can remove just the last element, so the chosen one is swapped there
            // first. Removing place 1 of a, b, c, d leaves a, d, c.
            reflection.SwapElements(&message, field, place, size - 1);
            return reflection.RemoveLast(&message, field);
        }
        if (isMessage && random.Int(0, 10) > 0) return Change(*reflection.MutableMessage(&message, field));
        SetNumber(message, reflection, *field);
    }

private:
    void SetNumber(Message& message, const Reflection& reflection, const FieldDescriptor& field) {
        constexpr float NONE = std::numeric_limits<float>::quiet_NaN();
        const std::vector<float> numbers{0, -1, 0.001F, 1, 3, 360, 70'000, 900'000, 1e9F, NONE};
        const float number = random.Pick(numbers);
        // Converting NaN to an integer is undefined, hence the 0. The detour through 64 bits keeps
        // -1 defined for unsigned fields, where it becomes 4294967295, while 0.001 becomes 0.
        const auto whole = std::isfinite(number) ? static_cast<std::int64_t>(number) : 0;
        switch (field.cpp_type()) {
            case FieldDescriptor::CPPTYPE_FLOAT:
                return reflection.SetFloat(&message, &field, number);
            case FieldDescriptor::CPPTYPE_INT32:
                return reflection.SetInt32(&message, &field, static_cast<std::int32_t>(whole));
            case FieldDescriptor::CPPTYPE_UINT32:
                return reflection.SetUInt32(&message, &field, static_cast<std::uint32_t>(whole));
            case FieldDescriptor::CPPTYPE_BOOL:
                return reflection.SetBool(&message, &field, !reflection.GetBool(message, &field));
            case FieldDescriptor::CPPTYPE_ENUM:
                return reflection.SetEnumValue(&message, &field, static_cast<int>(whole));
            default:
                // Strings, messages and the number types without a case of their own lose their
                // value instead.
                return reflection.ClearField(&message, &field);
        }
    }

    Random random;
};

// Others with --gtest_shuffle.
TEST(FalseRulesTest, WhatIsNotRefusedCanBePlayed) {
    constexpr int ROUNDS = 200;
    constexpr int MOST_PLAYED = 25;
    const ChangedContent content;
    const ResourceFolder resources(content.folder.Path());
    const auto seed = static_cast<std::uint64_t>(testing::UnitTest::GetInstance()->random_seed());
    FalseRules hostile(seed);
    TestClient machine;
    ClientServices services{machine.content, machine.http, machine.settings,
                            machine.device,  resources,    machine.services.matchSeed};
    auto& startup = machine.scene.System<StartupManager>();
    const auto& rulesManager = machine.scene.System<ConfigurationDownloadManager>();
    // The unchanged rules have to pass first, or else later refusals would say nothing about the
    // changes.
    ASSERT_TRUE(rulesManager.CanPlay(services)) << machine.logger.Text();
    int numRefused = 0;
    int numPlayed = 0;
    for (int round = 0; round < ROUNDS && numPlayed < MOST_PLAYED; ++round) {
        ::Configuration::Configuration rules = content.original;
        // Five changes are made to a fresh copy of the original, so damage does not pile up from
        // round to round.
        for (int change = 0; change < 5; ++change)
            hostile.Change(rules);
        content.Write(rules);
        if (!rulesManager.CanPlay(services)) {
            ++numRefused;
            continue;
        }
        ++numPlayed;
        const auto start = std::chrono::steady_clock::now();
        machine.hub = &startup.StartNow(services);
        machine.hub->desiredRoomMode = NetworkRoomMode::ROYALE_TRAINING;
        machine.hub->ConnectForPlay();
        machine.Run(15, 1.0 / 20);
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(20)) << "round " << round;
    }
    // Without at least one refused and one played configuration the loop would have tested just
    // half of what it is for.
    EXPECT_GT(numRefused, 0);
    EXPECT_GT(numPlayed, 0);
    // The local services end before the machine does, so its last hub is one started from the
    // machine's own services.
    machine.hub = &startup.StartNow(machine.services);
}

}  // namespace
}  // namespace zandrel
