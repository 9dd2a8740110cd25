#pragma once

#include <string>
#include <utility>

#include "system/Settings.h"

namespace zandrel {

/// The player's settings by the names under which they are stored. Cheap to copy; the settings outlive it.
class PlayerPrefs {
public:
    explicit PlayerPrefs(Settings& settings) : store(&settings) {}

    int GetInt(const std::string& key, int missing = 0) const { return store->GetInt(key, missing); }
    float GetFloat(const std::string& key, float missing = 0) const { return store->GetFloat(key, missing); }
    std::string GetString(const std::string& key, const std::string& missing = {}) const {
        return store->GetText(key, missing);
    }
    void SetInt(const std::string& key, int value) { store->SetInt(key, value); }
    void SetFloat(const std::string& key, float value) { store->SetFloat(key, value); }
    void SetString(const std::string& key, std::string value) { store->SetText(key, std::move(value)); }

    bool HasKey(const std::string& key) const { return store->Has(key); }
    void DeleteKey(const std::string& key) { store->Remove(key); }
    void DeleteAll() { store->RemoveAll(); }
    /// Every change survives the end of the process by itself; this one also a loss of power.
    void Save() { store->Save(); }

private:
    Settings* store;
};

}  // namespace zandrel
