// Templates: everything authored (scenes, dialogs, list cells, battle models) is a tree in JSON. Lower-case keys
// describe the object, a capital starts a component, whose keys are its fields:
//
//     { "name": "LightButton", "pos": [420, -250], "size": [180, 56],
//       "Image": { "sprite": "Garden/Sprites/match" },
//       "Button": { "onClick": "Lantern.OnClickLight" },
//       "children": [ { "template": "Garden/Badge", "name": "Badge", "set": { "Count": { "Text": { "text": "3" } } } } ] }
//
// - "name", "active", "layer", "pos", "rot" (degrees), "scale"; on canvases "size", "anchor" (a name such as "topLeft"
//   or "fill", or 2 or 4 fractions), "pivot", "margins" (left, bottom, right, top; for "fill").
// - "template" takes another template in; what else the node says overrides it, and "set" overrides what is below it.
// - A reference is a path from the template's top; "/" is the top itself, "." the own object, "./A" something below it.
//   In a scene it begins with the name of one of the roots.
// - An action is "Component.Action", "Component.Action(3)" or "Path/To/Object:Component.Action"; without a path the
//   component is looked for on the own object, then upwards, then in the whole template.
// - An unknown component, field, action, path or picture, or an absurd number, fails the load and names the file and the place.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "engine/scene/object.h"

class Templates {
  public:
    // Gives a template's text by its path without extension; set by whoever owns the app package.
    using Source = std::function<std::optional<std::string>(std::string_view path)>;
    static void SetSource(Source source);
    // The source has something else to give for the paths that pass the test.
    static void Forget(const std::function<bool(std::string_view path)>& hasChanged);
    static std::optional<std::string> Text(std::string_view path);
    static bool Has(std::string_view path);

    // None, and an error in the log, when it cannot be built.
    static Object* Create(std::string_view path, Object* parent = nullptr);
    static Object* CreateFromText(std::string_view text, std::string_view file, Object* parent = nullptr);

    // Replaces the scene by the children of the template's top. When it fails, the old scene stays.
    static Outcome LoadScene(std::string name, std::string_view text, std::string_view file);

  private:
    static Outcome Build(const std::vector<Json>& nodes, bool isScene, std::string_view file, Object* parent,
                         std::vector<Object*>& built);
};

// A field that says of what something is made: an object of the own template, to be copied, or another template.
class Prefab {
  public:
    Prefab() = default;
    explicit Prefab(std::string path) : path_(std::move(path)) {}
    explicit Prefab(Object* original) : original_(original) {}
    static const TypeInfo& Type();

    explicit operator bool() const { return original_ || !path_.empty(); }
    Object* Create(Object* parent = nullptr) const;  // active, at the parent's place

  private:
    friend class TemplateReader;
    Ref<Object> original_;
    std::string path_;
};
