#pragma once

namespace zandrel {

class GameManager;
class Scene;
struct ClientServices;

/// Puts the whole client into an empty scene. It ends with the scene, or with its hub.
GameManager& StartClient(Scene& scene, ClientServices& services);

}  // namespace zandrel
