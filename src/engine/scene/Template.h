#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>

namespace zandrel {

class SceneObject;

/// A named function that builds an object tree and binds its components to each other. A copy is made by calling it
/// again. Templates are constants that outlive every scene:
///
///     const Template HealthBar{"HealthBar", [](SceneObject& bar) {
///         auto& fill = bar.Child("Fill").Add<Image>("bar-fill");
///         bar.Add<HealthBarView>().fill = &fill;
///     }};
class Template {
public:
    Template(std::string_view templateName, std::function<void(SceneObject&)> builder)
        : name(templateName), build(std::move(builder)) {}
    Template(const Template&) = delete;
    Template& operator=(const Template&) = delete;

    const std::string name;
    const std::function<void(SceneObject&)> build;
};

}  // namespace zandrel
