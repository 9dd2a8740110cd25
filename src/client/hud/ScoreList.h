#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/hud/ScoreUINEW.h"

namespace zandrel {

/// Who leads, one line below the other: the players, or the teams where several play together.
class ScoreList final : public ClientManagerBehaviour {
public:
    /// `lineTemplate` has a `ScoreUINEW`.
    explicit ScoreList(const Template& lineTemplate) : model(lineTemplate) {}

    /// 0 shows all. When there are more, the local player is always among those that are shown. Returns how many are.
    std::size_t Show(std::size_t mostLines);
    /// Each line is a team with the names of all its players.
    bool ShowsTeams() const;
    /// The members of one camp of a match of two, the best first.
    std::vector<ScoreUINEW::Values> CampLines(bool isOwnCamp) const;
    /// None for who only watches.
    std::optional<ScoreUINEW::Values> OwnLine() const;
    void ShowLines(const std::vector<ScoreUINEW::Values>& values);
    /// Of the widest small line.
    float WholeWidth() const;
    /// Where the last one alive wins, nobody is told all places before there is a winner.
    bool KnowsPlaces() const;
    /// The places of a match that is over. Where the last one alive wins, with everybody's eliminations and what they
    /// built. Of equal scores, the player's own stands at their place.
    void ShowPlaces(int ownPlace);
    /// None for who only watches.
    const SceneObject* OwnLineShown() const { return ownLine; }

private:
    std::vector<ScoreUINEW::Values> PlayerLines(std::size_t mostLines, bool isOver) const;
    std::vector<ScoreUINEW::Values> TeamLines(std::size_t mostLines, bool isOver) const;
    std::vector<ScoreUINEW::Values> PlacesAtDeath() const;
    ScoreUINEW::Player Describe(int serverID) const;
    Color ColorOf(std::uint16_t team) const;
    std::uint16_t LocalTeam() const;

    const Template& model;
    const SceneObject* ownLine = nullptr;
    std::vector<ScoreUINEW*> lines;  // those that are not needed wait for the next time
};

}  // namespace zandrel
