using Loam.ECS;
using Orrery.Gameplay.Features.Gameplay.Mechanics.Bullets.Views;

namespace Orrery.Gameplay.Common.Views;

/// <summary>
/// Views of shots and effects, one for each file of the look: <c>views/shots/dart</c>, <c>views/effects/capture</c>, and
/// <c>views/lasting/stunned</c> for what is shown until its entity goes.
/// </summary>
public static class EffectViewTemplates
{
    public static void Register(Assets assets)
    {
        foreach (string path in assets.List("look/shots"))
            Provide<ShotView>(assets, "shots", NameOf(path), static (view, name) => view.shot = name);
        foreach (string path in assets.List("look/effects"))
        {
            Provide<EffectView>(assets, "effects", NameOf(path), static (view, name) => view.effect = name);
            Provide<EffectView>(assets, "lasting", NameOf(path), static (view, name) => (view.effect, view.lasts) = (name, true));
        }
        assets.Provide("views/connection", static () => new Tessform("connection", static prop => prop.Add<ConnectionView>()));
    }

    static string NameOf(string path) => path[(path.LastIndexOf('/') + 1)..];

    static void Provide<T>(Assets assets, string folder, string name, Action<T, string> setUp) where T : ScenescriptView, new()
        => assets.Provide($"views/{folder}/{name}", () => new Tessform(name, prop => prop.Add<T>(view =>
        {
            view.defaultParameters = new DefaultParameters { useCache = true };
            setUp(view, name);
        })));
}
