#pragma once

#include <functional>

namespace zandrel {

class GameManager;
class Scene;
struct ClientServices;

/// Puts the whole client into an empty scene. It ends with the scene, or with its hub.
GameManager& StartClient(Scene& scene, ClientServices& services);

/// Ends the client and begins it anew, in a later frame: for what is read only once, such as the texts of all screens.
void RestartClient(GameManager& hub);

/// For what must not happen inside of the call that notices it. A client that ends before takes it along.
void InNextFrame(GameManager& hub, std::function<void()> step);

}  // namespace zandrel
