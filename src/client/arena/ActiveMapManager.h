#pragma once

#include <cstddef>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "client/app/ClientManager.h"
#include "engine/scene/Vector2.h"
#include "protocol/events/CreateObjectEvent.h"
#include "protocol/events/StatisticsEvent.h"
#include "rules/math/Vector2i.h"

namespace zandrel {

/// Lets the things of a large map appear bit by bit: first what the player sees, then ring by ring from the middle.
/// What the server tells meanwhile of things that are still to come is kept for them.
class ActiveMapManager final : public ClientManagerBehaviour {
public:
    /// Before a map of that size is placed. Whatever was left of the last one is forgotten.
    void InitializeMapGridIfNecessary(int newWidth, int newHeight);
    void AddCreateObjectEvent(const CreateObjectEvent& event);
    void AddDeleteObjectEvent(int serverObjectID);
    void AddStatisticsEvent(const StatisticsEvent& event);
    /// What was kept for it comes to nothing.
    void ClearStatisticsEventsForID(int serverObjectID) { updatedStatistics.erase(serverObjectID); }

    /// What can be seen from there comes at once.
    void UpdateViewableMap(Vector2 position);
    /// The same for whom the player watches, and for the camera, which may be on its way there.
    void ShowSurroundings();
    /// Nothing more is to come.
    void Forget();
    bool IsLoading() const { return ringBeingProcessed <= lastRingToProcess; }

    int maxPointsToProcessPerFrame = 100;

    void OnFrame() override;

private:
    std::vector<CreateObjectEvent>* ListAt(Vector2i arrayPosition);
    void ProcessCreateObjectEvents(std::vector<CreateObjectEvent>& list);
    void ApplyStatisticsEventsForID(int serverObjectID);
    void GoToNextPoint();
    void DoneMapLoading();

    std::vector<std::vector<CreateObjectEvent>> activeMapGrid;  // by array position, row by row
    int width = 0;
    int height = 0;
    std::unordered_set<int> deletedObjectIDs;
    std::unordered_map<int, std::vector<StatisticsEvent>> updatedStatistics;  // by the ids of their objects

    // The walk, in cells relative to the middle. Each ring begins at its upper right corner and goes clockwise.
    Vector2i nextMapProcessingPoint;
    Vector2i mapProcessingDirection;
    int ringBeingProcessed = 1;
    int lastRingToProcess = 0;
};

}  // namespace zandrel
