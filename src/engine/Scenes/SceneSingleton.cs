namespace Hollin;

/// <summary>On a <see cref="SceneSingleton{T}"/>: the object that <c>instance</c> makes survives scene loads.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class DontDestroySingletonAttribute : Attribute;

/// <summary>A script that exists once: found among the loaded scenes, or made on first use on an object of its name.</summary>
public abstract class SceneSingleton<T> : Scenescript
    where T : SceneSingleton<T>, new()
{
    static T? known;

    public static T instance
    {
        get
        {
            if (known.IsAlive())
                return known;
            known = Engine.current.scenes.FindFirst<T>();
            if (known != null)
                return known;
            var prop = new Sceneprop(typeof(T).Name);
            if (typeof(T).IsDefined(typeof(DontDestroySingletonAttribute), inherit: true))
                prop.SurviveSceneLoads();
            return known = prop.Add<T>();
        }
    }
}
