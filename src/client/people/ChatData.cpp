/*
 * Sorts channels by category, then those with messages before empty ones, then by the newest
 * message and last by name.
 */
#include "client/people/ChatData.h"

#include "client/people/ChatIO.h"

namespace zandrel {

namespace {

// The lower rank comes first; friends share the last one with None.
int RankOf(ChatCategory category) {
    switch (category) {
        case ChatCategory::Team:
            return 0;
        case ChatCategory::Alliance:
            return 1;
        case ChatCategory::Game:
            return 2;
        default:
            return 3;
    }
}

}  // namespace

// Defined here, where ChatIO is complete, as the unique_ptr must be able to delete it.
ChatData::ChatData() = default;
ChatData::~ChatData() = default;

std::weak_ordering ChatData::CompareTo(const ChatData& other) const {
    // The same path means the same channel, whatever else differs.
    if (chatPath == other.chatPath) return std::weak_ordering::equivalent;
    if (const auto order = RankOf(category) <=> RankOf(other.category); order != 0) return order;
    // False sorts before true, so channels with messages lead.
    if (const auto order = chatMessages.empty() <=> other.chatMessages.empty(); order != 0) return order;
    if (!chatMessages.empty()) {
        // The sides are swapped to put the later time first: 200 comes before 100.
        const auto order = other.chatMessages.back().timestamp <=> chatMessages.back().timestamp;
        if (order != 0) return order;
    }
    return displayString <=> other.displayString;
}

}  // namespace zandrel
