// Builds the objects of one template; used by Templates alone. Throws TemplateError.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "engine/scene/event.h"
#include "engine/scene/template.h"

struct TemplateError {
    std::string what;
};

class TemplateReader : public ReadContext {
  public:
    // Gives the parsed text of a template that another takes in.
    using Loader = std::function<Json(std::string_view path)>;

    TemplateReader(std::string file, Loader loader) : file_(std::move(file)), loader_(std::move(loader)) {
        refuseUnknownKeys = true;
    }

    // The object sleeps, and its references are still empty, until Finish.
    Object* Build(const Json& node, Object* parent);
    // One of several that make a scene together: their paths begin with a root's name.
    Object* BuildRoot(const Json& node);
    void Finish();

    // For fields that refer to other things of the template: filled in once all of it stands.
    void Refer(AnyRef& field, std::string path, const TypeInfo& target);
    void Refer(Prefab& field, std::string path);
    void Bind(EventBindings& event, std::string action);

  private:
    [[noreturn]] void Fail(const std::string& what) const;
    Object* BuildNode(const Json& node, Object* parent, bool isTop);
    void Apply(const Json& node, Object& object);
    void ApplyPlace(const Json& node, Object& object);
    void ApplyComponent(std::string_view name, const Json& fields, Object& object);
    Object* Look(const Object& host, std::string_view path) const;
    void Later(std::function<void(TemplateReader&)> resolve);

    struct OpenReference {
        const void* field;  // of a component
        std::function<void()> resolve;
    };

    std::string file_;
    Loader loader_;
    Object* top_ = nullptr;       // where the paths of the template being read begin; none for a scene's own
    std::vector<Object*> roots_;  // of the scene
    Object* host_ = nullptr;      // whose fields are being read
    std::string_view component_;
    const void* field_ = nullptr;
    int objectCount_ = 0;
    int depth_ = 0;  // of templates inside templates
    std::vector<OpenReference> open_;
};
