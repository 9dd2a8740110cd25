#pragma once

#include <functional>
#include <memory>
#include <string>

#include "client/app/AssetLoader.h"
#include "client/app/ClientManager.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "core/LoggerBase.h"
#include "engine/content/Content.h"
#include "engine/scene/Scene.h"

namespace zandrel {

/// Base of components that show something which may have to be fetched from a host first. They follow the last request
/// alone, and none when they are gone.
template <class Asset>
class AddressableContent : public ClientManagerBehaviour {
protected:
    /// As soon as the lists are known: `onDone` gets none when it cannot be had, and `onMissing` is called instead when
    /// no list names the address.
    void Load(const std::string& address, std::function<void(std::shared_ptr<const Asset>)> onDone,
              std::function<void()> onMissing) {
        Release();
        const std::weak_ptr<int> request = current = std::make_shared<int>();
        gameManager.assetLoader.CallAfterAddressablesInit(
            [=, this, onDone = std::move(onDone), onMissing = std::move(onMissing)] {
                if (request.expired()) return;
                Content& content = gameManager.services.content;
                if (!content.Has(address)) return onMissing();
                OnLoading();
                loading = content.Load<Asset>(address);
                loading.OnDone([this, address, onDone] {
                    if (loading.Failed()) Log().Error("{0} cannot be shown: {1}", address, loading.Error());
                    onDone(loading.Succeeded() ? loading.Result() : nullptr);
                });
            });
    }
    /// What a list names is on its way.
    virtual void OnLoading() {}
    void Release() {
        current.reset();
        loading.Release();
    }

private:
    std::shared_ptr<int> current;
    Pending<std::shared_ptr<const Asset>> loading;
};

}  // namespace zandrel
