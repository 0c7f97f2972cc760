namespace Hollin;

/// <summary>On a <see cref="SceneSingleton{T}"/>: the object that is created by <c>instance</c> survives the loading of scenes.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class DontDestroySingletonAttribute : Attribute;

/// <summary>A script that exists only once. It is searched in the loaded scenes, or created on first use on an object with its name.</summary>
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
