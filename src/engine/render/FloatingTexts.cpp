#include "engine/render/FloatingTexts.h"

#include "engine/core/Clock.h"
#include "engine/core/PerRun.h"
#include "engine/scene/Scene.h"

#include <map>

namespace engine {
namespace {

struct Pool {
    TemplatePtr original;
    std::vector<Ref<FloatingText>> texts;   // null for those that a scene switch has destroyed
};
PerRun<std::map<const Template*, Pool>> pools;

FloatingText* Add(Pool& pool) {
    Node& object = Scene::Copy(*pool.original);
    FloatingText* text = object.Get<FloatingText>();
    object.SetShown(false);
    if (text)
        pool.texts.push_back(text);
    else
        Scene::Destroy(&object);
    return text;
}

Pool& PoolOf(const TemplatePtr& original) {
    Pool& pool = (*pools)[original.get()];
    pool.original = original;
    std::erase_if(pool.texts, [](const Ref<FloatingText>& text) { return !text; });
    return pool;
}

}   // namespace

void FloatingText::OnCreated() {
    _texts = Object().AllBelow<TextMesh>(true);
    for (const TextMesh* text : _texts) _tints.push_back(text->Tint);
}

void FloatingText::SetText(std::string_view text) {
    for (TextMesh* mesh : _texts) mesh->Text = text;
}

void FloatingText::SetTint(Color tint) {
    for (TextMesh* mesh : _texts) mesh->Tint = tint;
}

void FloatingText::Start(Vector3 position, float scale) {
    _position = position;
    _scale = scale;
    _time = 0;
    for (size_t i = 0; i < _texts.size(); ++i) _texts[i]->Tint = _tints[i];
    Show();
    Object().SetShown(true);
}

void FloatingText::OnAnimate() {
    _time += Clock::AnimationDt(IsUnscaled);
    if (_time >= Duration) return Object().SetShown(false);
    Show();
}

void FloatingText::Show() {
    const float part = Duration > 0 ? _time / Duration : 1;
    Object().SetPosition(_position + Way * Progress.Evaluate(part));
    Object().SetLocalScale(_scale * Scale.Evaluate(part));
    for (TextMesh* text : _texts) text->Alpha = Alpha.Evaluate(part);
}

void FloatingTexts::Prewarm(const TemplatePtr& original, int count) {
    if (!original) return;
    Pool& pool = PoolOf(original);
    while (int(pool.texts.size()) < count && Add(pool)) {
    }
}

FloatingText* FloatingTexts::Spawn(const TemplatePtr& original, Vector3 position, std::string_view text,
                                   std::optional<Color> tint, float scale) {
    if (!original) return nullptr;
    Pool& pool = PoolOf(original);
    FloatingText* found = nullptr;
    for (const Ref<FloatingText>& idle : pool.texts)
        if (!idle->Object().Shown()) found = idle.Get();
    if (!found) found = Add(pool);
    if (!found) return nullptr;
    found->SetText(text);
    found->Start(position, scale);
    if (tint) found->SetTint(*tint);
    return found;
}

}   // namespace engine
